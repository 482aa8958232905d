import { useRef } from "react";
import { View } from "react-native";
import type { ChatFontSizeLevel } from "@/conversation/messages";
import { chatFontSizeLevels } from "@/conversation/messages/markdown/fontSize";
import { useTranslation } from "@/core/i18n";
import { ProductText, SliderTrack, useHorizontalDrag } from "@/ui/kit";

type ChatFontSizeSliderProps = { level: ChatFontSizeLevel; onChange: (level: ChatFontSizeLevel) => void };

const LAST = chatFontSizeLevels.length - 1;

/** Chooses one of the text sizes, from small to large. */
export function ChatFontSizeSlider({ level, onChange }: ChatFontSizeSliderProps) {
  const { t } = useTranslation();
  const index = Math.max(0, chatFontSizeLevels.indexOf(level));
  // A drag reports faster than the page draws.
  const reported = useRef(index);
  const choose = (next: number) => {
    const position = Math.min(LAST, Math.max(0, next));
    const chosen = chatFontSizeLevels[position];
    if (!chosen || position === reported.current) return;
    reported.current = position;
    onChange(chosen);
  };
  const track = useHorizontalDrag({ onDrag: (share) => choose(Math.round(share * LAST)) });
  const name = t(`settings.chatFontSizeOptions.${level}`);
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={t("settings.chatFontSizeAccessibility")}
      aria-valuemin={0}
      aria-valuemax={LAST}
      aria-valuenow={index}
      aria-valuetext={name}
      accessibilityActions={[{ name: "increment" }, { name: "decrement" }]}
      onAccessibilityAction={({ nativeEvent }) => choose(index + (nativeEvent.actionName === "increment" ? 1 : -1))}
    >
      <View className="flex-row items-center justify-between">
        <ProductText tone="secondary" style={{ fontSize: 14 }}>
          A
        </ProductText>
        <ProductText role="label">{name}</ProductText>
        <ProductText style={{ fontSize: 22, lineHeight: 28 }}>A</ProductText>
      </View>
      <View testID="chat-font-size-track" {...track} className="h-11 justify-center">
        <SliderTrack share={index / LAST} />
        {chatFontSizeLevels.map((step, position) => (
          <View
            key={step}
            pointerEvents="none"
            className={`absolute size-2 rounded-full ${position <= index ? "bg-ostrel-accent-solid" : "border border-ostrel-border bg-ostrel-surface-raised"}`}
            style={{ left: `${(position / LAST) * 100}%`, marginLeft: -4 }}
          />
        ))}
        <View
          pointerEvents="none"
          className="absolute size-6 rounded-full border-2 border-ostrel-accent-solid bg-ostrel-surface-raised"
          style={{ left: `${(index / LAST) * 100}%`, marginLeft: -12 }}
        />
      </View>
    </View>
  );
}
