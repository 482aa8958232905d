import { useEffect } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { codePointCount, cutCodePoints } from "@/core/shared/text";
import { clearSentDraft, useChatDraftStore } from "@/data/drafts/chatDrafts";
import { letterDraftKey } from "@/data/drafts/draftKeys";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  IconBadge,
  PageFooter,
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  ProductTextField,
  ScrollArea,
  useGoBack,
} from "@/ui/kit";
import { useForm } from "@/ui/page";
import { sendLetter } from "./sendLetter";

const SUBJECT_LIMIT = 100;
const BODY_LIMIT = 500;

/**
 * The letter's subject or body. The text is stored on the device until the letter is sent, even if the user leaves the
 * page.
 */
function useLetterText(part: "subject" | "body", limit: number) {
  const key = letterDraftKey(
    useAppStore(({ userId }) => userId),
    part,
  );
  const text = useChatDraftStore(({ drafts }) => drafts[key] ?? "");
  useEffect(() => void useChatDraftStore.getState().hydrate(), []);
  return {
    text,
    change: (next: string) => useChatDraftStore.getState().setDraft(key, cutCodePoints(next, limit)),
    clear: () => clearSentDraft(key, text),
  };
}

/** A letter to the people behind the service. */
export function ComposeFeedbackPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const goBack = useGoBack("/inbox");
  const userId = useAppStore((state) => state.userId);
  const sender = useAppStore(({ me }) => me?.preferredName) || t("inbox.me");
  const subject = useLetterText("subject", SUBJECT_LIMIT);
  const body = useLetterText("body", BODY_LIMIT);
  // The form never asks about unsaved changes: the texts are kept on the device.
  const form = useForm({ about: ["letter"], stored: { attachesLog: false }, hasChanges: () => false, goBack });
  const { isSaving } = form;
  const { attachesLog } = form.draft;
  const canSend = !isSaving && subject.text.trim() !== "" && body.text.trim() !== "";

  function send() {
    dismissKeyboard();
    const letter = { title: subject.text.trim(), body: body.text.trim(), attachesLog };
    void form.save(async (client) => {
      await sendLetter(client, userId, letter);
      subject.clear();
      body.clear();
      return {};
    }, "errors.operations.sendFeedbackFailed");
  }

  return (
    <ProductPage>
      <ProductHeader title={t("inbox.composeTitle")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[640px] gap-4 self-center px-5 pb-6 pt-2">
        <ProductSurface variant="soft" padding={16} className="flex-row items-center gap-3">
          <IconBadge name="mail" size={44} />
          <View className="flex-1">
            <ProductText role="label">{t("inbox.composeHeading")}</ProductText>
            <ProductText role="caption" tone="secondary">
              {t("inbox.composeDescription")}
            </ProductText>
          </View>
        </ProductSurface>
        <ProductSurface variant="group" padding={16} className="gap-4">
          <View className="flex-row items-center gap-2 border-b border-ostrel-border pb-3">
            <PresentationIcon name="send" size={15} color={colors.info} />
            <Address label={t("inbox.recipient")} name={t("inbox.team")} />
            <View className="flex-1" />
            <Address label={t("inbox.sender")} name={sender} className="shrink" />
          </View>
          <ProductTextField
            label={t("inbox.subject")}
            placeholder={t("inbox.subjectPlaceholder")}
            value={subject.text}
            onChangeText={subject.change}
            editable={!isSaving}
          />
          <ProductTextField
            label={`${t("inbox.body")}  ${codePointCount(body.text)} / ${BODY_LIMIT}`}
            accessibilityLabel={t("inbox.body")}
            placeholder={t("inbox.bodyPlaceholder")}
            value={body.text}
            onChangeText={body.change}
            editable={!isSaving}
            multiline
            textAlignVertical="top"
            style={{ minHeight: 260 }}
          />
          <Pressable
            accessibilityRole="checkbox"
            accessibilityLabel={t("inbox.attachLogs")}
            aria-checked={attachesLog}
            disabled={isSaving}
            onPress={() => form.change({ attachesLog: !attachesLog })}
            className="min-h-11 flex-row items-center gap-3 active:opacity-65"
          >
            <View
              className={`size-[22px] items-center justify-center rounded-md ${
                attachesLog ? "bg-ostrel-accent-solid" : "border border-ostrel-selection"
              }`}
            >
              {attachesLog && <PresentationIcon name="check" size={14} color={colors.onAccent} />}
            </View>
            <ProductText role="caption" tone="secondary" className="shrink">
              {t("inbox.attachLogs")}
            </ProductText>
          </Pressable>
        </ProductSurface>
      </ScrollArea>
      <PageFooter plain className="w-full max-w-[640px] gap-3 self-center px-5 pb-4 pt-3">
        <PrimaryButton
          icon="send"
          label={t(isSaving ? "common.sending" : "inbox.sendLetter")}
          disabled={!canSend}
          onPress={send}
        />
        <ProductText role="caption" tone="muted" className="text-center">
          {t("inbox.sentHint")}
        </ProductText>
      </PageFooter>
    </ProductPage>
  );
}

const Address = ({ label, name, className }: { label: string; name: string; className?: string }) => (
  <View className={className}>
    <ProductText role="caption" tone="muted">
      {label}
    </ProductText>
    <ProductText role="label" numberOfLines={1}>
      {name}
    </ProductText>
  </View>
);
