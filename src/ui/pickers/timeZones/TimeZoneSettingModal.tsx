import { memo, useState } from "react";
import { FlatList, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useCountdown } from "@/core/shared/useCountdown";
import { timeZoneDisplayLabel } from "@/core/timeZones/timeZoneLabels";
import { Presentation, PresentationIcon, useInsets } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ChoiceMark, ProductButton, ProductOption, ProductText, ProductTextField } from "../../kit";
import { ProductBottomSheet } from "../../sheets";
import { cooldownText, findTimeZones, TIME_ZONE_OPTIONS } from "./timeZoneOptions";

const MINUTE = 60_000;

export type TimeZoneRateLimit = { nextAllowedChangeAtMs: number };

type TimeZoneSettingModalProps = {
  visible: boolean;
  currentTimeZone: string;
  saving: boolean;
  /** Set once the server has refused a change that came too soon. */
  rateLimitInfo: TimeZoneRateLimit | null;
  onCancel: () => void;
  onSubmit: (timeZone: string) => void;
};

/** Chooses among all time zones. The server allows a change only once in a while. */
export function TimeZoneSettingModal(props: TimeZoneSettingModalProps) {
  return (
    <ProductBottomSheet
      layout="workspace"
      visible={props.visible}
      height={650}
      maxHeight="82%"
      maxWidth={393}
      onClose={props.onCancel}
    >
      {/* The sheet drops its content when it closes: each opening starts anew. */}
      <TimeZoneChooser key={props.currentTimeZone} {...props} />
    </ProductBottomSheet>
  );
}

function TimeZoneChooser(props: TimeZoneSettingModalProps) {
  const { currentTimeZone, saving, rateLimitInfo, onCancel, onSubmit } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useInsets();
  const [selected, setSelected] = useState(currentTimeZone);
  const [search, setSearch] = useState("");
  const remaining = useCountdown(rateLimitInfo?.nextAllowedChangeAtMs ?? 0, MINUTE) * MINUTE;
  const canSave = !saving && remaining === 0 && selected !== currentTimeZone && TIME_ZONE_OPTIONS.includes(selected);
  const cooldown = cooldownText(remaining);

  return (
    <View className="min-h-0 flex-1 px-4" style={{ paddingBottom: Math.max(bottom, 12) }}>
      <Presentation
        name="NavigationBar"
        data={{
          title: t("timeZone.changeTitle"),
          barHeight: 44,
          Icon: PresentationIcon,
          back: { label: t("timeZone.cancelChange"), onPress: onCancel },
          backIcon: "arrow-left",
          trailing: (
            <ProductButton
              label={t(saving ? "common.saving" : "common.save")}
              variant="ghost"
              accent
              compact
              action={{
                accessibilityLabel: t("timeZone.save"),
                disabled: !canSave,
                onPress: () => onSubmit(selected),
              }}
            />
          ),
        }}
      />
      <View className="gap-1 px-1 pb-3 pt-3">
        <ProductText role="heading">{t("timeZone.selectYours")}</ProductText>
        <ProductText role="caption" tone="secondary">
          {t("timeZone.currentDescription", { name: timeZoneDisplayLabel(currentTimeZone) })}
        </ProductText>
      </View>
      <ProductTextField
        leading={<PresentationIcon name="search" size={18} color={colors.muted} />}
        accessibilityLabel={t("timeZone.searchPlaceholder")}
        placeholder={t("timeZone.searchPlaceholder")}
        value={search}
        onChangeText={setSearch}
        editable={!saving}
        autoCapitalize="none"
        autoCorrect={false}
      />
      <FlatList
        className="mt-3 flex-1"
        contentContainerClassName="gap-2 pb-3"
        style={{ opacity: saving ? 0.6 : 1 }}
        data={findTimeZones(search)}
        keyExtractor={(zone) => zone}
        initialNumToRender={20}
        windowSize={10}
        removeClippedSubviews
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        ListEmptyComponent={
          <ProductText tone="muted" className="py-10 text-center">
            {t("timeZone.noMatches")}
          </ProductText>
        }
        renderItem={({ item }) => (
          <ZoneOption
            timeZone={item}
            isCurrent={item === currentTimeZone}
            selected={item === selected}
            disabled={saving}
            onSelect={setSelected}
          />
        )}
      />
      {cooldown !== "" && (
        <ProductText role="caption" tone="accent" className="pt-2 text-center">
          {cooldown}
        </ProductText>
      )}
      <ProductText role="caption" tone="muted" className="pt-2 text-center">
        {t("timeZone.changeCooldown")}
      </ProductText>
    </View>
  );
}

type ZoneOptionProps = {
  timeZone: string;
  isCurrent: boolean;
  selected: boolean;
  disabled: boolean;
  onSelect: (timeZone: string) => void;
};

const ZoneOption = memo(function ZoneOption({ timeZone, isCurrent, selected, disabled, onSelect }: ZoneOptionProps) {
  const { t } = useTranslation();
  const label = timeZoneDisplayLabel(timeZone);
  return (
    <ProductOption
      variant="card"
      label={label}
      selected={selected}
      action={{ disabled, onPress: () => onSelect(timeZone) }}
    >
      <View className="min-h-10 flex-row items-center gap-3 px-1">
        <View className="flex-1">
          <ProductText role="label" tone={selected ? "accent" : "ink"}>
            {label}
            {isCurrent && t("timeZone.current")}
          </ProductText>
          {label !== timeZone && (
            <ProductText role="caption" tone="secondary">
              {timeZone}
            </ProductText>
          )}
        </View>
        <ChoiceMark chosen={selected} />
      </View>
    </ProductOption>
  );
});
