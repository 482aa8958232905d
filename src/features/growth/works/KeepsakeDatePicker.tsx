import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { monthName } from "@/core/shared/zonedDates";
import { systemClock } from "@/platform/clock";
import { useTheme } from "@/slots/theme";
import { IconButton, ProductButton, ProductSurface, ProductText } from "@/ui/kit";
import { ProductBottomSheet } from "@/ui/sheets";
import { allDates, keepsakeCalendarMonth, keepsakeToday, selectKeepsakeDate, type DateRange } from "./keepsakeDates";

type KeepsakeDatePickerProps = { value: DateRange; onApply: (range: DateRange) => void; onClose: () => void };

/** Narrows the messages to some days. */
export function KeepsakeDatePicker({ value, onApply, onClose }: KeepsakeDatePickerProps) {
  const { t } = useTranslation();
  const [range, setRange] = useState(value);
  const [today] = useState(() => keepsakeToday(systemClock.now()));
  const isRange = range.until !== "" && range.until !== range.from;
  const summary = !range.from ? t("growth.allDates") : isRange ? t("growth.dateRange", range) : range.from;
  const textButton = (key: string, onPress: () => void) => (
    <ProductButton variant="ghost" compact label={t(key)} action={{ accessibilityLabel: t(key), onPress }} />
  );
  return (
    <ProductBottomSheet
      visible
      layout="content"
      maxHeight="90%"
      onClose={onClose}
      header={
        <View className="flex-row items-center justify-between px-5 py-2">
          <ProductText role="heading">{t("growth.filterDates")}</ProductText>
          {textButton("growth.cancel", onClose)}
        </View>
      }
      footer={
        <View className="flex-row items-center gap-3 px-5 py-3">
          <ProductText role="label" className="flex-1" aria-live="polite">
            {summary}
          </ProductText>
          <ProductButton
            label={t("growth.applyDates")}
            action={{
              accessibilityLabel: t("growth.applyDates"),
              onPress: () => onApply({ from: range.from, until: range.until || range.from }),
            }}
          />
        </View>
      }
      contentContainerClassName="gap-3 px-5 pb-3"
    >
      <ProductText role="caption" tone="secondary">
        {t("growth.calendarHint")}
      </ProductText>
      <MonthCard
        first={range.from || today}
        today={today}
        range={range}
        onDay={(day) => setRange((current) => selectKeepsakeDate(current, day))}
      />
      {textButton("growth.clearDates", () => setRange(allDates))}
    </ProductBottomSheet>
  );
}

type MonthCardProps = { first: string; today: string; range: DateRange; onDay: (day: string) => void };

function MonthCard({ first, today, range, onDay }: MonthCardProps) {
  const { t } = useTranslation();
  // Months since the year 0.
  const [shown, setShown] = useState(() => Number(first.slice(0, 4)) * 12 + Number(first.slice(5, 7)) - 1);
  const [year, month] = [Math.floor(shown / 12), shown % 12];
  const isLatest = `${year}-${String(month + 1).padStart(2, "0")}` >= today.slice(0, 7);
  const step = (icon: string, label: string, months: number, disabled = false) => (
    <IconButton icon={icon} label={t(label)} disabled={disabled} onPress={() => setShown(shown + months)} />
  );
  return (
    <ProductSurface variant="soft" padding={8}>
      <View className="flex-row items-center justify-between">
        {step("chevron-left", "growth.previousMonth", -1)}
        <ProductText role="label">{t("growth.calendarMonth", { year, month: monthName(year, month + 1) })}</ProductText>
        {step("chevron-right", "growth.nextMonth", 1, isLatest)}
      </View>
      <View className="flex-row">
        {t("growth.weekdays")
          .split(",")
          .map((name) => (
            <ProductText key={name} role="caption" tone="secondary" className="flex-1 text-center">
              {name}
            </ProductText>
          ))}
      </View>
      {keepsakeCalendarMonth(year, month).map((week, index) => (
        <View key={index} className="flex-row">
          {week.map((day, weekday) =>
            day ? (
              <Day key={day} day={day} today={today} range={range} onPress={() => onDay(day)} />
            ) : (
              <View key={weekday} className="m-0.5 flex-1" />
            ),
          )}
        </View>
      ))}
    </ProductSurface>
  );
}

type DayProps = { day: string; today: string; range: DateRange; onPress: () => void };

function Day({ day, today, range: { from, until }, onPress }: DayProps) {
  const { colors } = useTheme();
  const isEnd = day === from || day === until;
  const isWithin = from !== "" && until !== "" && day > from && day < until;
  const isFuture = day > today;
  const plain = isFuture ? colors.muted : day === today ? colors.accent : colors.ink;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={day}
      aria-selected={isEnd || isWithin}
      disabled={isFuture}
      onPress={onPress}
      className="m-0.5 min-h-11 flex-1 items-center justify-center rounded-xl active:opacity-65"
      style={{ backgroundColor: isEnd ? colors.accentSolid : isWithin ? colors.accentSoft : undefined }}
    >
      <ProductText role="label" style={{ color: isEnd ? colors.onAccent : plain, opacity: isFuture ? 0.5 : 1 }}>
        {Number(day.slice(8))}
      </ProductText>
    </Pressable>
  );
}
