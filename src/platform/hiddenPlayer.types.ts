export interface PhoneSpeechPlayerProps {
  /** The sound as a data address. Each player plays only one: the next part needs a new player. */
  uri: string;
  paused: boolean;
  /** Gets "playing" whenever sound starts or continues, "error" when it can't be played, and "ended" at its end. */
  onEvent: (event: string) => void;
}
