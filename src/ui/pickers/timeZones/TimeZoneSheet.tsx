/*
 * Shows time zones as radio rows in a bottom sheet and reports each tap to the owner. The sheet
 * keeps no choice of its own: a tap sends the zone's id out through `onSelect`, and the mark moves
 * only when the owner passes the new id back as `selected`. Since the choice has already gone out
 * by then, the arrow and the confirm button both do nothing but call `onClose`.
 */
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { featuredTimeZoneLabel } from "@/core/timeZones/timeZoneLabels";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ChoiceMark, ProductText } from "../../kit";
import { KeyboardAwareBottomSheet, sheetPanel } from "../../sheets";

type TimeZoneSheetProps = {
  visible: boolean;
  /**
   * Compared with each option by strict equality, so an id that is spelled differently or isn't
   * among the options leaves all rows unmarked.
   */
  selected: string;
  /**
   * Shown in the order given. Each id is also its row's React key, so the list must not hold
   * duplicates.
   */
  options: string[];
  /**
   * Also called when the tapped row is the selected one already, so the owner must cope with an
   * unchanged value.
   */
  onSelect: (timeZone: string) => void;
  /**
   * Carries no hint of which control was used; the owner can't tell confirming from going back,
   * and must not undo the choice here.
   */
  onClose: () => void;
};

/** A tap chooses at once; the sheet stays open, so that the choice can be seen and changed. */
export function TimeZoneSheet({ visible, selected, options, onSelect, onClose }: TimeZoneSheetProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <KeyboardAwareBottomSheet
      layout="content"
      visible={visible}
      maxHeight="72%"
      maxWidth={393}
      panelClassName={sheetPanel}
      onClose={onClose}
      header={
        <View className="flex-row items-center px-2 pb-1">
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("timeZone.closePicker")}
            onPress={onClose}
            className="h-11 w-16 items-start justify-center px-3 active:opacity-65"
          >
            <PresentationIcon name="arrow-left" size={22} color={colors.ink} />
          </Pressable>
          <ProductText role="title" accessibilityRole="header" className="flex-1 text-center">
            {t("timeZone.select")}
          </ProductText>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("timeZone.confirmPicker")}
            onPress={onClose}
            className="h-11 min-w-16 items-end justify-center px-3 active:opacity-65"
          >
            <ProductText role="label" tone="accent">
              {t("common.confirm")}
            </ProductText>
          </Pressable>
        </View>
      }
      contentContainerClassName="gap-1 px-5 pb-3"
      footer={
        <ProductText role="caption" tone="muted" className="px-5 pb-5 pt-3 text-center">
          {t("onboarding.timeZoneFooter")}
        </ProductText>
      }
    >
      <ProductText role="heading" className="mt-2">
        {t("timeZone.selectYours")}
      </ProductText>
      <ProductText role="caption" tone="secondary" className="mb-3">
        {t("timeZone.localTimeDescription")}
      </ProductText>
      <View role="radiogroup" className="gap-1">
        {options.map((timeZone) => (
          <ZoneOption
            key={timeZone}
            timeZone={timeZone}
            selected={timeZone === selected}
            onPress={() => onSelect(timeZone)}
          />
        ))}
      </View>
    </KeyboardAwareBottomSheet>
  );
}

function ZoneOption({ timeZone, selected, onPress }: { timeZone: string; selected: boolean; onPress: () => void }) {
  const { label, offset, description } = featuredTimeZoneLabel(timeZone);
  // An empty offset or description is dropped before joining, so that no separator is left
  // dangling: "UTC+9" and "" give "UTC+9", not "UTC+9 · ".
  const details = [offset, description].filter(Boolean).join(" · ");
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={`${label}, ${details}`}
      aria-checked={selected}
      onPress={onPress}
      className={`min-h-[60px] flex-row items-center gap-3 rounded-[14px] px-3.5 py-2 active:opacity-65 ${
        selected ? "bg-ostrel-accent-soft" : ""
      }`}
    >
      <View className="flex-1">
        <ProductText role="label" tone={selected ? "accent" : "ink"}>
          {label}
        </ProductText>
        <ProductText role="caption" tone="secondary">
          {details}
        </ProductText>
      </View>
      <ChoiceMark chosen={selected} />
    </Pressable>
  );
}
