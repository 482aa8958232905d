/*
 * Wires one signed-in session's socket to the stores and to the receivers that handle its
 * messages. The current token goes into the hello. On sync_ready the bridge starts a new round: it
 * asks about open sends, clears live state and pulls the database up to the announced revision.
 * Token, connection number and server revision live in the closure, and the parts read the first
 * two through the link. Outgoing events leave through the function registered in the realtime
 * store.
 */
import { takeBackWord } from "@/core/feedback/messageWord";
import { getCompanionClient } from "@/core/rpc/client";
import { currentSession } from "@/core/sessionGuard";
import { isRecord, textOf } from "@/core/shared/json";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { syncCompanionIfServerAhead } from "@/data/sync/pullSync";
import { revisionOf, syncFailed, type RealtimeBridgeHandlers, type RealtimeLink } from "./link";
import { createNotificationReceiver } from "./notificationReceiver";
import { createOpenSends } from "./openSends";
import { usePhoneOutputState } from "./phoneOutputState";
import { usePhoneTypingState } from "./phoneTypingState";
import { useCompanionRealtimeStore } from "./realtimeStore";
import { createReceiver } from "./receiver";
import { createReplies } from "./replies";
import { createRetry } from "./retry";
import { createSettingsReceiver } from "./settingsReceiver";
import { openSessionStream, type RealtimeContent } from "./transport";

export type { RealtimeBridgeHandlers } from "./link";

const realtime = useCompanionRealtimeStore.getState;
const drafts = useChatDraftStore.getState;

export interface RealtimeBridge {
  /**
   * Continues with the session's renewed token. Returns false if the token belongs to another session, which needs its
   * own bridge.
   */
  renew(accessToken: string): boolean;
  stop(): void;
}

/** Handles every message of the server, for one signed-in session, until it is stopped. */
export function startRealtimeBridge(
  { userId, accessToken: firstToken }: { userId: string; accessToken: string },
  handlers: () => RealtimeBridgeHandlers,
): RealtimeBridge {
  const session = currentSession();
  let accessToken = firstToken;
  /** The token with which the current socket said hello. */
  let greetedWith = "";
  /** The server refused the newest token; the next one opens the connection again. */
  let isRefused = false;
  let stopped = false;
  // Set by each sync_ready and cleared when the connection leaves "connected", so support
  // announced on one connection is never assumed on the next.
  let answersRequestStatus = false;
  let connection = 0;
  /** The newest revision that the server has told of. */
  let serverRevision = 0n;

  const isLive = () => !stopped && session.holds();
  const catchUp = createRetry(async () => {
    if (!isLive()) return;
    await syncCompanionIfServerAhead(accessToken, serverRevision);
    // Reached only if the sync didn't throw, so the answers are judged against a database that has
    // caught up.
    if (answersRequestStatus) await sends.askAboutAll();
    catchUp.reset();
  });
  const link: RealtimeLink = {
    userId,
    // A function, not a value, so that the parts see a token that `renew` has replaced.
    accessToken: () => accessToken,
    handlers,
    isLive,
    connection: () => connection,
    catchUpLater: catchUp.later,
  };
  const replies = createReplies(link);
  const sends = createOpenSends(link, replies);
  // The arrow reads `transport` when called: it is declared further down, and `connect` can
  // replace it later.
  const settings = createSettingsReceiver(() => transport.requestSettingsSnapshot());
  const receiveNotifications = createNotificationReceiver((notificationIds) =>
    getCompanionClient({ accessToken }).acknowledgeNotifications({ notificationIds }),
  );

  const receive = createReceiver(link, {
    replies,
    sends,
    receiveNotifications,
    receiveSetting: (content) => void settings.receive(content),
    receiveSyncReady,
  });

  let transport = connect();

  function connect() {
    return openSessionStream(() => ({ type: "hello", access_token: accessToken }), {
      onStateChange(state, lastError) {
        if (state === "connected") {
          greetedWith = accessToken;
        } else {
          // Work in flight compares this number after each wait. A status check begun at 4 finds 5
          // after a drop and discards its result.
          connection++;
          answersRequestStatus = false;
          catchUp.reset();
          settings.reset();
        }
        realtime().setConnectionState(state);
        realtime().setLastError(lastError);
      },
      // The next session empties the stores before this session's socket is closed: late messages must not fill them
      // again.
      onProtocolMessage: ({ content }) => session.holds() && receive(content),
      onUnauthenticated() {
        // If the socket said hello with token A and `renew` has since brought B, the refusal
        // concerns only A, so a connection with B opens at once. If they are equal, the bridge
        // waits for `renew`.
        isRefused = greetedWith === accessToken;
        if (isRefused) handlers().onUnauthenticated?.();
        else transport = connect();
      },
      onSessionReplaced: () => handlers().onSessionReplaced?.(),
    });
  }

  realtime().setSendEvent((content) => {
    // False tells the caller that nothing was asked; `receiveError` then counts a message of
    // unknown fate as lost.
    if (content.type === "chat_request_status" && !answersRequestStatus) return false;
    const sent = transport.sendEvent(content);
    if (sent && content.type === "user_message") {
      takeBackWord();
      // From now on `askAboutAll` may ask about this request; it skips those still being prepared.
      drafts().preparingRequestIds.delete(textOf(content.id));
      // If the server loses the message while the connection stays open, only this asks what became of it.
      catchUp.later();
    }
    return sent;
  });

  function receiveSyncReady(content: RealtimeContent): void {
    // Must precede `askAboutAll`, which notes the number at its start and would give up if it
    // changed afterwards.
    connection++;
    handlers().onDiagnosticTask?.(true);
    answersRequestStatus = content.chat_request_status_supported === true;
    if (answersRequestStatus) void sends.askAboutAll();
    if (isRecord(content.setting)) void settings.receive(content.setting);
    receiveNotifications(content.pending_notifications);
    replies.cancel();
    realtime().resetLiveState();
    usePhoneOutputState.getState().reset();
    usePhoneTypingState.getState().reset();
    const latestRevision = content.latest_revision;
    companionSyncDiagnostics.info("sync_ready received", { latestRevision });
    // Stored before the sync starts, so that a later `catchUp` aims for the same revision. An
    // unreadable value becomes 0n.
    serverRevision = revisionOf(latestRevision);
    syncCompanionIfServerAhead(accessToken, serverRevision).catch((failure) =>
      syncFailed(link, "sync_ready", failure, { latestRevision }),
    );
    handlers().onSyncReady?.();
  }

  return {
    renew(nextToken) {
      if (!session.holds()) return false;
      accessToken = nextToken;
      // An open socket is left alone; the new token serves later calls and the next hello.
      if (isRefused) transport = connect();
      isRefused = false;
      return true;
    },
    stop() {
      stopped = true;
      catchUp.reset();
      settings.reset();
      transport.close();
      replies.cancel();
      realtime().resetRealtime();
    },
  };
}
