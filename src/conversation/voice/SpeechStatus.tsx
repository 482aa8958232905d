import { ActivityIndicator, Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Text } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";
import type { SpeechMachine, SpeechPhase } from "./speechInput";

type SpeechStatusProps = Pick<SpeechMachine, "finish" | "cancel" | "retry"> & {
  phase: SpeechPhase;
  seconds: number;
  /** A finger records: it ends by letting go, so there are no buttons. */
  held: boolean;
  givesUp: boolean;
  disabled: boolean;
};

/** What becomes of the recording, in the place of the text. */
export function SpeechStatus({ phase, seconds, held, givesUp, disabled, ...speech }: SpeechStatusProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isTaking = phase === "preparing" || phase === "recording";
  const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
  const text = {
    preparing: time,
    recording: time,
    uploading: t("phone.voiceSending"),
    upload_failed: t("phone.voiceNotSent", { time }),
    idle: "",
    canceling: "",
  }[phase];
  return (
    <View style={styles.row}>
      {phase === "uploading" ? (
        <ActivityIndicator size="small" color={colors.secondary} />
      ) : (
        <View
          style={[styles.dot, { backgroundColor: colors.danger }, phase !== "recording" && styles.still]}
          aria-hidden
        />
      )}
      <Text
        numberOfLines={1}
        // A voice that counts the seconds would be recorded with the user's.
        aria-live={isTaking ? "off" : "polite"}
        className={`font-geist-medium text-sm ${held ? "shrink-0" : "flex-1"}`}
        style={{ color: colors.ink, fontVariant: ["tabular-nums"] }}
      >
        {text}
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
        <>
          <TextButton
            label={t(phase === "upload_failed" ? "phone.voiceDelete" : "common.cancel")}
            onPress={() => void speech.cancel()}
          />
          {isTaking && (
            <TextButton
              label={t("phone.voiceFinish")}
              disabled={phase === "preparing"}
              onPress={() => void speech.finish()}
            />
          )}
          {phase === "upload_failed" && (
            <TextButton label={t("phone.voiceRetry")} disabled={disabled} onPress={() => void speech.retry()} />
          )}
        </>
      )}
    </View>
  );
}

function TextButton({ label, disabled, onPress }: { label: string; disabled?: boolean; onPress: () => void }) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, disabled && { opacity: 0.45 }]}
    >
      <Text className="font-geist-medium text-[13px]" style={{ color: colors.secondary }}>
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
  row: { flex: 1, flexDirection: "row", alignItems: "center", gap: 8, minHeight: 40 },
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
