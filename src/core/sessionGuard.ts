/**
 * One generation for everything that belongs to a signed-in session. Each sign-in, sign-out and reset raises it.
 * An asynchronous step that may outlive its session takes a guard first and asks it after every await; once the
 * guard no longer holds, the step changes nothing, shows nothing and writes nothing.
 */
let generation = 0;

export interface SessionGuard {
  readonly generation: number;
  holds(): boolean;
}

export function currentSession(): SessionGuard {
  const taken = generation;
  return { generation: taken, holds: () => taken === generation };
}

export function startNewSession(): SessionGuard {
  generation++;
  return currentSession();
}
