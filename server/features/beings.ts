/*
 * Creates, changes and deletes an account's beings, and keeps track of which one is current. The
 * records live in the account's ledger, and the calls return a ledger revision that includes their
 * change. A new being that the user can choose takes the place of the current one, and deleting
 * the current one hands its place to another. A change to the assistant must first pass a check of
 * the account's settings.
 */
import { Code } from "@connectrpc/connect";
import type { AssistantContext, ChatBackgroundUpload, ImageUpload } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { pictureType, readFace } from "../pictures";
import type { BeingRecord } from "../records";
import { publishSettings, settingsFor } from "./clientSettings";
import { saveImage } from "./images";

/** Every account has the product's assistant, and a first being to talk to. */
export function createFirstBeings(server: Companion, account: Account): void {
  // The assistant can't become current, so Lumi, made next with the default type "custom", is the
  // current being at the start.
  createBeing(server, account, { name: "Ostrel", source_type: "ostrel_assistant" });
  // The server doesn't learn the user's language at sign-up, so the name must suit both Chinese and English.
  const face = { remove: false, mimeType: pictureType, content: readFace("lumi") };
  createBeing(server, account, { name: "Lumi", avatar_ref: saveImage(server, account, face) });
}

/**
 * The given values are spread last, so they win over the defaults. The being is read back after
 * the write, so the caller gets the stored record with its is_current.
 */
export function createBeing(server: Companion, account: Account, values: Partial<BeingRecord>): BeingRecord {
  const now = Date.now();
  const being: BeingRecord = {
    id: server.newId(),
    name: "",
    source_type: "custom",
    phone_friend_status: "friend",
    status: "active",
    model_id: "lumen-3",
    created_at: now,
    updated_at: now,
    ...values,
  };
  account.change((write) => {
    // An assistant or minor-mode being skips this, so the user's current being stays as it was.
    if (isChosen(being)) {
      for (const other of currentBeings(account)) write.put("beings", { ...other, is_current: false });
    }
    write.put("beings", { ...being, is_current: isChosen(being) });
  });
  return requireBeing(account, being.id);
}

/** The name of the voice in which each being talks, by the being's id. */
export const voiceNames = keptWith((_account: Account) => new Map<string, string>());

/** Called when a user has chosen or made a being. Other features may replace it. */
export const whenChosen = keptWith((_server: Companion) => ({ tell: (_account: Account, _beingId: string) => {} }));

export function requireBeing(account: Account, id: string): BeingRecord {
  const being = account.ledger.find("beings", id);
  if (!being) throw refusal("being.notFound", Code.NotFound);
  return being;
}

export const isAssistant = ({ source_type: type }: BeingRecord) => type === "ostrel_assistant";

/** The assistant and the minor-mode being exist without the user's doing, so they never become the current being. */
const isChosen = ({ source_type: type }: BeingRecord) => type !== "ostrel_assistant" && type !== "minor_mode";
const currentBeings = (account: Account) => account.ledger.all("beings").filter((being) => being.is_current);

interface Identity {
  name: string;
  description: string;
  customInstruction: string;
  avatar?: ImageUpload;
  chatBackground?: ChatBackgroundUpload;
}

/**
 * The focal point, zoom and transparency are left out when the request has no background.
 * updateBeing spreads the result over the old record, so the old values survive; as undefined
 * fields they would be overwritten.
 */
export function identityOf(server: Companion, account: Account, request: Identity, before?: BeingRecord) {
  const { name, description, customInstruction, avatar, chatBackground: background } = request;
  return {
    name,
    description,
    custom_instruction: customInstruction,
    avatar_ref: saveImage(server, account, avatar, before?.avatar_ref),
    chat_background_ref: saveImage(server, account, background, before?.chat_background_ref),
    ...(background && {
      chat_background_focal_x: background.focalX,
      chat_background_focal_y: background.focalY,
      chat_background_zoom: background.zoom,
      chat_background_surface_transparency: background.surfaceTransparency,
    }),
  };
}

/**
 * updateBeing calls this before it saves anything, so a refusal leaves the record as it was. Even
 * a mere change of name needs the permission, since that is checked before a missing context ends
 * the method.
 */
function updateAssistant(server: Companion, account: Account, context?: AssistantContext): void {
  const mayEdit = settingsFor(server, account).contact?.canEditOstrelAssistant;
  if (!mayEdit) throw refusal("being.assistantEditForbidden", Code.PermissionDenied);
  if (!context) return;
  const { summaryTriggerTokens, overlapTokens, regressionOriginalTokens, regressionSummaryTokens } = context;
  const assistantContext = { summaryTriggerTokens, overlapTokens, regressionOriginalTokens, regressionSummaryTokens };
  // An overlap of 6,000 with a trigger of 60,000 passes; an overlap of 60,000 would be refused,
  // and so would a zero in any of the four.
  const isValid = Object.values(assistantContext).every((tokens) => tokens > 0) && overlapTokens < summaryTriggerTokens;
  if (!isValid) throw refusal("being.assistantContextInvalid");
  publishSettings(server, { assistantContext }, account);
}

export const savedBeing = (being: BeingRecord) => ({
  beingId: being.id,
  name: being.name,
  avatarRef: being.avatar_ref,
  chatBackgroundRef: being.chat_background_ref,
});

export const beings: Feature = {
  calls: {
    createBeing(request, { server, account }) {
      const source_type = request.officialCharacterId ? "official" : "custom";
      const being = createBeing(server, account, { ...identityOf(server, account, request), source_type });
      if (request.officialCharacterId) voiceNames(account).set(being.id, request.officialCharacterId);
      whenChosen(server).tell(account, being.id);
      return { being: savedBeing(being), requiredRevision: BigInt(account.ledger.revision) };
    },
    updateBeing(request, { server, account }) {
      const before = requireBeing(account, request.beingId);
      if (isAssistant(before)) updateAssistant(server, account, request.assistantContext);
      // The old record comes first, so fields that a request doesn't carry, such as source_type
      // and is_current, are kept.
      const being = { ...before, ...identityOf(server, account, request, before), updated_at: Date.now() };
      const requiredRevision = account.change((write) => write.put("beings", being));
      return { ok: true, being: savedBeing(being), requiredRevision };
    },
    deleteBeing({ beingId }, { account }) {
      const { is_current: wasCurrent } = requireBeing(account, beingId);
      const others = account.ledger.all("beings").filter(({ id }) => id !== beingId);
      // When the current being goes, the last other one that a user can choose takes over; if
      // there is none, the answer has no current id. Deleting a being that isn't current leaves
      // the current one in place, without writing its record again.
      const current = wasCurrent ? others.findLast(isChosen) : currentBeings(account)[0];
      const requiredRevision = account.change((write) => {
        write.remove("beings", beingId);
        if (wasCurrent && current) write.put("beings", { ...current, is_current: true });
      });
      return { currentBeingId: current?.id, requiredRevision };
    },
  },
};
