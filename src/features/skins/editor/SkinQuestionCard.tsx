import { useState } from "react";
import { Pressable, View } from "react-native";
import { tellFailure } from "@/core/feedback/tellFailure";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import type { SkinAnswer, SkinQuestion, SkinQuestionGroup } from "@/skins/designer/conversation.types";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { PrimaryButton, ProductSurface, ProductText, TextInput } from "@/ui/kit";

/** The user's choices so far. The page holds them, because a card that scrolls out of view is unmounted. */
export type QuestionDraft = { answers: SkinAnswer[]; otherOpen: string[] };

export const startAnswers = ({ questions, answers }: SkinQuestionGroup): QuestionDraft => ({
  answers: questions.map(
    ({ id }) => answers?.find(({ questionId }) => questionId === id) ?? { questionId: id, optionIds: [], other: "" },
  ),
  otherOpen: (answers ?? []).filter(({ other }) => other).map(({ questionId }) => questionId),
});

/** In a question that allows one answer, choosing an option removes the user's own text. */
function chooseOption(draft: QuestionDraft, { id, multiple }: SkinQuestion, optionId: string): QuestionDraft {
  const choose = (answer: SkinAnswer): SkinAnswer => {
    if (answer.questionId !== id) return answer;
    if (!multiple) return { ...answer, optionIds: [optionId], other: "" };
    const without = answer.optionIds.filter((one) => one !== optionId);
    const isChosen = without.length < answer.optionIds.length;
    return { ...answer, optionIds: isChosen ? without : [...without, optionId] };
  };
  const otherOpen = multiple ? draft.otherOpen : draft.otherOpen.filter((one) => one !== id);
  return { answers: draft.answers.map(choose), otherOpen };
}

function toggleOther({ answers, otherOpen }: QuestionDraft, { id, multiple }: SkinQuestion): QuestionDraft {
  const isOpen = otherOpen.includes(id);
  const optionIds = (answer: SkinAnswer) => (multiple || isOpen ? answer.optionIds : []);
  return {
    answers: answers.map((one) => (one.questionId === id ? { ...one, other: "", optionIds: optionIds(one) } : one)),
    otherOpen: isOpen ? otherOpen.filter((one) => one !== id) : [...otherOpen, id],
  };
}

type SkinQuestionCardProps = {
  group: SkinQuestionGroup;
  draft: QuestionDraft;
  onChange: (draft: QuestionDraft) => void;
  onSubmit: (answers: SkinAnswer[]) => Promise<void>;
  canSubmit: boolean;
};

export function SkinQuestionCard({ group, draft, onChange, onSubmit, canSubmit }: SkinQuestionCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isMounted = useIsMounted();
  const [busy, setBusy] = useState(false);
  const isAnswered = group.answers !== undefined;
  const isFixed = isAnswered || busy;
  const isComplete = draft.answers.every(({ optionIds, other }) => optionIds.length > 0 || other.trim());

  async function submit(): Promise<void> {
    setBusy(true);
    try {
      await onSubmit(draft.answers);
    } catch (failure) {
      tellFailure(failure, "skinStudio.failed");
    } finally {
      if (isMounted()) setBusy(false);
    }
  }

  return (
    <ProductSurface variant="card" className="gap-5 p-4">
      {group.questions.map((question) => {
        const answer = draft.answers.find(({ questionId }) => questionId === question.id);
        const isOtherOpen = draft.otherOpen.includes(question.id);
        const setOther = (other: string) => {
          const change = (one: SkinAnswer) => (one.questionId === question.id ? { ...one, other } : one);
          onChange({ ...draft, answers: draft.answers.map(change) });
        };
        return (
          <View key={question.id} className="gap-2">
            <ProductText role="heading">{question.title}</ProductText>
            <ProductText role="caption" tone="muted">
              {t(question.multiple ? "skinStudio.questionMultiple" : "skinStudio.questionSingle")}
            </ProductText>
            {question.options.map(({ id, label, description }) => (
              <Choice
                key={id}
                role={question.multiple ? "checkbox" : "radio"}
                label={label}
                description={description}
                isChosen={answer?.optionIds.includes(id) ?? false}
                disabled={isFixed}
                onPress={() => onChange(chooseOption(draft, question, id))}
              />
            ))}
            {question.allowOther && (
              <Choice
                role="checkbox"
                label={t("skinStudio.other")}
                isChosen={isOtherOpen}
                disabled={isFixed}
                onPress={() => onChange(toggleOther(draft, question))}
              />
            )}
            {isOtherOpen && (
              <TextInput
                multiline
                accessibilityLabel={t("skinStudio.otherPlaceholder")}
                placeholder={t("skinStudio.otherPlaceholder")}
                placeholderTextColor={colors.muted}
                value={answer?.other ?? ""}
                editable={!isFixed}
                onChangeText={setOther}
                className="min-h-11 rounded-xl border border-ostrel-border px-3 py-2.5 font-geist text-ostrel-ink"
              />
            )}
          </View>
        );
      })}
      {isAnswered ? (
        <ProductText role="caption" tone="muted">
          {t("skinStudio.answered")}
        </ProductText>
      ) : (
        <PrimaryButton
          label={t("skinStudio.submitAnswers")}
          busy={busy}
          disabled={!isComplete || busy || !canSubmit}
          onPress={() => void submit()}
        />
      )}
    </ProductSurface>
  );
}

type ChoiceProps = {
  role: "checkbox" | "radio";
  label: string;
  description?: string;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
};

function Choice({ role, label, description, isChosen, disabled, onPress }: ChoiceProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole={role}
      accessibilityLabel={label}
      aria-checked={isChosen}
      disabled={disabled}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-3 active:opacity-65"
    >
      <PresentationIcon
        name={isChosen ? "check-circle" : "circle"}
        size={20}
        color={isChosen ? colors.accent : colors.muted}
      />
      <View className="shrink">
        <ProductText>{label}</ProductText>
        {description && (
          <ProductText role="caption" tone="secondary">
            {description}
          </ProductText>
        )}
      </View>
    </Pressable>
  );
}
