export interface PhoneSpeechPlayerProps {
  /** The sound as a data address. A player plays one: the next part gets a player of its own. */
  uri: string;
  paused: boolean;
  /** "playing" whenever sound starts or goes on, "error" when it can't be played, "ended" at its end. */
  onEvent: (event: string) => void;
}
