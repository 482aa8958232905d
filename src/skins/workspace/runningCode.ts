import { parseRecord } from "@/core/shared/json";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import { instantNote } from "@/platform/instantNote";

/**
 * Code from outside can hold the app's one thread for ever: then nothing of the app runs that could end it, and a new
 * start would only run it again. So its names lie on the device while it runs in front of the user. A living app takes
 * them back when it leaves the foreground; a frozen one can't. Whoever finds names at the start doesn't run them again
 * by itself.
 */
type Memory = {
  /** Names that no step of the app's own may run, only a choice of the user's. */
  off: Set<string>;
  /** What an earlier start froze with, until somebody has told the user. */
  found: string[];
  /** When the user, before this start, last left the app while it wore a skin. */
  leftAt: number;
};

const note = instantNote("instant-note");
let memory: Memory | undefined;
/** The skin that the app wears, and over it whatever else runs for a time: the innermost is at work. */
let worn: string[] = [];
let guests: { names: string[] }[] = [];
let written: string | undefined;

const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((one) => typeof one === "string") : [];

/** Read when the first skin asks: most people wear none. */
function recall(): Memory {
  if (memory) return memory;
  let stored: string | undefined;
  try {
    stored = note.read();
  } catch {
    // What can't be read accuses nobody.
  }
  const { running, off, untold, leftAt } = parseRecord(stored) ?? {};
  const found = [...textsOf(running), ...textsOf(untold)];
  memory = { off: new Set([...textsOf(off), ...found]), found, leftAt: Number(leftAt ?? 0) };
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
    // A full disk is no reason to go without a skin.
  }
}

appState.subscribe(() => {
  if (memory) write();
});

/** Says which skin runs from now on; without names it is the app's own look. */
export function noteWorn(names: string[] = []): void {
  if (!memory && names.length === 0) return;
  recall();
  worn = names;
  write();
}

const SOON_MS = 60_000;

/** Whether the user has closed the app, with a skin on, and opened it again right away: as one does when nothing works. */
export const isOpenedAgain = (): boolean => systemClock.now() - recall().leftAt < SOON_MS;

/** For what runs while the app wears something else. Without names nobody is to blame, whatever becomes of the app. */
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

/** The user has chosen it: it gets another chance. */
export function turnOn(isMeant: (name: string) => boolean): void {
  const { off } = recall();
  for (const name of [...off].filter(isMeant)) off.delete(name);
  write();
}

const COMPILE = "compile ";

/**
 * A compile takes the thread for seconds, and much memory: the app may end in the middle. What wasn't finished isn't
 * begun again by itself, and no skin is blamed for it.
 */
export function compileOnce<Outcome>(identity: string, compile: () => Promise<Outcome>): Promise<Outcome> {
  const name = COMPILE + identity;
  if (isTurnedOff(name)) return Promise.reject(new Error("UI_COMPILE_UNFINISHED"));
  return whileRunning([name], compile);
}

/** The user asks for it: unfinished compiles are begun again. */
export const allowCompiles = (): void => turnOn((name) => name.startsWith(COMPILE));

/** Whether an earlier start froze with this; true once, for the one who tells the user. */
export function takeFreeze(name: string): boolean {
  const known = recall();
  const hasFrozen = known.found.includes(name);
  if (hasFrozen) known.found = [];
  write();
  return hasFrozen;
}
