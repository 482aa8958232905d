import {
  cloneElement,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactElement,
  type ReactNode,
} from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { canRecordAudio, createAudioRecorder } from "@/platform/audio";
import { dismissKeyboard } from "@/platform/keyboard";
import type { ChatTextInputHandle, ChatTextInputProps } from "@/ui/input";
import { useComposerExtras } from "../composer/composerExtras";
import { useDrawerLock } from "./drawerLock";
import type { SpeechInputOptions } from "./speechInput";
import { RecordButton, SpeechStatus, UnsentRecording } from "./SpeechStatus";
import { useHoldToTalk } from "./useHoldToTalk";
import { useSpeechInput } from "./useSpeechInput";

type SpeechInputProps = SpeechInputOptions & {
  /** Called with true while a recording is being made or sent. Other controls must not send anything then. */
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
  const { phase, seconds, start, finish, cancel, retry } = speech;
  const isTaking = phase === "preparing" || phase === "recording";
  const isWaiting = phase === "uploading" || phase === "upload_failed";
  const busy = isTaking || phase === "uploading";
  const latest = useRef(onBusyChange);
  useEffect(() => {
    latest.current = onBusyChange;
  });
  useEffect(() => latest.current?.(busy), [busy]);

  const isFree = !isTaking && phase !== "upload_failed";
  const isOffered = options.active && value === "" && isFree;
  const canStart = isOffered && !options.disabled && !isWaiting;
  const hold = useHoldToTalk(canStart, {
    start: () => void start(),
    finish: () => void finish(),
    cancel: () => void cancel(),
    setInputEditing: (editing) => {
      setInputEditing(editing);
      if (editing) input.current?.focus();
    },
  });
  // Otherwise a finger that moves while the user is talking could open the drawer, which would take over the gesture.
  useDrawerLock(hold.held);
  const { held } = hold;
  const { disabled } = options;
  useComposerExtras(
    useMemo(
      () => ({
        submit:
          isTaking && !held
            ? { label: t("phone.voiceFinish"), disabled: phase === "preparing", onPress: () => void finish() }
            : undefined,
        // Shown above the field, so that the user can go on writing. While the recording is being sent, it already
        // shows among the messages.
        above: phase === "upload_failed" && (
          <UnsentRecording
            seconds={seconds}
            disabled={disabled}
            onRetry={() => void retry()}
            onDelete={() => void cancel()}
          />
        ),
      }),
      // eslint-disable-next-line react-hooks/exhaustive-deps -- the seconds of a running recording don't stand there
      [phase, isTaking, isWaiting, held, disabled, isWaiting && seconds, t, finish, retry, cancel],
    ),
  );
  const takesHolds = hold.held || (canStart && !inputEditing);
  return (
    <View style={styles.fill}>
      <View style={[styles.fill, isOffered && styles.besideButton, isTaking && styles.covered]} aria-hidden={isTaking}>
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
      {(takesHolds || isTaking) && (
        <View style={StyleSheet.absoluteFill} {...(takesHolds && hold.handlers)}>
          {isTaking && (
            <SpeechStatus phase={phase} seconds={seconds} held={held} givesUp={hold.givesUp} cancel={cancel} />
          )}
        </View>
      )}
      {isOffered && !hold.held && (
        // Only disabled while a recording is being sent or a reply arrives: hiding it would change the field's width
        // with every message.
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
