/*
 * Lets the user try a text size on a sample chat before it is used in real ones. The slider
 * changes only `chosen`, which the preview draws from. The done button runs `complete`, which
 * hands `chosen` to `setLevel` and closes the page if that succeeds.
 */
import { useState } from "react";
import { View } from "react-native";
import { chatBubbleSkinStyle, MessageMarkdown, useChatFontSize, type ChatFontSizeLevel } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { PresentationIcon } from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { ProductButton, ProductHeader, ProductPage, ProductSurface, ProductText, useGoBack } from "@/ui/kit";
import { ChatFontSizeSlider } from "./ChatFontSizeSlider";

/** Chooses the text size of chats. It is only applied when the user confirms it. */
export function ChatFontSizePage() {
  const { t } = useTranslation();
  const goBack = useGoBack("/settings");
  const { level, setLevel } = useChatFontSize();
  // Starts from the level of the first render and does not follow later changes of `level`.
  // Leaving without pressing done drops the choice.
  const [chosen, setChosen] = useState(level);
  const [saving, setSaving] = useState(false);
  const isMounted = useIsMounted();

  // `saving` disables the done button in the meantime, so that a second press cannot start another
  // save or go back twice.
  const complete = async () => {
    setSaving(true);
    try {
      // Must be awaited: a rejected save then skips `goBack` and lands in the catch below.
      await setLevel(chosen);
      // If the user has already left this page, going back would close one page too many.
      if (isMounted()) goBack();
    } catch {
      // The size applies until the app is closed. The page stays open, so that the user can try to save it again.
    } finally {
      // Runs after a failure too. Otherwise the button would stay disabled and a second attempt
      // would be impossible.
      setSaving(false);
    }
  };
  return (
    <ProductPage>
      <ProductHeader
        title={t("settings.chatFontSizeTitle")}
        onBack={goBack}
        right={
          <ProductButton
            label={t("common.done")}
            variant="ghost"
            accent
            compact
            action={{ disabled: saving, onPress: () => void complete() }}
          />
        }
      />
      <View className="w-full max-w-[520px] flex-1 gap-3 self-center px-5 pt-2">
        <Preview level={chosen} />
        <Hint />
      </View>
      <View className="border-t border-ostrel-border">
        <View className="w-full max-w-[520px] self-center px-7 pb-4 pt-5">
          <ChatFontSizeSlider level={chosen} onChange={setChosen} />
        </View>
      </View>
    </ProductPage>
  );
}

/**
 * Passes `level` to both messages explicitly, so that they follow the slider while the choice is
 * still unconfirmed. The logo and the assistant's name do not receive it and keep their size.
 */
function Preview({ level }: { level: ChatFontSizeLevel }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <ProductSurface variant="soft" className="gap-5 p-4">
      <View className="max-w-[86%] self-end px-3.5 py-2.5" style={chatBubbleSkinStyle("", colors)}>
        <MessageMarkdown
          text={t("settings.chatFontSizePreviewUser")}
          fontSizeLevel={level}
          trimTrailingParagraphSpacing
        />
      </View>
      <View className="gap-2">
        <View className="flex-row items-center gap-2">
          <View className="size-8 items-center justify-center rounded-xl bg-ostrel-accent-soft">
            <OstrelLogo size={23} />
          </View>
          <ProductText role="caption" tone="secondary">
            {t("settings.chatFontSizePreviewAssistantName")}
          </ProductText>
        </View>
        <MessageMarkdown text={t("settings.chatFontSizePreviewAssistant")} fontSizeLevel={level} />
      </View>
    </ProductSurface>
  );
}

/**
 * `shrink` lets a long text wrap beside the icon, where it would otherwise run past the edge.
 */
function Hint() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="flex-row items-center gap-2 px-1">
      <PresentationIcon name="info" size={14} color={colors.muted} />
      <ProductText role="caption" tone="muted" className="shrink">
        {t("settings.chatFontSizeDescription")}
      </ProductText>
    </View>
  );
}
