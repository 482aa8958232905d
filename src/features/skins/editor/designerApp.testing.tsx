import { runInThisContext } from "node:vm";
import { handMadeSkin } from "@ostrel/loom-ui/testing";
import { createElement, useEffect } from "react";
import { createRoot } from "test-renderer";
import { SignedInServices } from "@/app/startup/SignedInServices";
import { subscribeStudioLogs } from "@/core/logs/studioLogs";
import { useClientSettings } from "@/core/settings/clientSettings";
import { until } from "@/core/shared/waiting.testing";
import { systemClock } from "@/platform/clock";
import { env } from "@/platform/env";
import { platformFaults } from "@/platform/faults";
import { killAtStatement } from "@/platform/sql.node";
import { useAppStore } from "@/session/store";
import { clientCompiler } from "@/skins/compiler";
import { retainSkinConversation } from "@/skins/designer/conversations";
import { useSkinEditors } from "@/skins/designer/editorStore";
import { editorPageState } from "@/skins/designer/pageState";
import { maintainSkinEditor } from "@/skins/designer/skinEditors";
import { setPreviewRenderer } from "@/skins/previews/renderQueue";
import { SkinServices } from "@/skins/SkinServices";
import { useSkinStore } from "@/skins/workspace/state";
import { runtimeOptions } from "@/slots/runtime";
import { ThemeProvider } from "@/slots/theme";
import { useDesignRequests } from "./useDesignRequests";

type AppOptions = {
  server: { url: string; wsUrl: string };
  account: { email: string; password: string };
  skinId: string;
  /** Called when the designer begins to change files. */
  onEdit: () => void;
};

const PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

/**
 * The app with a skin's designer open. Nothing is drawn, and every project compiles; everything else is real. A test
 * loads this module anew for each start, so memory is empty then, but the device's storage isn't.
 */
export async function startDesignerApp({ server, account, skinId, onEdit }: AppOptions) {
  // React Native's test setup replaces these, so the test needs Node's own to reach the server.
  for (const name of ["fetch", "Headers", "Request", "Response", "WebSocket", "AbortController", "AbortSignal"]) {
    Object.assign(globalThis, { [name]: runInThisContext(name) });
  }
  Object.assign(env, { apiBaseUrl: server.url, webSocketUrl: server.wsUrl });
  // Timers run faster, in the same order. Long ones, which are timeouts of calls, are shortened less, because the
  // machine may be busy.
  const shortened = (ms: number) => ms / (ms < 5_000 ? 20 : 8);
  const { setTimeout: later, setInterval: repeat } = systemClock;
  let isKilled = false;
  const whileAlive = (job: () => void) => () => isKilled || job();
  systemClock.setTimeout = (job, ms) => later(whileAlive(job), shortened(ms));
  systemClock.setInterval = (job, ms) => repeat(whileAlive(job), shortened(ms));
  const { fetch } = globalThis;
  const connections = new AbortController();
  globalThis.fetch = (address, options) => {
    const signals = [connections.signal, options?.signal].filter((signal) => signal != null);
    return fetch(address, { ...options, signal: AbortSignal.any(signals) });
  };
  const { capabilities } = runtimeOptions;
  runtimeOptions.capabilities = () => ({ ...capabilities(), preview: true });
  clientCompiler.compileClientProject = async ({ project }) => {
    const artifact = { ...(await handMadeSkin(runtimeOptions, project.files)), project };
    return { diagnostics: [], assetPaths: [], artifact };
  };
  setPreviewRenderer(async () => ({ data: PIXEL, mimeType: "image/png", width: 1, height: 1 }));

  subscribeStudioLogs(({ stage, tool }) => stage === "tool.started" && tool === "edit_files" && onEdit());

  const session = useAppStore.getState;
  await session().bootstrapAuth();
  while (session().authPhase === "logged_out") await session().login(account.email, account.password);
  const userId = session().userId!;

  let requests!: ReturnType<typeof useDesignRequests>;
  function OpenDesigner() {
    const skin = useSkinStore(({ workspace }) => workspace.skins.find(({ id }) => id === skinId));
    const isThere = skin !== undefined;
    const current = useDesignRequests(skinId, userId, () => undefined);
    useEffect(() => {
      requests = current;
    });
    useEffect(() => {
      if (!isThere) return;
      const { promise, release } = retainSkinConversation(skinId);
      promise.catch(() => undefined);
      const stop = maintainSkinEditor(
        useSkinStore.getState().workspace.skins.find(({ id }) => id === skinId)!,
        () => "",
      );
      return () => (release(), stop());
    }, [isThere]);
    return null;
  }
  const root = createRoot();
  root.render(
    createElement(
      ThemeProvider,
      null,
      createElement(SignedInServices),
      createElement(SkinServices),
      createElement(OpenDesigner),
    ),
  );

  const editor = () => useSkinEditors.getState().editors[skinId];
  function page() {
    const now = editor();
    const link = now && {
      ...now,
      isConnected: now.connection.getSnapshot().phase === "connected",
      isConnecting: now.connecting !== undefined,
      canActivate: now.activate !== undefined,
    };
    return editorPageState(useSkinStore.getState().conversations[skinId], requests.run, link, requests);
  }
  // Without content rules the app doesn't send any text of the user.
  await until(() => editor() && useClientSettings.getState().values.contentModeration);

  return {
    accessToken: () => session().accessToken,
    editor,
    page,
    requests: () => requests,
    skin: () => useSkinStore.getState().workspace.skins.find(({ id }) => id === skinId)!,
    kill() {
      isKilled = true;
      globalThis.fetch = fetch;
      connections.abort();
      editor()?.connection.disconnect();
      platformFaults.kill();
      killAtStatement(1);
      root.unmount();
    },
  };
}
