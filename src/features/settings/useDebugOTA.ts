import { useEffect, useRef, useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { tellFailure } from "@/core/feedback/tellFailure";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import {
  getDebugOTAVersion,
  isDebugOTAChannelSupported,
  isDebugOTAEnabled,
  setDebugOTAEnabled,
  setDebugOTAVersion,
} from "@/core/update/otaSelection";
import { updates } from "@/platform/updates";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";

interface OTAVersion {
  version: number;
  /** Epoch milliseconds; 0 when unknown. */
  publishedAt: number;
}

const freshState = () => ({
  enabled: isDebugOTAEnabled(),
  version: getDebugOTAVersion(),
  versions: [] as OTAVersion[],
  sheet: undefined as "password" | "versions" | undefined,
  /** The sheet asks whether to restart, instead of listing versions. It stays so while the sheet closes. */
  asksRestart: false,
  password: "",
  error: "",
  busy: false,
});
type State = ReturnType<typeof freshState>;

/** Whether the choice could be stored; a failure is told at once. */
function store(save: () => void): boolean {
  try {
    save();
    return true;
  } catch {
    showFeedback({ kind: "error", text: t("errors.operations.switchDebugOTAFailed") });
    return false;
  }
}

async function listVersions(): Promise<OTAVersion[]> {
  const { runtimeVersion } = updates;
  if (!runtimeVersion) throw new Error("versions_unavailable");
  const { versions } = await serverClient().listDebugOTAVersions({ runtimeVersion, platform: "android" });
  return versions
    .map(({ otaVersion, publishedAt }) => ({ version: Number(otaVersion), publishedAt: Number(publishedAt) }))
    .filter(({ version }) => Number.isSafeInteger(version) && version > 0);
}

/** Chooses which published version of the app's code a tester runs. */
export function useDebugOTA(active: boolean) {
  const accessToken = useAppStore((state) => state.accessToken);
  const [state, setState] = useState(freshState);
  const change = (next: Partial<State>) => setState((current) => ({ ...current, ...next }));
  const request = useRef<object>(undefined);
  useEffect(() => {
    setState(freshState());
    return () => {
      request.current = undefined;
    };
  }, [accessToken, active]);
  const isSupported = isDebugOTAChannelSupported();
  const { enabled, busy, password } = state;

  /** Runs one call. Its answer is ignored if the sheet was closed or another call has started. */
  async function ask<Data>(
    call: () => Promise<Data>,
    follow: (answer: Data) => Partial<State>,
    onFailure: (failure: unknown) => Partial<State>,
  ) {
    const mine = {};
    request.current = mine;
    change({ busy: true, error: "" });
    const next = await call().then(
      (answer) => () => follow(answer),
      (failure: unknown) => () => onFailure(failure),
    );
    if (request.current !== mine) return;
    request.current = undefined;
    change({ busy: false, ...next() });
  }

  return {
    ...state,
    isSupported,
    type: (typed: string) => change({ password: typed, error: "" }),

    close() {
      request.current = undefined;
      change({ sheet: undefined, busy: false, error: "", password: "" });
    },

    switchTo(on: boolean) {
      if (!active || !isSupported || busy) return;
      if (on) change({ sheet: "password", password: "", error: "" });
      else if (store(() => setDebugOTAEnabled(false))) change({ enabled: false, version: undefined, error: "" });
    },

    verify() {
      if (!active || !isSupported || !password || request.current) return;
      void ask(
        () => serverClient().verifyDebugOTAAccess({ password }),
        ({ valid }) => {
          if (!valid) return { error: t("settings.debugOTAPasswordInvalid") };
          if (!store(() => setDebugOTAEnabled(true))) return {};
          return { enabled: true, version: undefined, sheet: undefined, password: "" };
        },
        (failure) => {
          tellFailure(failure, "errors.operations.verifyDebugOTAFailed");
          return {};
        },
      );
    },

    loadVersions() {
      if (!active || !enabled || busy) return;
      change({ sheet: "versions", asksRestart: false, versions: [] });
      void ask(
        listVersions,
        (versions) => ({ versions }),
        (failure) => ({ error: companionRPCErrorMessage(failure, "errors.operations.listDebugOTAVersionsFailed") }),
      );
    },

    chooseVersion(chosen: number | undefined) {
      if (active && enabled && !busy && store(() => setDebugOTAVersion(chosen))) {
        change({ version: chosen, asksRestart: true });
      }
    },
  };
}
