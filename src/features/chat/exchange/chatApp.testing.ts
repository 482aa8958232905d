import { createElement, Fragment, useEffect, useImperativeHandle } from "react";
import { createRoot } from "test-renderer";
import { SignedInServices } from "@/app/startup/SignedInServices";
import { useComposerSend, type SendMessage } from "@/conversation/composer/useComposerSend";
import { useReturnedAttachments } from "@/conversation/composer/useReturnedAttachments";
import { wait } from "@/core/shared/waiting.testing";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { homeDraftKey, phoneDraftKey, socialDraftKey } from "@/data/drafts/draftKeys";
import type { BeingIdentity } from "@/data/projections/chats";
import { useLocalPhoneModeMessages } from "@/data/projections/phoneMessage";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { confirmStored, useOutgoing, type OutgoingMessage } from "@/data/sending/outbox";
import { useSocialMessages } from "@/data/social/records";
import { sendToPerson } from "@/features/people/socialSends";
import { createPhoneActions } from "@/features/phone/conversation/phoneActions";
import { systemClock } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import { env } from "@/platform/env";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { killAtStatement } from "@/platform/sql.node";
import { useAppStore } from "@/session/store";
import { usePendingTextRecovery } from "./usePendingTextRecovery";
import { usePrivateChatController } from "./useSessionStreamViewModel";

/** Where the user writes: in a chat, or on the being's home, whose first message opens a new chat. */
interface Place {
  draftKey: string;
  canSend: boolean;
  composer: ReturnType<typeof useComposerSend>;
}

interface AppOptions {
  server: { url: string; wsUrl: string };
  account: { email: string; password: string };
  beingId: string;
  chatIds: string[];
  /** A conversation with another person. */
  conversationId?: string;
  /** How long the device takes to read or write. */
  storageMs?: number;
}

async function fileOf(size: number): Promise<ChatAttachmentDraft> {
  const clientAttachmentId = randomUUID();
  const uri = `${files.cache}${clientAttachmentId}`;
  await files.writeBytes(uri, new Uint8Array(size));
  return { clientAttachmentId, fileName: "plan.pdf", mimeType: "application/pdf", size, content: "", uri };
}

const session = useAppStore.getState;
const drafts = useChatDraftStore.getState;

/**
 * The app without its user interface, with the being's home (as "home") and every chat open at once. A test loads this
 * module anew for each start, so memory is empty then, but the device's storage isn't.
 */
export async function startChatApp({
  server,
  account,
  beingId,
  chatIds,
  conversationId = "",
  storageMs = 0,
}: AppOptions) {
  Object.assign(env, { apiBaseUrl: server.url, webSocketUrl: server.wsUrl });
  // Timers run 50 times as fast, in the same order.
  const { setTimeout: later, setInterval: repeat } = systemClock;
  let isKilled = false;
  const whileAlive = (job: () => void) => () => isKilled || job();
  systemClock.setTimeout = (job, ms) => later(whileAlive(job), ms / 50);
  systemClock.setInterval = (job, ms) => repeat(whileAlive(job), ms / 50);
  // If storage answered at once, the app could never be killed between two writes.
  platformFaults.delay("keyValue", storageMs);
  platformFaults.delay("files", storageMs);
  const { fetch } = globalThis;
  const connections = new AbortController();
  globalThis.fetch = (address, options) => {
    const signals = [connections.signal, options?.signal].filter((signal) => signal != null);
    return fetch(address, { ...options, signal: AbortSignal.any(signals) });
  };

  await session().bootstrapAuth();
  // Signs in again after a sign-out or a refusal, as a user would. An offline app isn't signed out and continues with
  // its local data.
  const signIn = async () => {
    while (session().authPhase === "logged_out") await session().login(account.email, account.password);
  };
  await signIn();
  const { userId } = session();

  const places = new Map<string, Place>();
  /** The composer's logic for one place, without its user interface. */
  function useComposer(place: string, draftKey: string, canSend: boolean, sendMessage: SendMessage) {
    const { send, stageRef } = useReturnedAttachments(draftKey, sendMessage);
    const composer = useComposerSend({ draftKey, canSend, sendMessage: send, onSent: () => undefined });
    useImperativeHandle(stageRef, () => composer, [composer]);
    useEffect(() => void places.set(place, { draftKey, canSend, composer }));
  }
  function Home() {
    const canSend = useAppStore(({ creatingChat }) => !creatingChat);
    const draftKey = homeDraftKey(userId, beingId);
    usePendingTextRecovery(draftKey);
    useComposer("home", draftKey, canSend, (text, files) => session().createChat(beingId, text, "low", files));
    return null;
  }
  function OpenChat({ chatId }: { chatId: string }) {
    const draftKey = `chat:${userId}:${chatId}`;
    const accessToken = useAppStore((state) => state.accessToken);
    const view = usePrivateChatController({ accessToken, beingId, chatId, active: true, draftKey });
    useComposer(chatId, draftKey, view.canSend, (text, files) => view.sendMessage(text, files));
    useEffect(() => {
      if (!view.failedDraft) return;
      drafts().restoreDraft(draftKey, view.failedDraft);
      view.consumeFailedDraft();
    });
    return null;
  }
  const phoneKey = phoneDraftKey(userId, beingId);
  const being = { beingId, phoneFriendStatus: "friend" } as BeingIdentity;
  const screen = () => ({ being, onSend: () => undefined });
  const phone = createPhoneActions({ userId: userId ?? "", beingId, draftKey: phoneKey, screen });
  const personKey = socialDraftKey(userId, conversationId);
  function OpenPhone() {
    const { messages: ofBeing } = useLocalPhoneModeMessages(beingId);
    const { messages: ofPerson } = useSocialMessages(conversationId);
    const isFree = (outgoing: OutgoingMessage[]) => !outgoing.some(({ state }) => state === "sending");
    useComposer("phone", phoneKey, isFree(useOutgoing(phoneKey)), (text) => phone.sendMessage({ kind: "text", text }));
    useComposer("person", personKey, isFree(useOutgoing(personKey)), (text) =>
      sendToPerson(personKey, { kind: "text", text }, () => undefined),
    );
    useEffect(() => {
      void confirmStored(phoneKey, new Set(ofBeing.map((message) => message.client_message_id)));
      void confirmStored(personKey, new Set(ofPerson.map((message) => message.clientMessageId)));
    });
    return null;
  }
  const root = createRoot();
  const openChats = chatIds.map((chatId) => createElement(OpenChat, { key: chatId, chatId }));
  const open = [SignedInServices, OpenPhone, Home].map((part) => createElement(part, { key: part.name }));
  root.render(createElement(Fragment, null, open, openChats));
  while (places.size < chatIds.length + 3) await wait(1);

  const tapSend = (place: string) => places.get(place)!.composer.send();

  return {
    /** True when the app is connected, no message is being sent, and every place can send the next one. */
    isAtRest: () =>
      useCompanionRealtimeStore.getState().connectionState === "connected" &&
      Object.keys(drafts().pending).length === 0 &&
      [...places.values()].every(({ canSend }) => canSend),
    composerTexts: () => Object.values(drafts().drafts),
    /**
     * Waits until the app is online. An app that started offline only looks for the server at intervals and can't send
     * before.
     */
    async untilOnline() {
      while (session().authPhase !== "authenticated") {
        await signIn();
        await wait(5);
      }
    },
    /** Waits until the reply has ended. Gives up after a while, since the news of its end may have been lost. */
    async untilFree(place: string) {
      for (let waited = 0; waited < 30 && !places.get(place)!.canSend; waited++) await wait(1);
    },
    /** Writes and sends a text. `bytes` is the size of the attached file. */
    async write(place: string, newText: string, onWritten: () => void, bytes = 0) {
      await drafts().hydrate();
      const { draftKey, composer } = places.get(place)!;
      if (!drafts().drafts[draftKey]) {
        // From here on the text must not get lost, whatever happens to the app.
        drafts().setDraft(draftKey, newText);
        onWritten();
        if (bytes > 0) composer.stage([await fileOf(bytes)]);
      }
      await tapSend(place);
    },
    tapSend,
    /** Types more text while the previous text is being sent. */
    typeBehind(place: string, text: string, onWritten: () => void): void {
      const { draftKey, composer } = places.get(place)!;
      if (!(draftKey in drafts().leaving)) return;
      composer.changeDraft(composer.draft ? `${composer.draft}\n\n${text}` : text);
      if (drafts().drafts[draftKey]?.endsWith(text)) onWritten();
    },
    /** Another user signs in on the same device for a moment. */
    async lendTo(guest: { email: string; password: string }) {
      await session().logout();
      await session().login(guest.email, guest.password);
      await wait(30);
      await session().logout();
    },
    kill() {
      isKilled = true;
      globalThis.fetch = fetch;
      connections.abort();
      platformFaults.kill();
      killAtStatement(1);
      root.unmount();
    },
  };
}
