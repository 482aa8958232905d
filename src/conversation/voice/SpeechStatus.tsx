import { Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import type { SpeechMachine } from "./speechInput";

type SpeechStatusProps = Pick<SpeechMachine, "cancel"> & {
  phase: "preparing" | "recording";
  seconds: number;
  /** True while the user holds the field to record. Recording ends when they let go, so there is no button. */
  held: boolean;
  givesUp: boolean;
};

const timeOf = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

/** The status of a running recording, shown in place of the text. */
export function SpeechStatus({ phase, seconds, held, givesUp, cancel }: SpeechStatusProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View style={styles.row}>
      <View
        style={[styles.dot, { backgroundColor: colors.danger }, phase === "preparing" && styles.still]}
        aria-hidden
      />
      <Text
        numberOfLines={1}
        // A screen reader that reads out the seconds would be recorded, too.
        aria-live="off"
        className={`font-geist-medium text-sm ${held ? "shrink-0" : "flex-1"}`}
        style={{ color: colors.ink, fontVariant: ["tabular-nums"] }}
      >
        {timeOf(seconds)}
      </Text>
      {held ? (
        <Text
          numberOfLines={2}
          className="flex-1 pr-2 text-right font-geist text-[13px]/[16px]"
          style={{ color: givesUp ? colors.danger : colors.secondary }}
        >
          {t(givesUp ? "phone.voiceReleaseToCancel" : "phone.voiceReleaseToSend")}
        </Text>
      ) : (
        <TextButton label={t("common.cancel")} onPress={() => void cancel()} />
      )}
    </View>
  );
}

type UnsentRecordingProps = {
  seconds: number;
  disabled: boolean;
  onRetry: () => void;
  onDelete: () => void;
};

/** A recording that couldn't be sent, above the field. */
export function UnsentRecording({ seconds, disabled, onRetry, onDelete }: UnsentRecordingProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View style={[styles.row, styles.card, { backgroundColor: colors.surfaceRaised, borderColor: colors.border }]}>
      <PresentationIcon name="mic" size={18} color={colors.danger} />
      <Text
        numberOfLines={1}
        aria-live="polite"
        className="flex-1 font-geist-medium text-sm"
        style={{ color: colors.ink, fontVariant: ["tabular-nums"] }}
      >
        {t("phone.voiceNotSent", { time: timeOf(seconds) })}
      </Text>
      <TextButton label={t("phone.voiceDelete")} onPress={onDelete} />
      <TextButton label={t("phone.voiceRetry")} color={colors.accent} disabled={disabled} onPress={onRetry} />
    </View>
  );
}

type TextButtonProps = { label: string; color?: string; disabled?: boolean; onPress: () => void };

function TextButton({ label, color, disabled, onPress }: TextButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, disabled && { opacity: 0.45 }]}
    >
      <Text className="font-geist-medium text-[13px]" style={{ color: color ?? colors.secondary }}>
        {label}
      </Text>
    </Pressable>
  );
}

type RecordButtonProps = { label: string; disabled: boolean; onPress: () => void };

export function RecordButton({ label, disabled, onPress }: RecordButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.record, disabled && { opacity: 0.45 }]}
    >
      <PresentationIcon name="mic" size={20} color={colors.secondary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexGrow: 1, flexDirection: "row", alignItems: "center", gap: 8, minHeight: 40 },
  card: { marginHorizontal: 16, minHeight: 48, paddingStart: 14, paddingEnd: 6, borderWidth: 1, borderRadius: 16 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  still: { opacity: 0.45 },
  button: { minHeight: 40, justifyContent: "center", paddingHorizontal: 8 },
  record: {
    position: "absolute",
    end: 0,
    bottom: 0,
    width: 40,
    height: 40,
    alignItems: "center",
    justifyContent: "center",
  },
});
