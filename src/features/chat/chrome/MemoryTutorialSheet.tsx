/*
 * Draws a bottom sheet that sets the level "off" against the other memory levels, which appear as
 * a row of icons joined by chevrons, and ends with a notice about edited memory. The names in the
 * row share their translations with the strength menu; the other texts have keys under
 * `chat.memoryTutorial`. The sheet holds no state: the parent controls `visible`, and the header
 * and the footer's button both get `onClose`.
 */
import { Fragment } from "react";
import { useWindowDimensions, View } from "react-native";
import { MEMORY_LEVELS, type MemoryLevel } from "@/conversation/header/memoryLevels";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon, useInsets } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { PrimaryButton, Text } from "@/ui/kit";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";

/** Explains what the memory strength does. */
export function MemoryTutorialSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // Keeps the sheet below the top inset, or 16 pixels from the top where the inset is smaller: a
  // height of 844 with an inset of 47 allows 797.
  const { height } = useWindowDimensions();
  // The bottom padding adds just what the inset lacks of 16 pixels: 0 gives 16, 10 gives 6, and 34
  // gives 0 rather than a negative padding.
  const insets = useInsets();
  const text = (key: string) => t(`chat.memoryTutorial.${key}`);
  // `slice(1)` needs "off" to be the first of MEMORY_LEVELS, since that level has its own card
  // above. A chevron precedes each level but the first of the row, and its bottom margin lifts it
  // to the height of the icons, away from the labels.
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      onClose={onClose}
      maxHeight={height - Math.max(insets.top, 16)}
      maxWidth={430}
      panelStyle={{ paddingBottom: Math.max(16 - insets.bottom, 0) }}
      contentContainerClassName="gap-4 px-5 pb-5"
      header={<SheetHead title={text("title")} onClose={onClose} />}
      footer={
        <View className="px-5 pt-2">
          <PrimaryButton label={text("acknowledge")} onPress={onClose} />
        </View>
      }
    >
      <Text className="font-geist text-[14px]/[22px] text-ostrel-secondary">{text("intro")}</Text>

      <View className="flex-row items-center gap-3 rounded-2xl bg-ostrel-soft p-4">
        <LevelIcon level="off" />
        <View className="flex-1 gap-0.5">
          <Text
            className="font-geist-semibold text-[14px]/[20px] text-ostrel-ink"
            style={{ color: colors.memoryLevels.off.text }}
          >
            {text("levels.offTitle")}
          </Text>
          <Text className="font-geist text-[13px]/[19px] text-ostrel-secondary">{text("levels.offDescription")}</Text>
        </View>
      </View>

      <View className="gap-3 rounded-2xl bg-ostrel-soft p-4">
        <Text className="font-geist-semibold text-[14px]/[20px] text-ostrel-ink">{text("levels.onTitle")}</Text>
        <View className="flex-row items-center justify-between px-2">
          {MEMORY_LEVELS.slice(1).map((level, index) => (
            <Fragment key={level}>
              {index > 0 && (
                <View className="mb-5">
                  <PresentationIcon name="chevron-right" size={16} color={colors.muted} />
                </View>
              )}
              <View className="items-center gap-1.5">
                <LevelIcon level={level} />
                <Text
                  className="font-geist-medium text-[12px]/[16px]"
                  style={{ color: colors.memoryLevels[level].text }}
                >
                  {t(`chat.memoryLevels.${level}`)}
                </Text>
              </View>
            </Fragment>
          ))}
        </View>
        <Text className="font-geist text-[13px]/[19px] text-ostrel-secondary">
          {text("levels.progressionDescription")}
        </Text>
      </View>

      <View className="flex-row gap-2.5 rounded-2xl bg-ostrel-accent-soft p-4">
        <PresentationIcon name="edit-3" size={16} color={colors.accent} />
        <Text className="flex-1 font-geist text-[13px]/[19px] text-ostrel-ink">{text("editedMemoryNotice")}</Text>
      </View>
    </ProductBottomSheet>
  );
}

function LevelIcon({ level }: { level: MemoryLevel }) {
  // Each level needs its own entry in the theme's `memoryLevels` colors. The icon names follow the
  // same rule as in the strength menu.
  const { icon, border, containerBackground } = useTheme().colors.memoryLevels[level];
  return (
    <View
      className="h-10 w-10 items-center justify-center rounded-full border"
      style={{ borderColor: border, backgroundColor: containerBackground }}
    >
      <PresentationIcon name={level === "off" ? "circle" : "layers"} size={18} color={icon} />
    </View>
  );
}
