/*
 * Renders a model's reasoning as a bordered card whose header opens and closes the text below it.
 * The props decide on each render whether the card appears at all. Only the open state is kept
 * here, and it starts closed. While the card is both shown and open, it also asks for the
 * interaction lock on the shared UI runtime.
 */
import { useUIInteractionLock } from "@ostrel/loom-ui";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon, uiRuntime } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { scaleFontSize, type ChatFontSizeLevel } from "../markdown/fontSize";
import { MessageMarkdown } from "../markdown/MessageMarkdown";

type AssistantGenerationDetailsProps = {
  thinking: string;
  thinkingDurationMS: number;
  /** Absent when it isn't known whether the model reasons. */
  reasoningEnabled?: boolean;
  inProgress: boolean;
  fontSizeLevel?: ChatFontSizeLevel;
};

/** What the model thought before its reply. Collapsed until the user opens it. */
export function AssistantGenerationDetails(props: AssistantGenerationDetailsProps) {
  const { thinking, thinkingDurationMS, reasoningEnabled, inProgress, fontSizeLevel = "standard" } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { fill } = useChatSurface();
  const [expanded, setExpanded] = useState(false);
  // Whitespace alone counts as no text, so an open card then consists of its header only.
  const hasText = thinking.trim() !== "";
  // An explicit false hides the card even if there is text. With the flag absent, text is
  // required. With true, a reply in progress is enough, so the header can appear before the first
  // words.
  const shown = reasoningEnabled !== false && (hasText || (reasoningEnabled === true && inProgress));
  // Stays above the early return, because React needs the same hooks in the same order on every
  // render. `expanded` remains true when an open card disappears, so `shown` has to be part of the
  // condition.
  useUIInteractionLock(uiRuntime, shown && expanded);
  if (!shown) return null;

  const sized = (fontSize: number, lineHeight: number) => ({
    fontSize: scaleFontSize(fontSize, fontSizeLevel),
    lineHeight: scaleFontSize(lineHeight, fontSizeLevel),
  });
  // Whole seconds, but at least 1: 400 ms would round to 0 and becomes 1, while 2600 ms becomes 3.
  const seconds = Math.max(1, Math.round(thinkingDurationMS / 1000));
  const duration = !inProgress && thinkingDurationMS > 0 ? t("message.thinkingDuration", { seconds }) : "";
  return (
    <View
      className={`mb-3 self-stretch rounded-2xl border border-ostrel-border px-3 ${expanded ? "py-3" : "py-2.5"}`}
      style={{ backgroundColor: fill(expanded ? colors.accentSoft : colors.soft) }}
    >
      <Pressable
        accessibilityRole="button"
        aria-expanded={expanded}
        hitSlop={10}
        className="flex-row items-center gap-2 active:opacity-65"
        onPress={(event) => {
          // Otherwise the press would also reach the message.
          event.stopPropagation();
          setExpanded(!expanded);
        }}
      >
        <PresentationIcon
          name={expanded ? "cpu" : "chevron-right"}
          size={16}
          color={expanded ? colors.accent : colors.secondary}
        />
        <Text className="flex-1 font-geist-semibold text-ostrel-ink" style={sized(14, 20)}>
          {t(inProgress ? "message.thinkingInProgress" : "message.thinkingProcess")}
        </Text>
        {duration !== "" && (
          <Text className="font-geist text-ostrel-muted" style={sized(12, 16)}>
            {duration}
          </Text>
        )}
        {expanded && <PresentationIcon name="chevron-up" size={17} color={colors.muted} />}
      </Pressable>
      {expanded && hasText && (
        <View className="mt-2">
          <MessageMarkdown
            text={thinking}
            thinking
            selectable
            trimTrailingParagraphSpacing
            fontSizeLevel={fontSizeLevel}
          />
        </View>
      )}
    </View>
  );
}
