/*
 * Keeps each account's client settings with a revision number, and sends them to devices whole as
 * a snapshot or in part as a patch. Accounts begin with the server's shared starting settings and
 * get an object of their own at the first change. A change published for everyone also goes into
 * the starting settings, so later accounts get it too.
 */
import { create, fromJson, toJson, type JsonObject } from "@bufbuild/protobuf";
import { ClientSettingsSchema, type ClientSettings } from "@/core/rpc/gen/companion/v1/companion_pb";
import { packagedGrowthAssets } from "@/ui/growth/catalog";
import type { Account } from "../account";
import type { Companion, Content } from "../companion";
import { keptWith, type Feature } from "../feature";
import { models } from "./modelCatalog";

const contentModeration = {
  enabled: true,
  auditEnabled: true,
  revision: "1",
  rules: [{ id: "example", text: "forbidden-example", matchMode: "substring", category: "other", enabled: true }],
};

/** The experience that each of 30 levels needs: each level takes a little longer than the one before. */
const thresholds = Array.from({ length: 30 }, (_, level) => BigInt(level * (level + 3) * 10));

/**
 * currentVersionId must name one of the routes. Its thresholds begin 0, 40, 100, 180 and end at
 * 9,280 for the last of the 30 levels.
 */
const growth = {
  canEnroll: true,
  currentVersionId: "first",
  routes: [{ versionId: "first", thresholds }],
  assets: packagedGrowthAssets.map(({ id, kind, name, keepsake_kind }) => ({
    id,
    kind,
    name,
    keepsakeKind: keepsake_kind ?? "",
  })),
};

/** On the websocket, settings go under the schema's own field names. */
const asItems = (values: ClientSettings) =>
  toJson(ClientSettingsSchema, values, { useProtoFieldName: true }) as JsonObject;

/** What new accounts start with. Without content rules the app sends no user text. */
const initialSettings = keptWith((_server: Companion) =>
  asItems(
    create(ClientSettingsSchema, {
      contentModeration,
      modelCatalog: { models },
      growth,
      upload: { maxImageCount: 3, maxFileSizeMb: 5, chatImportMaxFileSizeMb: 20, personaImportMaxFileSizeMb: 20 },
      contact: { officialQqGroups: ["100200300"], invitationGrowthEnabled: true },
      checkInRules: { configured: true },
      invitationRules: { signupRewardEnabled: true, activationRewardEnabled: true },
      theater: { showEntry: true },
      roleplayAuthorNote: { note: { interval: 1, depth: 4, position: 1 } },
      roleplayWorldbook: { scanDepth: 2, budgetPercent: 25, recursive: true },
      assistantContext: {
        summaryTriggerTokens: 60_000,
        overlapTokens: 6_000,
        regressionOriginalTokens: 20_000,
        regressionSummaryTokens: 4_000,
      },
      privacyStatement: { zh: "你的聊天只属于你。", en: "Your chats belong to you." },
    }),
  ),
);

/**
 * items stays undefined until settingsOf first has a server from which to take the starting
 * settings.
 */
const heldBy = keptWith((_account: Account) => ({ revision: 1, items: undefined as JsonObject | undefined }));

/**
 * Returns the held object itself and not a copy, so what publishSettings assigns to the result is
 * kept for the account.
 */
function settingsOf(server: Companion, account: Account) {
  const held = heldBy(account);
  return Object.assign(held, { items: held.items ?? initialSettings(server) });
}

/**
 * Parses a new message at each call, so changing the result doesn't change the settings.
 */
export const settingsFor = (server: Companion, account: Account): ClientSettings =>
  fromJson(ClientSettingsSchema, settingsOf(server, account).items);

function snapshot(server: Companion, account: Account): Content {
  const { revision, items } = settingsOf(server, account);
  return { type: "setting", mode: "snapshot", revision: String(revision), items };
}

/** Replaces whole sections, for one account or for everyone, and tells the devices. */
export function publishSettings(server: Companion, sections: JsonObject, only?: Account): void {
  // The detour through the schema turns names such as assistantContext into the field names used
  // in items. Without it, the merge would add a second key beside the old section. A section that
  // the schema doesn't know makes fromJson throw before any account is changed.
  const items = asItems(fromJson(ClientSettingsSchema, sections));
  for (const account of only ? [only] : server.accounts.values()) {
    const held = settingsOf(server, account);
    const from = held.revision;
    // The merge is shallow, so a section must be given complete. It builds a new object because
    // held.items may still be the starting settings that other accounts share.
    Object.assign(held, { revision: from + 1, items: { ...held.items, ...items } });
    // from_revision names the state that the patch builds on: the first change goes from 1 to 2.
    const revisions = { from_revision: String(from), revision: String(held.revision) };
    server.tell(account, { type: "setting", mode: "patch", ...revisions, items });
  }
  // Changed in place, because initialSettings hands out this same object to accounts that come
  // later.
  if (!only) Object.assign(initialSettings(server), items);
}

export const clientSettings: Feature = {
  greeting: ({ server, account }) => ({ setting: snapshot(server, account) }),
  messages: {
    setting: (_, { server, account }, answer) => answer(snapshot(server, account)),
  },
};
