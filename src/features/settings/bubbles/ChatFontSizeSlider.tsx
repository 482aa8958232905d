import { View } from "react-native";
import type { ChatFontSizeLevel } from "@/conversation/messages";
import { chatFontSizeLevels } from "@/conversation/messages/markdown/fontSize";
import { useTranslation } from "@/core/i18n";
import { ProductText, StepSlider } from "@/ui/kit";

type ChatFontSizeSliderProps = { level: ChatFontSizeLevel; onChange: (level: ChatFontSizeLevel) => void };

/** Chooses one of the text sizes, from small to large. */
export function ChatFontSizeSlider({ level, onChange }: ChatFontSizeSliderProps) {
  const { t } = useTranslation();
  const name = t(`settings.chatFontSizeOptions.${level}`);
  return (
    <View>
      <View aria-hidden className="flex-row items-center justify-between">
        <ProductText tone="secondary" style={{ fontSize: 14 }}>
          A
        </ProductText>
        <ProductText role="label">{name}</ProductText>
        <ProductText style={{ fontSize: 22, lineHeight: 28 }}>A</ProductText>
      </View>
      <StepSlider
        label={t("settings.chatFontSizeAccessibility")}
        valueText={name}
        steps={chatFontSizeLevels.length}
        step={Math.max(0, chatFontSizeLevels.indexOf(level))}
        onChange={(step) => onChange(chatFontSizeLevels[step]!)}
      />
    </View>
  );
}
