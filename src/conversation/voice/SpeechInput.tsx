import { cloneElement, useCallback, useEffect, useRef, useState, type ReactElement, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { canRecordAudio, createAudioRecorder } from "@/platform/audio";
import { dismissKeyboard } from "@/platform/keyboard";
import type { ChatTextInputHandle, ChatTextInputProps } from "@/presentation/input";
import { useDrawerLock } from "./drawerLock";
import type { SpeechInputOptions } from "./speechInput";
import { RecordButton, SpeechStatus } from "./SpeechStatus";
import { useHoldToTalk } from "./useHoldToTalk";
import { useSpeechInput } from "./useSpeechInput";

type SpeechInputProps = SpeechInputOptions & {
  /** Other controls that send wait while a recording is made or sent. */
  onBusyChange?: (busy: boolean) => void;
  /** The text input. */
  children: ReactElement<ChatTextInputProps>;
};

export const canRecordSpeech = () => canRecordAudio;

/** A text input that also takes voice messages, where the device can record. */
export function SpeechInput(props: SpeechInputProps): ReactNode {
  return canRecordSpeech() ? <SpeechControl {...props} /> : props.children;
}

function SpeechControl({ children: field, onBusyChange, ...options }: SpeechInputProps) {
  const { t } = useTranslation();
  const [recorder] = useState(createAudioRecorder);
  const [inputEditing, setInputEditing] = useState(false);
  const { value, inputRef, onFocus, onBlur, brandPlaceholder } = field.props;
  const input = useRef<ChatTextInputHandle>(null);
  const holdInput = useCallback(
    (handle: ChatTextInputHandle | null) => {
      input.current = handle;
      if (typeof inputRef === "function") inputRef(handle);
      else if (inputRef) inputRef.current = handle;
    },
    [inputRef],
  );

  const onStart = () => {
    input.current?.blur();
    dismissKeyboard();
    options.onStart();
  };
  const speech = useSpeechInput({ ...options, recorder, onStart });
  const { phase, start, finish, cancel } = speech;
  const busy = phase !== "idle" && phase !== "canceling";
  const latest = useRef(onBusyChange);
  useEffect(() => {
    latest.current = onBusyChange;
  });
  useEffect(() => latest.current?.(busy), [busy]);

  const isOffered = options.active && options.accessToken !== "" && value === "" && !busy;
  const canStart = isOffered && !options.disabled;
  const hold = useHoldToTalk(canStart, {
    start: () => void start(),
    finish: () => void finish(),
    cancel: () => void cancel(),
    setInputEditing: (editing) => {
      setInputEditing(editing);
      if (editing) input.current?.focus();
    },
  });
  // A finger that strays while it talks would pull out the drawer, and the phone would take it from here.
  useDrawerLock(hold.held);
  const takesHolds = hold.held || (canStart && !inputEditing);
  return (
    <View style={styles.fill}>
      <View style={[styles.fill, isOffered && styles.besideButton, busy && styles.covered]} aria-hidden={busy}>
        {cloneElement(field, {
          inputRef: holdInput,
          brandPlaceholder: brandPlaceholder && isOffered ? "voice" : brandPlaceholder,
          onFocus: (event) => {
            setInputEditing(true);
            onFocus?.(event);
          },
          onBlur: (event) => {
            setInputEditing(false);
            onBlur?.(event);
          },
        })}
      </View>
      {(takesHolds || busy) && (
        <View style={StyleSheet.absoluteFill} {...(takesHolds && hold.handlers)}>
          {busy && <SpeechStatus {...speech} held={hold.held} givesUp={hold.givesUp} disabled={options.disabled} />}
        </View>
      )}
      {isOffered && !hold.held && (
        // While a reply comes it waits in its place: a field that changes with every message is restless.
        <RecordButton label={t("phone.voiceRecord")} disabled={!canStart} onPress={() => void start()} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  besideButton: { marginEnd: 40 },
  covered: { opacity: 0, pointerEvents: "none" },
});
