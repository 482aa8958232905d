import { randomUUID } from "node:crypto";
import type { Account } from "./account";

const ACCESS_LASTS_MS = 60 * 60 * 1000;
const REFRESH_LASTS_MS = 90 * 24 * 60 * 60 * 1000;

export interface Session {
  account: Account;
  /** Why the session is over; absent while it lives. */
  ended?: "session_replaced" | "unauthenticated";
  /**
   * The newest last. The token before it stays valid until the newest is used, since the device may not have received
   * the newest.
   */
  refreshTokens: string[];
}

/** Sign-ins and their tokens. An account has one live session: a new sign-in replaces the one before. */
export class Sessions {
  private byAccessToken = new Map<string, { session: Session; expiresAt: number }>();
  private byRefreshToken = new Map<string, Session>();

  open(account: Account) {
    this.endAll(account, "session_replaced");
    return this.renew({ account, refreshTokens: [] });
  }

  refresh(refreshToken: string) {
    const session = this.byRefreshToken.get(refreshToken);
    if (!session || session.ended || !session.refreshTokens.includes(refreshToken)) return undefined;
    session.refreshTokens = [refreshToken];
    return this.renew(session);
  }

  /** The session of a token, also when it is over; nothing for an unknown or expired token. */
  find(accessToken: string): Session | undefined {
    const known = this.byAccessToken.get(accessToken);
    return known && known.expiresAt > Date.now() ? known.session : undefined;
  }

  end(refreshToken: string): void {
    const session = this.byRefreshToken.get(refreshToken);
    if (session) session.ended ??= "unauthenticated";
  }

  endAll(account: Account, reason: NonNullable<Session["ended"]>): void {
    for (const session of this.byRefreshToken.values()) if (session.account === account) session.ended ??= reason;
  }

  expireAccessTokens(account: Account): void {
    for (const known of this.byAccessToken.values()) if (known.session.account === account) known.expiresAt = 0;
  }

  private renew(session: Session) {
    const accessToken = randomUUID();
    const refreshToken = randomUUID();
    const now = Date.now();
    session.refreshTokens.push(refreshToken);
    this.byRefreshToken.set(refreshToken, session);
    this.byAccessToken.set(accessToken, { session, expiresAt: now + ACCESS_LASTS_MS });
    return {
      accessToken,
      refreshToken,
      accessExpiresAt: BigInt(now + ACCESS_LASTS_MS),
      refreshExpiresAt: BigInt(now + REFRESH_LASTS_MS),
    };
  }
}
