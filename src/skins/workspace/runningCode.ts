import { parseRecord, textsOf } from "@/core/shared/json";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import { instantNote } from "@/platform/instantNote";

/**
 * A skin can block the app's one thread for ever. The app then can't take the skin off, and a new start would only run
 * it again. So the names of running skins are stored on the device while the app is in the foreground. A working app
 * removes them when it goes to the background; a frozen app can't. Skins whose names are found at the next start stay
 * off until the user chooses them again.
 */
type Memory = {
  /** What the app doesn't run by itself, only when the user chooses it. */
  off: Set<string>;
  /** What an earlier start froze with, until the user has been told. */
  found: string[];
  /** When the user, before this start, last left the app while it wore a skin. */
  leftAt: number;
};

const note = instantNote("instant-note");
let memory: Memory | undefined;
/**
 * The names of the skin that the app wears. While `guests` run for a time, only the latest of them counts as running.
 */
let worn: string[] = [];
let guests: { names: string[] }[] = [];
let written: string | undefined;

/** Read only when a skin needs it, because most people wear none. */
function recall(): Memory {
  if (memory) return memory;
  let stored: string | undefined;
  try {
    stored = note.read();
  } catch {
    // If the note can't be read, no skin is blamed.
  }
  const { running, off, untold, leftAt } = parseRecord(stored) ?? {};
  const frozen = textsOf(running);
  memory = {
    off: new Set([...textsOf(off), ...frozen]),
    found: [...frozen, ...textsOf(untold)],
    leftAt: Number(leftAt ?? 0),
  };
  return memory;
}

function write(): void {
  const known = recall();
  const isActive = appState.isActive();
  const running = isActive ? (guests.at(-1)?.names ?? worn) : [];
  const leftAt = isActive || worn.length === 0 ? known.leftAt : systemClock.now();
  const text = JSON.stringify({ running, off: [...known.off], untold: known.found, leftAt });
  if (text === written) return;
  try {
    note.write(text);
    written = text;
  } catch {
    // With a full disk, the skin is worn without this protection.
  }
}

appState.subscribe(() => {
  if (memory) write();
});

/** Called when the app puts on a skin, or without names when it returns to the built-in look. */
export function noteWorn(names: string[] = []): void {
  if (!memory && names.length === 0) return;
  recall();
  worn = names;
  write();
}

const SOON_MS = 60_000;

/**
 * Whether the user closed the app while it wore a skin, and opened it again right away, as people do when an app is
 * stuck.
 */
export const isOpenedAgain = (): boolean => systemClock.now() - recall().leftAt < SOON_MS;

/**
 * Runs work that counts as running in place of the worn skin. Without names, nothing is blamed if the app ends
 * meanwhile.
 */
export async function whileRunning<Outcome>(names: string[], work: () => Promise<Outcome>): Promise<Outcome> {
  const guest = { names };
  recall();
  guests.push(guest);
  write();
  try {
    return await work();
  } finally {
    guests = guests.filter((one) => one !== guest);
    write();
  }
}

export const isTurnedOff = (...names: string[]): boolean => names.some((name) => recall().off.has(name));

export function turnOff(name: string): void {
  recall().off.add(name);
  write();
}

/** Called when the user chooses something that was turned off: it gets another chance. */
export function turnOn(isMeant: (name: string) => boolean): void {
  const { off } = recall();
  for (const name of [...off].filter(isMeant)) off.delete(name);
  write();
}

const COMPILE = "compile ";

/**
 * A compile takes the thread for seconds, and much memory, so the app may end in the middle. The app then doesn't begin
 * this compile again by itself, and blames no skin.
 */
export function compileOnce<Outcome>(identity: string, compile: () => Promise<Outcome>): Promise<Outcome> {
  const name = COMPILE + identity;
  if (isTurnedOff(name)) return Promise.reject(new Error("UI_COMPILE_UNFINISHED"));
  return whileRunning([name], compile);
}

/** Called when the user asks for a skin: unfinished compiles may begin again. */
export const allowCompiles = (): void => turnOn((name) => name.startsWith(COMPILE));

/** Whether an earlier start froze with this. True only once, for the caller that tells the user. */
export function takeFreeze(name: string): boolean {
  const known = recall();
  const hasFrozen = known.found.includes(name);
  if (hasFrozen) known.found = [];
  write();
  return hasFrozen;
}
