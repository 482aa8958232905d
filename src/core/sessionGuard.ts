/**
 * One generation for everything that belongs to a signed-in session. Each sign-in, sign-out and reset raises it.
 * An asynchronous step that may outlive its session takes a guard first and asks it after every await; once the
 * guard no longer holds, the step changes nothing, shows nothing and writes nothing.
 */
let generation = 0;
let ending = new AbortController();
/**
 * Nothing is ever removed: a forgotten token would count as the current session's. There are few, since a token is
 * renewed only shortly before it expires.
 */
const sessionsByToken = new Map<string, SessionGuard>();

export interface SessionGuard {
  readonly generation: number;
  /** Aborted at the end of the session, to cancel calls that only this session waits for. */
  readonly signal: AbortSignal;
  holds(): boolean;
}

export function currentSession(): SessionGuard {
  const taken = generation;
  return { generation: taken, signal: ending.signal, holds: () => taken === generation };
}

export function startNewSession(): SessionGuard {
  generation++;
  ending.abort();
  ending = new AbortController();
  return currentSession();
}

/** Thrown when the session that a step belonged to has ended. Code that catches it reports nothing to the user. */
export class SessionEnded extends Error {
  constructor() {
    super("session_ended");
  }
}

export function requireSession(guard: SessionGuard): void {
  if (!guard.holds()) throw new SessionEnded();
}

/** Keeps a value for the current session only: the next session gets a new one from `create`. */
export function keptForSession<Value>(create: () => Value): () => Value {
  let kept: { session: SessionGuard; value: Value } | undefined;
  return () => {
    if (!kept?.session.holds()) kept = { session: currentSession(), value: create() };
    return kept.value;
  };
}

/** A token belongs to the session that first used it. So a call that still uses the token later belongs there, too. */
export function sessionOfToken(accessToken: string): SessionGuard {
  const session = sessionsByToken.get(accessToken) ?? currentSession();
  if (accessToken) sessionsByToken.set(accessToken, session);
  return session;
}
