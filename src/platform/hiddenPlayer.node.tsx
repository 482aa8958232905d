import type { PhoneSpeechPlayerProps } from "./hiddenPlayer.types";

export type * from "./hiddenPlayer.types";

/** Makes no sound. Tests read what it was given and report its events. */
export const silentPlayer: { shown?: PhoneSpeechPlayerProps } = {};

export function PhoneSpeechPlayer(props: PhoneSpeechPlayerProps) {
  silentPlayer.shown = props;
  return null;
}
