/** A text that is stored on the device as soon as `write` returns, even if the app is killed right after. */
export interface InstantNote {
  /** Empty when there is none. */
  read(): string;
  write(text: string): void;
}
