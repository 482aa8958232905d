/** A text that lies on the device as soon as `write` returns, whatever becomes of the app right after. */
export interface InstantNote {
  /** Empty when there is none. */
  read(): string;
  write(text: string): void;
}
