/*
 * Keeps each account's growth: experience, level, tickets, unlocked decorations and what the user
 * and the beings wear. A message from the user adds experience, which may raise the level and with
 * it bring tickets and decorations. Tickets go from available to reserved for one being, and the
 * caller marks them as used. Changes to the account's record run through one method that also
 * tells the account's clients to load it again.
 */
import { create } from "@bufbuild/protobuf";
import {
  AccountGrowthSchema,
  BeingAppearanceSchema,
  GrowthChatDaySchema,
  GrowthTicketSchema,
  type AccountGrowth,
  type GrowthTicket,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { packagedGrowthAssets } from "@/ui/growth/catalog";
import { chatDayOf, getGrowthRoute } from "@/ui/growth/progress";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature, type Fields } from "../feature";
import { settingsFor } from "./clientSettings";

/** A new account takes part from its first day and has nothing yet. */
const growthOf = keptWith((_account: Account): AccountGrowth =>
  create(AccountGrowthSchema, { enrolled: true, versionId: "first", level: 1, seenUpgradeLevel: 1 }),
);

/**
 * Writes into the kept record itself, so callers must work out everything that depends on the old
 * values before they call this. Lists are replaced as a whole, not merged.
 */
export function changeGrowth(server: Companion, account: Account, change: Partial<AccountGrowth>): AccountGrowth {
  const growth = Object.assign(growthOf(account), change);
  server.tell(account, { type: "resource_changed", resource: "growth" });
  return growth;
}

const MESSAGE_XP = 5n;
/**
 * Limits the plain experience for messages, so 20 messages of 5 fill a day. The bonus for coming
 * back doesn't count towards it.
 */
const MOST_XP_A_DAY = 100n;
/** For coming back after some days. */
const RETURN_XP = 20n;
const AWAY_MS = 3 * 24 * 60 * 60 * 1000;

/** Every fifth level brings a ticket that pays for an assessment. */
const LEVELS_PER_TICKET = 5;

/**
 * Counts the multiples of five that were passed, so a jump over several levels loses no ticket:
 * from level 4 to 11 gives 2 - 0 = 2 tickets, from 5 to 9 none.
 */
function earnTickets(server: Companion, from: number, to: number): GrowthTicket[] {
  const count = Math.floor(to / LEVELS_PER_TICKET) - Math.floor(from / LEVELS_PER_TICKET);
  return Array.from({ length: count }, () => create(GrowthTicketSchema, { id: server.newId(), status: "available" }));
}

/** The ticket that pays for a being's assessment from now on, if the account has one left. */
export function reserveTicket(server: Companion, account: Account, beingId: string): GrowthTicket | undefined {
  const { tickets } = growthOf(account);
  const isHeld = (ticket: GrowthTicket) => ticket.status === "reserved" && ticket.beingId === beingId;
  // A ticket already held for this being comes first, so that asking again after a failed or
  // repeated attempt doesn't take a second one.
  const ticket = tickets.find(isHeld) ?? tickets.find(({ status }) => status === "available");
  return ticket && changeTicket(server, account, ticket, { status: "reserved", beingId });
}

export function changeTicket(server: Companion, account: Account, ticket: GrowthTicket, change: Partial<GrowthTicket>) {
  Object.assign(ticket, change);
  // The ticket is part of the growth record and has already changed in place; the empty change is
  // there to tell the clients.
  changeGrowth(server, account, {});
  return ticket;
}

/** The user's messages bring experience, experience raises the level, and a new level unlocks decorations. */
export function payForMessage(server: Companion, account: Account): void {
  const growth = growthOf(account);
  if (!growth.enrolled) return;
  const date = chatDayOf(Date.now());
  // New days are put in front, so the first one is the latest.
  const [latest] = growth.chatDays;
  // Compares whole days: after a message on the 1st, the next one on the 4th counts as coming
  // back, but one on the 3rd doesn't. An account without any chat day isn't away.
  const isAway = latest !== undefined && Date.parse(date) - Date.parse(latest.date) >= AWAY_MS;
  const today =
    latest?.date === date
      ? latest
      : create(GrowthChatDaySchema, { date, baseXp: 0n, returnXp: isAway ? RETURN_XP : 0n });
  if (today.baseXp >= MOST_XP_A_DAY) return;
  // The bonus comes with the first message of the day only: 5 + 20 = 25 on return, then 5 for each
  // further message.
  const gained = MESSAGE_XP + (today === latest ? 0n : today.returnXp);
  today.baseXp += MESSAGE_XP;

  const totalXp = growth.totalXp + gained;
  const route = getGrowthRoute(settingsFor(server, account).growth, growth);
  // The level is the number of thresholds reached. With thresholds 0, 50 and 120, for example, 60
  // experience gives level 2. Without a route this is 0, and the maximum below keeps the present
  // level.
  const reached = route?.thresholds.filter((threshold) => threshold <= totalXp).length ?? 0;
  const level = Math.max(growth.level, reached);
  // Takes in the levels that were skipped too: going from 2 to 4 unlocks what belongs to 3 and 4.
  const unlocked = packagedGrowthAssets.filter((asset) => asset.level > growth.level && asset.level <= level);
  changeGrowth(server, account, {
    totalXp,
    level,
    chatDays: today === latest ? growth.chatDays : [today, ...growth.chatDays],
    availableAssetKeys: [...new Set([...growth.availableAssetKeys, ...unlocked.map(({ id }) => id)])],
    tickets: [...growth.tickets, ...earnTickets(server, growth.level, level)],
  });
}

/**
 * The fields that each kind of decoration changes. Choosing a single background or bubble clears
 * the theme, since the look no longer matches it, while the other part stays as it was.
 */
const wearing: Record<string, (assetKey: string) => Fields<typeof BeingAppearanceSchema>> = {
  theme(assetKey) {
    const [backgroundAssetKey = "", bubbleAssetKey = ""] =
      packagedGrowthAssets.find(({ id }) => id === assetKey)?.components ?? [];
    return { themeAssetKey: assetKey, backgroundAssetKey, bubbleAssetKey };
  },
  background: (assetKey) => ({ themeAssetKey: "", backgroundAssetKey: assetKey }),
  bubble: (assetKey) => ({ themeAssetKey: "", bubbleAssetKey: assetKey }),
  frame: (assetKey) => ({ avatarFrameAssetKey: assetKey }),
};

export const growth: Feature = {
  calls: {
    getAccountGrowth: (_, { account }) => growthOf(account),
    // The maximum keeps a late or repeated call with a lower level from bringing back an upgrade
    // that was already seen.
    acknowledgeGrowth: ({ seenLevel }, { server, account }) =>
      changeGrowth(server, account, { seenUpgradeLevel: Math.max(seenLevel, growthOf(account).seenUpgradeLevel) }),
    applyGrowthAppearance({ beingId, kind, assetKey, restorePersonal }, { server, account }) {
      const { availableAssetKeys, beingAppearances } = growthOf(account);
      // Without a key there is nothing to check: that is how a decoration is taken off.
      if (assetKey && !availableAssetKeys.includes(assetKey)) throw refusal("growth.assetLocked");
      if (!beingId) return changeGrowth(server, account, { userAvatarFrameAssetKey: assetKey });
      const others = beingAppearances.filter((appearance) => appearance.beingId !== beingId);
      if (restorePersonal) return changeGrowth(server, account, { beingAppearances: others });
      const worn = beingAppearances.find((appearance) => appearance.beingId === beingId);
      // A kind that isn't in the table changes no fields, since assigning undefined does nothing.
      const appearance = Object.assign(worn ?? create(BeingAppearanceSchema, { beingId }), wearing[kind]?.(assetKey));
      return changeGrowth(server, account, { beingAppearances: [...others, appearance] });
    },
  },
};
