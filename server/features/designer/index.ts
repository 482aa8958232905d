/*
 * Serves the calls of the skin designer and drives its runs. A request that begins a run passes
 * the checks in `begin`, then `start` adds an assistant item and lets `fulfil` work on it through
 * the object from `createDesigner`, while the call itself returns. Steps change that item in place
 * and tell the device about it under a rising sequence number. The `run` of the conversation is
 * the lock: it is set in `start`, checked by `requireIdle` and cleared when the run ends. Stopping
 * goes through the run's abort signal, which sleeps and tool calls listen to.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { Code } from "@connectrpc/connect";
import { SkinImageOperation } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Caller, type Feature } from "../../feature";
import { changeSkin, requireSkin, select, toMessage } from "../skins";
import {
  addPreview,
  allConversations,
  conversationOf,
  keepImage,
  type Answers,
  type Conversation,
  type Item,
  type Run,
} from "./conversation";
import { callTool, isLinked, pair, requireDevice, requirePairing, STUDIO_PATH } from "./link";
import { fulfil, type Designer } from "./wishes";

export { createStudioLink, cutLinks, STUDIO_PATH } from "./link";

/** In milliseconds: how long the designer takes for each piece of a sentence. */
export const designerPace = keptWith((_server: Companion) => ({ piece: 40 }));

/**
 * Pieces of up to 12 UTF-16 units, so a text of 30 comes as 12, 12 and 6. `[\s\S]` also takes line
 * breaks, which a dot would drop from the text.
 */
const PIECE = /[\s\S]{1,12}/g;

type Place = { server: Companion; account: Account; skinId: string };

/** Live progress has camel-case names, unlike everything else on the websocket. */
function tell({ server, account, skinId }: Place, run: Run, phase: string, fields: Record<string, unknown> = {}) {
  // Counts before sending, so the first message of a run has number 1 and a later one has a higher
  // number.
  run.sequence++;
  server.tell(account, { type: "skin_progress", skinId, runId: run.id, phase, sequence: run.sequence, ...fields });
}

function createDesigner(place: Place, conversation: Conversation, run: Run): Designer {
  const { server, account, skinId } = place;
  const { item, controller } = run;
  const { signal } = controller;
  const addEvent = (event: Omit<Item["events"][number], "id">) => {
    // The id is the position counted from 1. It stays unique as long as events are appended and
    // not removed.
    const added = { id: String(item.events.length + 1), ...event };
    item.events.push(added);
    return added;
  };

  async function step<Outcome>(toolName: string, given: object, work: () => Promise<Outcome>): Promise<Outcome> {
    // Stands before the event is added, so a run that was stopped between two steps leaves no
    // trace of a step that didn't begin.
    signal.throwIfAborted();
    const startedAt = Date.now();
    const { components = [], imageOperation = 0 } = given as { components?: string[]; imageOperation?: number };
    // The event in the conversation holds this same object. Changing `status` and `finishedAt`
    // further down therefore updates the item without looking it up again.
    const tool = {
      toolName,
      status: "running",
      startedAt: BigInt(startedAt),
      finishedAt: 0n,
      imageOperation,
      targets: components,
    };
    addEvent({ text: "", tool });
    const argumentsJson = JSON.stringify({ components, imageOperation });
    tell(place, run, "activity", { activity: "tool", toolCallId: run.id, toolName, argumentsJson, startedAt });
    try {
      const outcome = await work();
      const { status } = (outcome ?? {}) as { status?: string };
      // A tool can answer normally and still report a problem in its `status`. `compile_failed`
      // shows as "invalid" and `render_failed` as "preview_failed"; other values, or no status,
      // count as "completed".
      tool.status = { compile_failed: "invalid", render_failed: "preview_failed" }[status ?? ""] ?? "completed";
      return outcome;
    } catch (failure) {
      // The order matters: an abort also makes the work reject, so it is tested first. Otherwise a
      // missing socket means that the device went away, and with the device still there the tool
      // itself failed.
      tool.status = signal.aborted ? "canceled" : isLinked(server, skinId) ? "failed" : "interrupted";
      throw failure;
    } finally {
      tool.finishedAt = BigInt(Date.now());
      if (!signal.aborted) tell(place, run, "tool", { activity: "designing", startedAt: Date.now() });
    }
  }

  return {
    async say(text) {
      const event = addEvent({ text: "" });
      for (const piece of text.match(PIECE) ?? []) {
        // Rejects as soon as the run is aborted, which ends the sentence midway. The pieces added
        // so far stay in the event.
        await sleep(designerPace(server).piece, undefined, { signal });
        event.text += piece;
        tell(place, run, "content", { eventId: event.id, text: event.text });
        // Set after `tell` has counted up, so it is the number of the message that carried the
        // text the item now holds.
        item.streamSequence = BigInt(run.sequence);
      }
      // Joins the spoken events and leaves out those of tools. An aborted sentence doesn't get
      // this far, so `text` then lacks it although its event exists.
      item.text = item.events.flatMap((one) => (one.tool ? [] : one.text)).join("\n\n");
    },
    call: (name, given) =>
      step(name, given, () => callTool(server, { skinId, sessionId: run.id, signal }, name, given)),
    // Goes through `step` like a tool of the device, but the work happens here: the picture is
    // stored with the account, and the result is the entry that `fulfil` puts into the manifest.
    paint: (name, width, height, content) =>
      step("generate_image", { components: [name], imageOperation: SkinImageOperation.GENERATE }, async () => {
        const mimeType = "image/png";
        const { mediaRef, contentSha256 } = keepImage(server, account, { mimeType, content });
        return { contentRef: mediaRef, sha256: contentSha256, mimeType, width, height };
      }),
    // Stores the questions and returns without waiting. The run then completes, and
    // `answerSkinQuestions` uses `afterAnswers` to begin the next one.
    ask(questions, then) {
      item.questionsJson = JSON.stringify(questions);
      conversation.afterAnswers = then;
    },
  };
}

/** Begins a run. It goes on by itself; the device follows it. */
function start(place: Place, runId: string, wish: string, isAnswered = false): void {
  const { account, skinId } = place;
  const conversation = conversationOf(account, skinId);
  conversation.wish = { text: wish, isAnswered };
  // A wish takes the place of questions that the user hasn't answered. Left open, they would hold up the page for ever.
  for (const asked of conversation.items) if (asked.questionsJson) asked.answersJson ??= "{}";
  const item: Item = { id: `${runId}:assistant`, runId, role: "assistant", text: "", status: "running", events: [] };
  const run: Run = { id: runId, item, sequence: 0, controller: new AbortController() };
  conversation.items.push(item);
  conversation.run = run;
  // Settles the state before telling the device, so a conversation fetched on "finished" already
  // has its final status and no longer counts as running.
  const end = (status: string) => {
    item.status = status;
    // Clears the lock if it is still this run's, so that a late ending can't release a newer run.
    if (conversation.run === run) conversation.run = undefined;
    tell(place, run, "finished");
  };
  tell(place, run, "started", { activity: "designing", startedAt: Date.now() });
  // Not awaited, so the request is answered while the run goes on. Both outcomes have a handler
  // that calls `end`; without that, the conversation would stay busy.
  fulfil(wish, createDesigner(place, conversation, run), isAnswered).then(
    () => end("completed"),
    (failure: unknown) => {
      // Tested before the link, because a stopped run counts as "canceled" even if the device has
      // gone too.
      if (run.controller.signal.aborted) return end("canceled");
      const isGone = !isLinked(place.server, skinId);
      if (!isGone) console.error("The designer failed", failure);
      end(isGone ? "interrupted" : "failed");
    },
  );
}

function requireIdle({ account, skinId }: Place): void {
  if (conversationOf(account, skinId).run) throw refusal("skinStudio.busy", Code.AlreadyExists);
}

/** Stops whatever designers are doing, for a server that closes. */
export function stopDesigners(server: Companion): void {
  for (const account of server.accounts.values()) {
    for (const { run } of allConversations(account)) run?.controller.abort();
  }
}

type Request = { skinId: string; requestId: string; pairingToken: string };

/** Each request begins one run, however often it arrives. */
function begin(request: Request, { server, account }: Caller, work: (place: Place) => void) {
  const { skinId, requestId, pairingToken } = request;
  return account.once(requestId, () => {
    const place = { server, account, skinId };
    requireSkin(account, skinId);
    requireDevice(server, skinId, pairingToken);
    // Nothing is awaited between this check and the moment `start` sets `run`, so two requests
    // can't both find the skin idle. Keep `work` synchronous for this to hold.
    requireIdle(place);
    work(place);
    return {};
  });
}

export const designer: Feature = {
  calls: {
    getSkinStudioConnection({ skinId, previousPairingToken }, { server, account }) {
      requireSkin(account, skinId);
      // Lets `pair` refuse a second device while a run uses the first one.
      const isRunning = conversationOf(account, skinId).run !== undefined;
      const pairingToken = pair(server, account, skinId, previousPairingToken, isRunning);
      return { pairingToken, clientPath: STUDIO_PATH };
    },
    // This server has only the AI designer, and no developer's studio to connect to.
    getUIStudioConnection: () => ({}),
    reportUIStudioLogs: () => ({}),
    prepareSkinStudio({ skinId, pairingToken, presentationVersion, compilerVersion }, { server }) {
      const pairing = requirePairing(server, skinId, pairingToken);
      pairing.prepared = { presentationVersion, compilerVersion };
      return {};
    },
    saveSkinDraft({ skinId, projectJson, expectedRevision, valid, pairingToken }, { server, account }) {
      requirePairing(server, skinId, pairingToken);
      const skin = requireSkin(account, skinId);
      // The save must build on the stored revision. With "4" stored, a save that expects 4
      // succeeds and stores "5"; a second save that still expects 4 is refused rather than
      // overwriting the first.
      if (skin.revision !== String(expectedRevision)) throw refusal("skinStudio.revisionChanged", Code.Aborted);
      const revision = String(expectedRevision + 1n);
      return toMessage(changeSkin(account, skin, { project_json: projectJson, valid, revision }));
    },
    publishSkinDraft({ skinId, revision, pairingToken }, { server, account }) {
      requirePairing(server, skinId, pairingToken);
      const skin = requireSkin(account, skinId);
      if (skin.revision !== String(revision)) throw refusal("skinStudio.revisionChanged", Code.Aborted);
      // If the user wears this skin, they see the change at once.
      if (account.ledger.find("ui_skin_selection", account.id)?.skin_id === skinId) {
        select(account, { skin_id: skinId, revision: skin.revision, project_json: skin.project_json });
      }
      return {};
    },
    saveSkinPreview({ skinId, runId, pairingToken, previews }, { server, account }) {
      requirePairing(server, skinId, pairingToken);
      const { items } = conversationOf(account, skinId);
      // The user's message carries the same `runId`, so the role is needed to find the designer's
      // item. Previews for an unknown run are dropped without an error.
      const item = items.findLast((one) => one.role === "assistant" && one.runId === runId);
      if (item) for (const preview of previews) addPreview(server, account, item, preview);
      return {};
    },
    getSkinConversation({ skinId }, { account }) {
      requireSkin(account, skinId);
      const { items, run } = conversationOf(account, skinId);
      return { items, running: run !== undefined };
    },
    sendSkinMessage(request, caller) {
      return begin(request, caller, (place) => {
        const { server, account, skinId } = place;
        const { requestId, text, images } = request;
        const skin = requireSkin(account, skinId);
        // `requireDevice` in `begin` has already made sure that `prepared` is set.
        const { prepared } = requirePairing(server, skinId, request.pairingToken);
        const known = JSON.parse(skin.requested_environments_json || "[]") as object[];
        changeSkin(account, skin, { requested_environments_json: JSON.stringify([...known, prepared]) });
        // Added before `start`, which appends the assistant's item, so the question stands above
        // its reply.
        conversationOf(account, skinId).items.push({
          id: `${requestId}:user`,
          runId: requestId,
          role: "user",
          text,
          status: "completed",
          events: [],
          images: images.map((image) => keepImage(server, account, image)),
        });
        start(place, requestId, text);
      });
    },
    answerSkinQuestions(request, caller) {
      return begin(request, caller, (place) => {
        const conversation = conversationOf(place.account, place.skinId);
        // `questionId` is the id of the run that asked.
        const asked = conversation.items.find((item) => item.questionsJson && item.runId === request.questionId);
        const { afterAnswers } = conversation;
        // Refuses before anything changes. Questions that a newer wish has closed hold "{}" as
        // their answers, so a late answer ends here as well.
        if (!asked || asked.answersJson || !afterAnswers) throw refusal("skinStudio.notFound", Code.NotFound);
        // Must be set before `start`, which would otherwise fill in "{}" for these questions.
        asked.answersJson = request.answersJson;
        conversation.afterAnswers = undefined;
        // The final `true` keeps `fulfil` from asking again when the answers name nothing it can
        // do.
        start(place, request.requestId, afterAnswers(JSON.parse(request.answersJson) as Answers), true);
      });
    },
    continueSkinAgent(request, caller) {
      return begin(request, caller, (place) => {
        // Repeats the latest wish as a new run from the beginning, with its `isAnswered`. If there
        // was no wish, that flag is undefined, and the default in `start` makes it false.
        const { text = "", isAnswered } = conversationOf(place.account, place.skinId).wish ?? {};
        start(place, request.requestId, text, isAnswered);
      });
    },
    stopSkinAgent({ skinId }, { account }) {
      // Only signals the run. The conversation stays busy until the rejection has reached `end`,
      // so a request sent right after this can still be refused.
      conversationOf(account, skinId).run?.controller.abort();
      return {};
    },
  },
};
