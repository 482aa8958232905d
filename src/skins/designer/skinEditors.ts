/*
 * Creates the editor of a skin, links it to the designer and keeps that link up while the page is
 * open. In maintainSkinEditor, connect runs one attempt at a time, which goes through
 * connectSkinEditor to pair: get a token, open the link, wait for it, prepare the skin, and only
 * then set `ready`. The editor in the store is shared, whereas the timer, the count of failures
 * and the running attempt belong to one call of maintainSkinEditor. Disposing aborts the editor's
 * lifetime and takes it out of the store, so a later call builds a new one.
 */
import { Code, ConnectError } from "@connectrpc/connect";
import { createUIRuntime } from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import { textOfFailure } from "@/core/shared/text";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { appState } from "@/platform/appState";
import { systemClock, type Timer } from "@/platform/clock";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { runtimeOptions } from "@/slots/runtime";
import { compileSkin } from "../builds/compileSkin";
import { clientCompiler } from "../compiler";
import { getPreviewSizes, previewScenes, requiredPreviewScenes } from "../previews/scenes";
import { renderSkinPreview } from "../previews/skinPreviews";
import { studioAddress } from "../studio/appStudio";
import { ClientStudio } from "../studio/ClientStudio";
import { StudioConnection } from "../studio/StudioConnection";
import { diagnosticsText } from "../studio/studioErrors";
import { allowCompiles } from "../workspace/runningCode";
import { useSkinStore, type SkinRecord } from "../workspace/state";
import { setVerdict } from "../workspace/verdicts";
import { refreshSkinConversation } from "./conversations";
import { isCurrentEditor, showEditors, useSkinEditors, type SkinEditor } from "./editorStore";
import {
  commitDraft,
  loadEditedProject,
  persistDraft,
  prepareEditor,
  preparedVersions,
  sendPreview,
} from "./editorWork";

/**
 * Applies to the request for the token and then again to the wait for the link, so both together
 * may take 30 seconds.
 */
const CONNECT_PATIENCE_MS = 15_000;
const PREPARE_PATIENCE_MS = 20_000;
const ATTEMPTS = 3;
const ignore = () => undefined;

/**
 * One editor per skin: if it exists already, it is returned as it is and the `environment` passed
 * here isn't used.
 */
function editorOf(skin: SkinRecord, environment: () => string): SkinEditor {
  const known = useSkinEditors.getState().editors[skin.id];
  if (known) return known;
  const accountId = useAppStore.getState().userId ?? "";
  // Evaluated at each call, so the other capabilities stay current while screenshots stay off.
  const capabilities = () => ({ ...runtimeOptions.capabilities(), screenshot: false });
  const runtime = createUIRuntime({ ...runtimeOptions, capabilities, captureScreen: undefined });
  // The callbacks use `editor`, which is declared only after the studio because it contains the
  // studio. They must not run before that declaration has been reached.
  const studio: ClientStudio = new ClientStudio(runtime, {
    compiler: clientCompiler,
    diagnosticScope: skin.id,
    surface: "chat",
    scenes: previewScenes,
    commitScenes: requiredPreviewScenes,
    previewSizes: getPreviewSizes,
    compile: (_surface, project, lifetime) => compileSkin(skin.id, JSON.stringify(project), false, lifetime),
    renderPreview: (request) => {
      // A picture in the size of the screen is the same as the gallery's. Without a size, the gallery's is used instead
      // of a new one.
      const [own] = getPreviewSizes();
      // For a screen of 390 by 844, a request of that size loses its width and height. Any other
      // size stays, because spreading `false` adds nothing.
      const isOwn = request.width === own!.width && request.height === own!.height;
      const size = isOwn && { width: undefined, height: undefined };
      return renderSkinPreview({ ...request, ...size }, { accountId, skinId: skin.id, environment: environment() });
    },
    loadProject: (_session, signal) => loadEditedProject(editor, signal),
    persistDraft: (_session, draft, signal) => persistDraft(editor, draft, signal),
    commitDraft: (_session, draft, signal) => commitDraft(editor, draft, signal),
    sendPreview: (previews) => sendPreview(editor, previews),
  });
  const editor: SkinEditor = {
    userId: accountId,
    skin,
    runId: "",
    pairingToken: "",
    studio,
    connection: new StudioConnection(studio),
    lifetime: new AbortController(),
    connectionError: "",
    ready: false,
    everReady: false,
    activated: false,
    previewing: false,
    previewError: "",
  };
  useSkinEditors.setState(({ editors }) => ({ editors: { ...editors, [skin.id]: editor } }));
  return editor;
}

/** Waits until the studio has welcomed the device. */
function connected({ connection, lifetime }: SkinEditor): Promise<void> {
  // Expects that connecting has already begun: any phase other than "connecting" or "connected"
  // counts as a failure.
  return new Promise((resolve, reject) => {
    // Removes the watcher, the timer and the listener whichever way the wait ends.
    const settle = (failure?: string) => {
      stopWatching();
      systemClock.clearTimeout(timer);
      lifetime.signal.removeEventListener("abort", check);
      if (failure) reject(new Error(failure));
      else resolve();
    };
    const check = () => {
      const { phase } = connection.getSnapshot();
      if (lifetime.signal.aborted) settle("UI_CANCELLED");
      else if (phase !== "connecting") settle(phase === "connected" ? undefined : "UI_CONNECTION");
    };
    const timer = systemClock.setTimeout(() => {
      // Settles before disconnecting; otherwise the change of phase could be reported first, as a
      // general connection error instead of a timeout.
      settle("UI_CONNECTION_TIMEOUT");
      connection.disconnect();
    }, CONNECT_PATIENCE_MS);
    const stopWatching = connection.subscribe(check);
    lifetime.signal.addEventListener("abort", check);
    // The link may have been made or the lifetime aborted before anyone listened. This comes last
    // because settling needs both the timer and `stopWatching`.
    check();
  });
}

async function pair(editor: SkinEditor, skin: SkinRecord): Promise<void> {
  const { connection, lifetime } = editor;
  const { signal } = lifetime;
  const skinId = skin.id;
  // A link that is still up is kept, and only the preparation is repeated.
  if (connection.getSnapshot().phase !== "connected") {
    const request = { skinId, previousPairingToken: editor.pairingToken };
    const reply = await serverClient().getSkinStudioConnection(request, { signal, timeoutMs: CONNECT_PATIENCE_MS });
    // Ends without an error and without `ready`, so callers have to look at `ready` and not just
    // at whether this succeeded.
    if (!isCurrentEditor(editor)) return;
    Object.assign(editor, { skin, pairingToken: reply.pairingToken });
    connection.connect(studioAddress(reply.clientPath), reply.pairingToken);
    await connected(editor);
  }
  // Remembered so that the end of this function can tell whether the preparation, which takes
  // several requests, still belongs to the same link.
  const { clientId } = connection.getSnapshot();
  const diagnostics = await prepareEditor(editor);
  const versions = preparedVersions();
  const { revision } = editor.skin;
  // The revision is read after prepareEditor, which may have saved a new one.
  const request = { skinId, pairingToken: editor.pairingToken, revision: BigInt(revision), ...versions, diagnostics };
  await serverClient().prepareSkinStudio(request, { signal, timeoutMs: PREPARE_PATIENCE_MS });
  if (signal.aborted || !isCurrentEditor(editor)) throw new Error("UI_CANCELLED");
  setVerdict(skinId, {
    revision,
    presentationVersion: versions.presentationVersion,
    status: diagnostics.length > 0 ? "invalid" : "valid",
    error: diagnosticsText(diagnostics),
  });
  const now = connection.getSnapshot();
  // A link that dropped and came back under another client id hasn't been prepared, so being
  // connected isn't enough.
  if (now.phase !== "connected" || now.clientId !== clientId) throw new Error("UI_CONNECTION");
  Object.assign(editor, { ready: true, everReady: true });
}

/** Pairs the skin with the designer and makes it ready for work, once for everybody who asks. */
async function connectSkinEditor(skin: SkinRecord, environment: () => string): Promise<SkinEditor> {
  const editor = editorOf(skin, environment);
  editor.activated = true;
  // Whoever comes second waits for the same pairing and gets its failure too.
  if (editor.connecting) await editor.connecting;
  else if (!editor.ready) {
    const startedAt = systemClock.now();
    const log = (stage: string, error?: string) => {
      const durationMs = systemClock.now() - startedAt;
      logStudio(`environment.prepare.${stage}`, { scope: skin.id, durationMs, ...(error && { error }) });
    };
    logStudio("environment.prepare.started", { scope: skin.id });
    const connecting = pair(editor, skin);
    editor.connecting = connecting;
    showEditors();
    try {
      await connecting;
      if (editor.ready) log("completed");
    } catch (failure) {
      log("failed", textOfFailure(failure));
      throw failure;
    } finally {
      // Clears only its own promise, never one that has taken its place.
      if (editor.connecting === connecting) editor.connecting = undefined;
      if (isCurrentEditor(editor)) showEditors();
    }
  }
  return editor;
}

/**
 * Keeps a skin's editor paired while its page is open, from the moment something needs it. Returns the function that
 * ends this.
 */
export function maintainSkinEditor(skin: SkinRecord, environment: () => string): () => void {
  const editor = editorOf(skin, environment);
  const { connection } = editor;
  let attempt: Promise<void> | undefined;
  let timer: Timer | undefined;
  let failures = 0;
  let isDisposed = false;

  async function connect(): Promise<void> {
    if (isDisposed) throw new Error("UI_CANCELLED");
    if (attempt) return attempt;
    // Returns quietly if nothing needs the link, the app is in the background or the editor is
    // ready. Coming to the foreground starts a new attempt through the subscription below.
    if (!editor.activated || !appState.isActive() || editor.ready) return;
    // A retry that is still waiting would otherwise fire on top of this attempt.
    systemClock.clearTimeout(timer);
    editor.connectionError = "";
    attempt = tryOnce();
    showEditors();
    try {
      await attempt;
    } finally {
      attempt = undefined;
      if (!isDisposed) showEditors();
    }
  }

  async function tryOnce(): Promise<void> {
    // Retries can come long after the page was opened, so the store's current skin goes before the
    // one passed in.
    const current = useSkinStore.getState().workspace.skins.find(({ id }) => id === skin.id) ?? skin;
    try {
      await connectSkinEditor(current, environment);
      if (isDisposed) return;
      failures = 0;
      refreshSkinConversation(skin.id).catch(ignore);
    } catch (failure) {
      // Errors that don't come from a request, such as a timeout of the link, get a general code
      // here and so end as "failed".
      if (!isDisposed) recordFailure(ConnectError.from(failure).code);
      throw failure;
    }
  }

  function recordFailure(code: Code): void {
    // Doesn't count as a failure and sets no timer, since trying again by itself wouldn't free the
    // skin.
    if (code === Code.FailedPrecondition) {
      editor.connectionError = "occupied";
      return;
    }
    // The first failure waits 1 second and the second 2 seconds; the third shows an error and sets
    // no further timer.
    failures++;
    if (failures < ATTEMPTS) timer = systemClock.setTimeout(() => void connect().catch(ignore), failures * 1_000);
    else editor.connectionError = code === Code.AlreadyExists ? "busy" : "failed";
  }

  // Gives back the full number of attempts; connect still decides whether one is due.
  const startAnew = () => {
    failures = 0;
    connect().catch(ignore);
  };

  let phase = connection.getSnapshot().phase;
  const stops = [
    connection.subscribe(() => {
      const before = phase;
      ({ phase } = connection.getSnapshot());
      if (phase === before) return;
      if (phase !== "connected") {
        // `everReady` stays set, which lets the page say that it is reconnecting instead of
        // preparing.
        editor.ready = false;
        showEditors();
      }
      // Only the loss of an established link starts this. During an attempt, pair notices the loss
      // itself and the failure is counted there.
      if (before === "connected" && !attempt && !isDisposed) startAnew();
    }),
    appState.subscribe((isActive) => {
      if (isActive && editor.connectionError !== "occupied") startAnew();
    }),
    useCompanionRealtimeStore.subscribe(({ connectionState }, before) => {
      const isBack = connectionState === "connected" && before.connectionState !== "connected";
      // Only "failed" is tied to the network; "busy" is taken up again below, once the
      // conversation's run has stopped.
      if (isBack && editor.connectionError === "failed") startAnew();
    }),
    useSkinStore.subscribe(({ conversations }, before) => {
      const hasStopped = before.conversations[skin.id]?.running && !conversations[skin.id]?.running;
      if (hasStopped && editor.connectionError === "busy" && editor.pairingToken) startAnew();
    }),
  ];

  editor.activate = async () => {
    allowCompiles();
    editor.activated = true;
    await connect();
    // connect can also return without a link, for example while the app is in the background, so
    // success has to be checked.
    if (isDisposed || !editor.ready) throw new Error("UI_CONNECTION");
  };
  editor.retry = () => {
    allowCompiles();
    editor.activated = true;
    if (attempt) return;
    // Taking over starts from nothing: the empty token means that no earlier pairing is named, and
    // the disconnect makes pair ask for a new link.
    if (editor.connectionError === "occupied") {
      editor.pairingToken = "";
      connection.disconnect();
    }
    startAnew();
  };
  editor.dispose = () => {
    if (isDisposed) return;
    isDisposed = true;
    systemClock.clearTimeout(timer);
    // The subscriptions end before the disconnect below, so that its change of phase can't set off
    // a reconnection.
    for (const stop of stops) stop();
    Object.assign(editor, { ready: false, retry: undefined, activate: undefined });
    // Ends pending requests and the wait for the link. An aborted lifetime can't be used again,
    // which is why the editor must also leave the store.
    editor.lifetime.abort();
    connection.disconnect();
    editor.studio.runtime.reset();
    if (!isCurrentEditor(editor)) return;
    useSkinEditors.setState(({ editors: { [skin.id]: _ended, ...editors } }) => ({ editors }));
  };
  showEditors();
  return editor.dispose;
}
