import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Feature } from "../../feature";
import { settingsFor } from "../clientSettings";
import { moveResonance } from "./balance";

const SIGNUP_REWARD = 100n;
const ACTIVATION_REWARD = 200n;
const PAGE_SIZE = 20;

/** Without the characters that are easily mistaken for others. */
const LETTERS = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
const CODE_LENGTH = 8;
/** Odd, so that each id has a code of its own, and large, so that neighbours don't look alike. */
const SCATTER = 0x9e3779b97fn;

function inviteCodeOf({ id }: Account): string {
  const scattered = BigInt.asUintN(5 * CODE_LENGTH, BigInt(id) * SCATTER);
  return Array.from(
    { length: CODE_LENGTH },
    (_, place) => LETTERS[Number((scattered >> BigInt(5 * place)) & 31n)],
  ).join("");
}

interface Invitation {
  inviter: Account;
  invited: Account;
  activatedAt: number;
  /** What either side has got for it. */
  earned: { inviter: bigint; invited: bigint };
}

const invitationsOf = keptWith((_server: Companion) => [] as Invitation[]);

/** The account that the invitation code belongs to. An unknown code is refused. */
export function requireInviter(server: Companion, code: string): Account | undefined {
  if (!code) return undefined;
  const inviter = [...server.accounts.values()].find((account) => inviteCodeOf(account) === code);
  if (!inviter) throw refusal("auth.invalidInviteCode");
  return inviter;
}

export function acceptInvitation(server: Companion, inviter: Account, invited: Account): void {
  const earned = { inviter: 0n, invited: 0n };
  invitationsOf(server).push({ inviter, invited, activatedAt: 0, earned });
  if (!settingsFor(server, inviter).invitationRules?.signupRewardEnabled) return;
  Object.assign(earned, { inviter: SIGNUP_REWARD, invited: SIGNUP_REWARD });
  for (const account of [inviter, invited]) moveResonance(server, account, SIGNUP_REWARD, { source: "INVITATION" });
}

/** An invited person counts from the first message on. */
export function activateInvitation(server: Companion, invited: Account): void {
  const invitation = invitationsOf(server).find((one) => one.invited === invited);
  if (!invitation || invitation.activatedAt) return;
  const { inviter, earned } = invitation;
  invitation.activatedAt = Date.now();
  if (!settingsFor(server, inviter).invitationRules?.activationRewardEnabled) return;
  earned.inviter += ACTIVATION_REWARD;
  moveResonance(server, inviter, ACTIVATION_REWARD, { source: "INVITATION" });
}

const entryOf = ({ activatedAt }: Invitation, { id, user }: Account, resonanceEarned: bigint) => ({
  userId: id,
  displayName: user.preferred_name ?? "",
  activatedAt: BigInt(activatedAt),
  resonanceAvailable: true,
  resonanceEarned,
});

export const invitations: Feature = {
  calls: {
    getInvitationFeedback({ cursor }, { server, account }) {
      const sent = invitationsOf(server).filter(({ inviter }) => inviter === account);
      const received = invitationsOf(server).find(({ invited }) => invited === account);
      const start = Number(cursor) || 0;
      const end = start + PAGE_SIZE;
      return {
        inviteCode: inviteCodeOf(account),
        invitedCount: sent.length,
        activatedCount: sent.filter(({ activatedAt }) => activatedAt > 0).length,
        invitees: sent.slice(start, end).map((one) => entryOf(one, one.invited, one.earned.inviter)),
        receivedInvitation: received && entryOf(received, received.inviter, received.earned.invited),
        nextCursor: end < sent.length ? String(end) : "",
      };
    },
  },
};
