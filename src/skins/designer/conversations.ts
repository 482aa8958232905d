/*
 * Keeps the skin conversations in the store current from two sources: whole conversations fetched
 * from the server, and progress messages with streamed text and activities. A fetched reply is
 * read into the app's shape, gets its pending question and is merged with streamed text that it
 * doesn't hold yet, as told by sequence numbers. Two maps hold the running fetch and the number of
 * holders for each skin. Both are replaced when the account changes, and a fetch checks that it is
 * still current before it writes to the store.
 */
import type {
  SkinConversationImage,
  SkinConversationItem as ServerItem,
  SkinPendingQuestion,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { isRecord, parseJson, parseRecord, recordsOf, textOf, textsOf, type JsonRecord } from "@/core/shared/json";
import { withoutKey } from "@/core/shared/records";
import { historyThumbnail } from "@/data/media/imageBlobs";
import { historyImage } from "@/data/media/skinMedia";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { systemClock } from "@/platform/clock";
import { serverClient } from "@/session/server/connection";
import { useSkinStore } from "../workspace/state";
import type {
  SkinAnswer,
  SkinConversation,
  SkinConversationItem,
  SkinPicture,
  SkinQuestion,
  SkinStream,
} from "./conversation.types";

/**
 * All callers share the promise of a running fetch. Setting again asks for another round after the
 * current one.
 */
type Flight = { promise: Promise<void>; again: boolean; controller: AbortController };
/**
 * An object and not a bare number, because release compares it by identity.
 */
type Retention = { count: number };

let retentions = new Map<string, Retention>();
let flights = new Map<string, Flight>();

// When the account changes, nothing of the previous account's conversations is fetched or kept any more.
useSkinStore.subscribe(({ accountId }, before) => {
  if (accountId === before.accountId) return;
  // The requests are aborted and the maps replaced, so isStale is true for the old flights even if
  // a reply has already arrived.
  for (const { controller } of flights.values()) controller.abort();
  flights = new Map();
  retentions = new Map();
});

// The app wasn't told what a run did while there was no connection.
useCompanionRealtimeStore.subscribe(({ connectionState }, before) => {
  // Acts on the change to connected alone, not on other updates of the store while the connection
  // lasts.
  if (connectionState !== "connected" || before.connectionState === connectionState) return;
  refreshSkinConversations().catch(() => undefined);
});

const RETRY_MS = 3_000;

/** Fetches a conversation that is on the screen again after a failure: the server may have nothing more to report. */
function tryAgainLater(skinId: string): void {
  systemClock.setTimeout(() => {
    // Looked up when the timer fires, not when it is set. Meanwhile the screen may have gone, and
    // a lost connection brings its own refresh when it returns.
    const isConnected = useCompanionRealtimeStore.getState().connectionState === "connected";
    if (isConnected && retentions.has(skinId)) refreshSkinConversation(skinId).catch(() => undefined);
  }, RETRY_MS);
}

const isRunOpen = (status: string) => status === "running" || status === "queued";

/**
 * The user's message can carry the same run id, so the role has to match too.
 */
const assistantOf = (items: SkinConversationItem[], runId: string) =>
  items.find((item) => item.role === "assistant" && item.runId === runId);

/**
 * A missing item doesn't count as finished: the run may be too new for the conversation at hand.
 */
const isFinished = (item: SkinConversationItem | undefined) => item !== undefined && !isRunOpen(item.status);

/** Fetches a conversation. If this is called again meanwhile, it fetches it once more afterwards. */
export function refreshSkinConversation(skinId: string): Promise<void> {
  const running = flights.get(skinId);
  // The running request may have been answered before the change that this caller knows of, so
  // another round follows. Three calls during one request still add a single round.
  if (running) {
    running.again = true;
    return running.promise;
  }
  const { accountId = "" } = useSkinStore.getState();
  const flight: Flight = { promise: Promise.resolve(), again: false, controller: new AbortController() };
  const { signal } = flight.controller;
  // True after an abort, and also when another flight or none is registered for the skin.
  const isStale = () => signal.aborted || flights.get(skinId) !== flight;
  flights.set(skinId, flight);
  const fly = async () => {
    // Puts the request off by a microtask. Further calls made in the same go set again before the
    // loop clears it, so they share this request and add no second one.
    await Promise.resolve();
    do {
      flight.again = false;
      if (isStale()) return;
      const reply = await serverClient().getSkinConversation({ skinId, imageReferences: true }, { signal });
      // Asked again after each wait, since the account or the screen can change during it and
      // accept would then write outdated items.
      if (isStale()) return;
      const items = await Promise.all(reply.items.map((item) => readItem(item, [accountId, skinId], isStale)));
      if (isStale()) return;
      addPending(items, reply.pendingQuestion);
      accept(skinId, items, reply.running);
    } while (flight.again && !isStale());
  };
  flight.promise = fly()
    .catch((failure: unknown) => {
      // Nobody waits for a request that was cancelled.
      if (isStale()) return;
      // The retry is arranged here, and callers still learn of the failure.
      tryAgainLater(skinId);
      throw failure;
    })
    .finally(() => {
      // After an abort a newer flight may be registered under this skin, and it must stay.
      if (flights.get(skinId) === flight) flights.delete(skinId);
    });
  return flight.promise;
}

/** Keeps a conversation current for a screen that shows it, until it is released. */
export function retainSkinConversation(skinId: string): { promise: Promise<void>; release: () => void } {
  const retention = retentions.get(skinId) ?? { count: 0 };
  retentions.set(skinId, retention);
  retention.count++;
  // Makes release harmless to call twice: a second call must not take away another screen's hold.
  let isHeld = true;
  return {
    promise: flights.get(skinId)?.promise ?? refreshSkinConversation(skinId),
    release() {
      if (!isHeld) return;
      isHeld = false;
      // After an account change the map may hold a new retention for the same skin. A release from
      // before the change must not end that one.
      if (--retention.count > 0 || retentions.get(skinId) !== retention) return;
      retentions.delete(skinId);
      // The last release cancels the fetch. Others who wait for its promise see it resolve,
      // because a stale failure is swallowed.
      flights.get(skinId)?.controller.abort();
      flights.delete(skinId);
    },
  };
}

export async function refreshSkinConversations(): Promise<void> {
  // Rejects at the first failure, while the other fetches run on and store their results.
  await Promise.all([...retentions.keys()].map(refreshSkinConversation));
}

type Owner = [accountId: string, skinId: string];

async function readItem(item: ServerItem, owner: Owner, isStale: () => boolean): Promise<SkinConversationItem> {
  const { id, runId, questionsJson, answersJson } = item;
  // Encoding the parts as a JSON array keeps them apart: "a", "bc" and "ab", "c" give different
  // keys.
  const keyOf = (...place: unknown[]) => JSON.stringify([...owner, id, ...place]);
  // Loading starts here and is awaited at the end, so the pictures load side by side. The order of
  // the items' images is kept.
  const images = item.images.map((image, index) => readPicture(image, keyOf("image", index), isStale));
  const previews = item.previews.map(async ({ image, ...preview }, index) => {
    const { eventId, width, height, sceneId, stateId, title } = preview;
    // The position is used just for previews without an event id, since it shifts when the list
    // changes.
    const key = keyOf("preview", eventId || index, sceneId, stateId);
    const picture = await readPicture(image, key, isStale);
    const thumbnailURI = picture.uri && (await historyThumbnail(picture.uri));
    const shown = { ...picture, mimeType: image?.mimeType || "image/png", ...(thumbnailURI && { thumbnailURI }) };
    return { eventId, width, height, sceneId, stateId, title, ...shown };
  });
  const questions = readQuestions(questionsJson);
  const answers = answersJson ? readAnswers(answersJson) : undefined;
  return {
    id,
    runId,
    role: item.role === "user" ? "user" : "assistant",
    text: item.text,
    status: item.status,
    streamSequence: Number(item.streamSequence),
    events: item.events.map((event) => ({
      id: event.id,
      text: event.text,
      ...(event.tool && {
        tool: {
          ...event.tool,
          startedAt: Number(event.tool.startedAt),
          finishedAt: Number(event.tool.finishedAt),
        },
      }),
    })),
    images: await Promise.all(images),
    previews: await Promise.all(previews),
    ...(questions.length > 0 && { question: { id: runId, questions, ...(answers && { answers }) } }),
    previewRevision: String(item.previewRevision),
  };
}

async function readPicture(
  image: SkinConversationImage | undefined,
  legacyKey: string,
  isStale: () => boolean,
): Promise<SkinPicture> {
  const { mediaRef = "", contentSha256 = "", width = 0, height = 0, mimeType = "", content } = image ?? {};
  const picture = { mimeType, data: "" };
  // A referenced picture is not loaded here, and any bytes that came along are ignored.
  if (mediaRef) return { ...picture, media: { mediaRef, contentSha256, width, height, legacyKey } };
  // Asked before historyImage is called, so that a fetch that has been given up hands over no more
  // pictures.
  if (!content?.length || isStale()) return picture;
  return { ...picture, uri: await historyImage(legacyKey, mimeType, content) };
}

/**
 * Accepts the boolean alone: "true" and 1 count as false.
 */
const flag = (value: unknown) => value === true;

function readQuestions(json: string): SkinQuestion[] {
  return recordsOf(parseJson(json)).map(({ id, title, multiple, allowOther, options }) => ({
    id: textOf(id),
    title: textOf(title),
    multiple: flag(multiple),
    allowOther: flag(allowOther),
    options: recordsOf(options).map((option) => ({
      id: textOf(option.id),
      label: textOf(option.label),
      description: textOf(option.description) || undefined,
    })),
  }));
}

function readAnswers(json: string): SkinAnswer[] {
  return Object.entries(parseRecord(json) ?? {}).map(([questionId, answer]) => {
    // An answer that isn't a record still gives an entry, with no options chosen.
    const { selectedIds, other } = isRecord(answer) ? answer : {};
    const optionIds = Array.isArray(selectedIds) ? selectedIds.map(String) : [];
    return { questionId, optionIds, other: textOf(other) };
  });
}

function addPending(items: SkinConversationItem[], pending: SkinPendingQuestion | undefined): void {
  // readItem gives a question the run id of its item, and a pending question is matched against
  // that. A match means that the conversation shows it already.
  if (!pending || items.some(({ question }) => question?.id === pending.id)) return;
  const { id, questionsJson } = pending;
  const question = { id, questions: readQuestions(questionsJson) };
  const empty = { text: "", events: [], images: [], previews: [] };
  items.push({ id, runId: "", role: "assistant", status: "waiting", ...empty, question });
}

function accept(skinId: string, items: SkinConversationItem[], isRunning: boolean): void {
  const { activities, streams, conversations } = useSkinStore.getState();
  const activity = activities[skinId];
  // The activity of a finished run is set to idle but not removed, so its run and sequence remain
  // for comparison with later messages.
  const isActivityOver = activity && isFinished(assistantOf(items, activity.runId));
  const stream = streams[skinId] && remainingStream(items, streams[skinId]);
  // Streamed text that the reply lacks counts as a sign that the run goes on, whatever the reply
  // says.
  const conversation: SkinConversation = {
    items: stream ? mergeStreamingText(items, stream) : items,
    running: isRunning || stream !== undefined,
    loaded: true,
  };
  // All parts change in one update, so no subscriber sees the stream removed while the old items
  // are still there.
  useSkinStore.setState({
    ...(isActivityOver && { activities: { ...activities, [skinId]: { ...activity, phase: "idle" } } }),
    streams: stream ? { ...streams, [skinId]: stream } : withoutKey(streams, skinId),
    conversations: { ...conversations, [skinId]: conversation },
  });
}

/** The streamed text that the fetched item doesn't have yet. */
function remainingStream(items: SkinConversationItem[], stream: SkinStream): SkinStream | undefined {
  const item = assistantOf(items, stream.runId);
  // A finished item is taken as complete, so whatever is left of the stream is dropped.
  if (isFinished(item)) return undefined;
  // With 7 held, an event last changed at 5 is dropped and one changed at 9 stays.
  const held = item?.streamSequence ?? 0;
  const events = Object.entries(stream.events).filter(([, { sequence }]) => sequence > held);
  return events.length > 0 ? { ...stream, events: Object.fromEntries(events) } : undefined;
}

/** The items with the text that is being written. */
function mergeStreamingText(items: SkinConversationItem[], stream: SkinStream): SkinConversationItem[] {
  const { runId } = stream;
  const known = assistantOf(items, runId);
  const empty = { text: "", events: [], images: [], previews: [] };
  // Stands in until a fetch brings the run's own item. It disappears then, because accept replaces
  // the whole list.
  const item = known ?? { id: `${runId}:assistant`, runId, role: "assistant" as const, status: "running", ...empty };
  const events = new Map(item.events.map((event) => [event.id, event]));
  // Streamed text replaces the event with the same id and is not appended to it.
  for (const [id, { text }] of Object.entries(stream.events)) events.set(id, { id, text });
  // Ids are compared as numbers, since as text "10" would come before "9".
  const sorted = [...events.values()].sort((one, other) => Number(one.id) - Number(other.id));
  // The text joins the written events and leaves out the tool steps: "A", a step and "B" give A
  // and B with a blank line between. The sequence takes the maximum so that it can't fall back.
  const merged: SkinConversationItem = {
    ...item,
    events: sorted,
    streamSequence: Math.max(item.streamSequence ?? 0, stream.sequence),
    text: sorted.flatMap(({ tool, text }) => (tool ? [] : text)).join("\n\n"),
  };
  return known ? items.map((one) => (one === known ? merged : one)) : [...items, merged];
}

/**
 * Turns numeric strings into numbers, and whatever gives no finite number into 0.
 */
const numberOf = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0);

/** Handles the server's messages about the progress of a run. */
export function receiveSkinProgress(event: JsonRecord): void {
  const state = useSkinStore.getState();
  const [skinId, runId, phase] = [event.skinId, event.runId, event.phase].map(textOf) as [string, string, string];
  // Messages can arrive without an account or for a skin that the workspace doesn't list; they are
  // ignored.
  if (!state.accountId || !state.workspace.skins.some(({ id }) => id === skinId)) return;
  const conversation = state.conversations[skinId] ?? { items: [], running: false, loaded: false };
  const item = assistantOf(conversation.items, runId);
  const sequence = numberOf(event.sequence);

  if (phase === "content") {
    const eventId = textOf(event.eventId);
    // Drops late and repeated messages: an item that holds 7 ignores 7 and below.
    if (isFinished(item) || !eventId || (item?.streamSequence ?? 0) >= sequence) return;
    const before = state.streams[skinId];
    // Text of an earlier run must not end up in the reply of this one, so a new run starts without
    // events.
    const events = before?.runId === runId ? before.events : {};
    // Each event keeps the sequence of its own last change, which lets remainingStream drop events
    // one by one.
    const stream = { runId, sequence, events: { ...events, [eventId]: { text: textOf(event.text), sequence } } };
    const items = mergeStreamingText(conversation.items, stream);
    // The text goes into the items for display and stays in the stream as well, because the next
    // fetch replaces the items and has to add it again.
    useSkinStore.setState({
      streams: { ...state.streams, [skinId]: stream },
      conversations: { ...state.conversations, [skinId]: { ...conversation, items, running: true } },
    });
    return;
  }

  const activity = textOf(event.activity);
  const before = state.activities[skinId];
  // Another run takes over whatever its sequence is. Within a run just a newer message counts, and
  // a finished run gets no new activity.
  if (activity && !isFinished(item) && (before?.runId !== runId || before.sequence < sequence)) {
    const { components, imageOperation } = parseRecord(textOf(event.argumentsJson)) ?? {};
    const own = {
      runId,
      toolCallId: textOf(event.toolCallId),
      toolName: textOf(event.toolName),
      targets: textsOf(components),
      imageOperation: numberOf(imageOperation),
      phase: activity,
      startedAt: numberOf(event.startedAt),
      sequence,
    };
    useSkinStore.setState({ activities: { ...state.activities, [skinId]: own } });
  }
  // Content has returned above, so phases other than activity lead to a fetch here, and just for a
  // skin that a screen holds.
  if (phase !== "activity" && retentions.has(skinId)) refreshSkinConversation(skinId).catch(() => undefined);
}
