import { useState } from "react";
import { View } from "react-native";
import { translatorFor } from "@/core/i18n";
import type { ProductSurveyQuestion } from "@/core/rpc/gen/companion/v1/companion_pb";
import {
  PageFooter,
  PrimaryButton,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductText,
  ScrollArea,
} from "@/ui/kit";
import { ConfirmDialog, FeedbackModal } from "@/ui/sheets";
import { SurveyQuestion } from "./SurveyQuestion";
import { choicesOf, resumeSection, toggleChoice, visibleQuestions, withReward } from "./surveyRules";
import { useSurveyAnswers, type OpenSurvey } from "./useSurveyAnswers";

const t = translatorFor("zh-CN");

type SurveyFormProps = OpenSurvey & { onClose: () => void };

/** The survey, a page for each section. One can stop and go on later. */
export function SurveyForm({ onClose, ...survey }: SurveyFormProps) {
  const { config, state } = survey;
  const form = useSurveyAnswers(survey);
  const { isBusy, save, run } = form;
  /** "failed" means that the last answers couldn't be saved. The user may then leave without saving them. */
  const [exit, setExit] = useState<"none" | "asking" | "failed">("none");
  const isOver = state.submittedAt !== "" || !config.enabled;

  function leave() {
    if (isBusy) return;
    if (isOver) onClose();
    else setExit("asking");
  }
  const saveAndLeave = () =>
    run(async () => {
      if (await save()) onClose();
      else setExit("failed");
    });

  const hasFailed = exit === "failed";
  const leaveLabel = hasFailed ? "productSurvey.leaveUnsaved" : "productSurvey.saveAndExit";
  return (
    <FeedbackModal visible animationType="slide" statusBarTranslucent navigationBarTranslucent onRequestClose={leave}>
      <ProductPage>
        <ProductHeader title={t("productSurvey.title")} backIcon="x" onBack={leave} />
        {isOver ? <Ending {...survey} onClose={onClose} /> : <Sections {...survey} form={form} />}
      </ProductPage>
      <ConfirmDialog
        visible={exit !== "none"}
        title={t("productSurvey.exitTitle")}
        message={t(hasFailed ? "productSurvey.leaveUnsavedMessage" : "productSurvey.exitMessage", {
          reward: config.reward,
        })}
        cancelLabel={t("productSurvey.keepEditing")}
        confirmLabel={t(isBusy ? "productSurvey.saving" : leaveLabel)}
        confirmDisabled={isBusy}
        onCancel={() => !isBusy && setExit("none")}
        onConfirm={() => (hasFailed || isOver ? onClose() : void saveAndLeave())}
      />
    </FeedbackModal>
  );
}

/** Shown when the user has submitted the survey, or when the survey was closed in the meantime. */
function Ending({ state: { submittedAt, rewardStatus, rewardAmount }, onClose }: SurveyFormProps) {
  const outcome = rewardStatus === "credited" ? "productSurvey.credited" : "productSurvey.pending";
  return (
    <View className="flex-1 items-center justify-center gap-6 px-8">
      <ProductText className="text-center" style={{ fontSize: 18, lineHeight: 28 }}>
        {submittedAt ? t(outcome, { reward: rewardAmount }) : t("productSurvey.closed")}
      </ProductText>
      <PrimaryButton label={t("productSurvey.done")} onPress={onClose} />
    </View>
  );
}

type SectionsProps = OpenSurvey & { form: ReturnType<typeof useSurveyAnswers> };

/** The questions of one section, with buttons to the next and previous one. Starts at the first unanswered question. */
function Sections({ config, form }: SectionsProps) {
  const { reward, sections } = config;
  const { answers, isBusy, isSaved, conflict, save, run } = form;
  const [section, setSection] = useState(() => resumeSection(config, answers));
  const [hint, setHint] = useState("");
  const questions = visibleQuestions(config, answers);
  const shown = questions.filter((question) => question.section === section);
  const isLast = section >= sections.length - 1;

  const goTo = (target: number | "end") =>
    run(async () => {
      if (!(await save({ submit: target === "end", isAsked: true }))) return;
      setHint("");
      if (target !== "end") setSection(target);
    });

  function goOn() {
    const open = (isLast ? questions : shown).find(
      ({ id, optional }) => !optional && choicesOf(answers, id).length === 0,
    );
    if (!open) return void goTo(isLast ? "end" : section + 1);
    setSection(open.section);
    setHint(t("productSurvey.required", { question: open.title?.zh }));
  }

  const reload = () =>
    run(async () => {
      const held = await form.reload();
      if (!held) return;
      setHint("");
      setSection(resumeSection(config, held));
    });

  function press(question: ProductSurveyQuestion, option: string) {
    const choices = toggleChoice(question, choicesOf(answers, question.id), option);
    if (!choices) return setHint(t("productSurvey.limit", { count: question.maxChoices }));
    setHint("");
    form.change({ ...answers, [question.id]: { choices, text: "", note: "" } });
  }

  const progress = t("productSurvey.progress", { step: section + 1, total: sections.length });
  const status = isBusy ? "saving" : isSaved ? "saved" : "unsaved";
  const message = conflict || hint;
  return (
    <>
      <View className="gap-1 px-5 pb-3">
        <ProductText role="caption" tone="secondary">
          {`${progress} · ${t(`productSurvey.${status}`)}`}
        </ProductText>
        <ProductText role="title" accessibilityRole="header" style={{ fontSize: 20, lineHeight: 28 }}>
          {sections[section]?.zh ?? ""}
        </ProductText>
      </View>
      <ScrollArea key={section} className="flex-1" contentContainerClassName="gap-7 p-5">
        {section === 0 && (
          <ProductText role="caption" tone="secondary">
            {`${t("productSurvey.privacy")}\n${withReward(config.disclosure?.zh, reward)}`.trim()}
          </ProductText>
        )}
        {shown.map((question) => (
          <SurveyQuestion
            key={question.id}
            question={question}
            choices={choicesOf(answers, question.id)}
            disabled={isBusy || conflict !== ""}
            onPress={(option) => press(question, option)}
          />
        ))}
      </ScrollArea>
      <PageFooter className="gap-3">
        {message !== "" && (
          <ProductText role="caption" tone="danger" accessibilityRole="alert">
            {message}
          </ProductText>
        )}
        {conflict !== "" ? (
          <PrimaryButton label={t("productSurvey.reload")} disabled={isBusy} onPress={() => void reload()} />
        ) : (
          <View className="flex-row gap-3">
            {section > 0 && (
              <ProductButton
                variant="secondary"
                label={t("productSurvey.previous")}
                action={{ disabled: isBusy, onPress: () => void goTo(section - 1) }}
              />
            )}
            <View className="flex-1">
              <PrimaryButton
                label={t(isLast ? "productSurvey.submit" : "productSurvey.next", { reward })}
                disabled={isBusy}
                onPress={goOn}
              />
            </View>
          </View>
        )}
      </PageFooter>
    </>
  );
}
