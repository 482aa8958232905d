import { useContext, useEffect, useRef, useState } from "react";
import { Pressable, View } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { tellFailure } from "@/core/feedback/tellFailure";
import { t as translate, useTranslation } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { localMoment } from "@/core/shared/zonedDates";
import {
  getDebugOTAVersion,
  isDebugOTAChannelSupported,
  isDebugOTAEnabled,
  setDebugOTAEnabled,
  setDebugOTAVersion,
} from "@/core/update/otaSelection";
import { AppUpdateActionContext } from "@/core/update/updateAction";
import { updates } from "@/platform/updates";
import { serverClient } from "@/session/connection";
import { useAppStore } from "@/session/store";
import { PrimaryButton, ProductSurface, SwitchRow, ProductText, ProductTextField } from "@/ui/kit";
import { ConfirmDialogContent, ProductBottomSheet, SheetHead } from "@/ui/sheets";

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
  /** The versions have given way to the question whether to restart; they stay away while their sheet closes. */
  asksRestart: false,
  password: "",
  error: "",
  busy: false,
});
type State = ReturnType<typeof freshState>;

/** Lets testers, who know the password, run any published version of the app's code. */
export function DebugOTASetting({ active = true }: { active?: boolean }) {
  const { t } = useTranslation();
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
  const { enabled, version, sheet, asksRestart, busy } = state;
  const choice = (chosen: number | undefined) =>
    chosen === undefined ? t("settings.debugOTALatest") : t("settings.debugOTAVersionNumber", { version: chosen });

  /** One call at a time. What follows from its answer happens only while it is still waited for. */
  async function ask(call: () => Promise<() => Partial<State>>, onFailure: (failure: unknown) => Partial<State>) {
    const mine = {};
    request.current = mine;
    change({ busy: true, error: "" });
    const follow = await call().catch((failure: unknown) => () => onFailure(failure));
    if (request.current !== mine) return;
    request.current = undefined;
    change({ busy: false, ...follow() });
  }

  function close() {
    request.current = undefined;
    change({ sheet: undefined, busy: false, error: "", password: "" });
  }

  const dismissPassword = () => {
    if (!busy) close();
  };

  function switchTo(on: boolean) {
    if (!active || !isSupported || busy) return;
    if (on) change({ sheet: "password", password: "", error: "" });
    else if (store(() => setDebugOTAEnabled(false))) change({ enabled: false, version: undefined, error: "" });
  }

  function verify() {
    const { password } = state;
    if (!active || !isSupported || !password || request.current) return;
    void ask(
      async () => {
        const { valid } = await serverClient().verifyDebugOTAAccess({ password });
        return () => {
          if (!valid) return { error: t("settings.debugOTAPasswordInvalid") };
          if (!store(() => setDebugOTAEnabled(true))) return {};
          return { enabled: true, version: undefined, sheet: undefined, password: "" };
        };
      },
      (failure) => {
        tellFailure(failure, "errors.operations.verifyDebugOTAFailed");
        return {};
      },
    );
  }

  function loadVersions() {
    if (!active || !enabled || busy) return;
    change({ sheet: "versions", asksRestart: false, versions: [] });
    void ask(
      async () => {
        const { runtimeVersion } = updates;
        if (!runtimeVersion) throw new Error("versions_unavailable");
        const request = { runtimeVersion, platform: "android" };
        const answer = await serverClient().listDebugOTAVersions(request);
        const listed = answer.versions.map((entry) => ({
          version: Number(entry.otaVersion),
          publishedAt: Number(entry.publishedAt),
        }));
        const versions = listed.filter((entry) => Number.isSafeInteger(entry.version) && entry.version > 0);
        return () => ({ versions });
      },
      (failure) => ({ error: companionRPCErrorMessage(failure, "errors.operations.listDebugOTAVersionsFailed") }),
    );
  }

  function chooseVersion(chosen: number | undefined) {
    if (active && enabled && !busy && store(() => setDebugOTAVersion(chosen))) {
      change({ version: chosen, asksRestart: true });
    }
  }

  return (
    <ProductSurface className="gap-3 p-4">
      <SwitchRow
        label={t("settings.debugOTA")}
        hint={
          isSupported
            ? t(enabled ? "settings.debugOTAEnabledDescription" : "settings.debugOTADisabledDescription")
            : undefined
        }
        switchLabel={t("settings.debugOTAAccessibility")}
        value={enabled}
        disabled={!isSupported || busy}
        onValueChange={switchTo}
      />
      {enabled && (
        <Pressable
          accessibilityRole="button"
          disabled={busy}
          onPress={loadVersions}
          className="gap-0.5 active:opacity-70"
        >
          <View className="flex-row justify-between gap-3">
            <ProductText>{t("settings.debugOTAVersion")}</ProductText>
            <ProductText tone="secondary">{choice(version)}</ProductText>
          </View>
          <ProductText role="caption" tone="secondary">
            {t("settings.debugOTAVersionDescription")}
          </ProductText>
        </Pressable>
      )}
      <ProductBottomSheet
        layout="content"
        visible={sheet === "password"}
        contentContainerClassName="gap-4 px-5 pb-7"
        header={<SheetHead title={t("settings.debugOTAPasswordTitle")} onClose={dismissPassword} />}
        onClose={dismissPassword}
      >
        <ProductText tone="secondary">{t("settings.debugOTAPasswordDescription")}</ProductText>
        <ProductTextField
          label={t("settings.debugOTAPasswordLabel")}
          placeholder={t("settings.debugOTAPasswordPlaceholder")}
          secureTextEntry
          autoCapitalize="none"
          autoCorrect={false}
          editable={!busy}
          value={state.password}
          onChangeText={(password) => change({ password, error: "" })}
          onSubmitEditing={verify}
        />
        <ErrorLine text={state.error} />
        <PrimaryButton
          label={t(busy ? "settings.debugOTAVerifying" : "settings.debugOTAVerify")}
          disabled={busy || !state.password}
          onPress={verify}
        />
      </ProductBottomSheet>
      <ProductBottomSheet
        layout={asksRestart ? "dialog" : "content"}
        visible={sheet === "versions"}
        contentContainerClassName="gap-2 px-5 pb-7"
        header={<SheetHead title={t("settings.debugOTAVersion")} onClose={close} />}
        onClose={close}
      >
        {asksRestart ? (
          <RestartPrompt choice={choice(version)} active={active} onClose={close} />
        ) : (
          <>
            {[undefined, ...state.versions].map((entry) => (
              <VersionChoice
                key={entry?.version ?? "latest"}
                label={choice(entry?.version)}
                publishedAt={entry?.publishedAt ?? 0}
                selected={version === entry?.version}
                disabled={busy}
                onPress={() => chooseVersion(entry?.version)}
              />
            ))}
            {busy && <ProductText tone="secondary">{t("settings.debugOTALoadingVersions")}</ProductText>}
            {!busy && !state.error && state.versions.length === 0 && (
              <ProductText tone="secondary">{t("settings.debugOTANoVersions")}</ProductText>
            )}
            <ErrorLine text={state.error} />
            {state.error !== "" && (
              <PrimaryButton label={t("settings.debugOTARetryVersions")} disabled={busy} onPress={loadVersions} />
            )}
          </>
        )}
      </ProductBottomSheet>
    </ProductSurface>
  );
}

/** Whether the choice could be stored; a failure is told at once. */
function store(save: () => void): boolean {
  try {
    save();
    return true;
  } catch {
    showFeedback({ kind: "error", text: translate("errors.operations.switchDebugOTAFailed") });
    return false;
  }
}

function ErrorLine({ text }: { text: string }) {
  if (!text) return null;
  return (
    <ProductText accessibilityRole="alert" role="caption" tone="danger">
      {text}
    </ProductText>
  );
}

type VersionChoiceProps = {
  label: string;
  publishedAt: number;
  selected: boolean;
  disabled: boolean;
  onPress: () => void;
};

function VersionChoice({ label, publishedAt, selected, disabled, onPress }: VersionChoiceProps) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityState={{ checked: selected, disabled }}
      disabled={disabled}
      onPress={onPress}
      className="min-h-[48px] justify-center gap-0.5 active:opacity-70"
    >
      <ProductText>{selected ? `${label} · ${t("settings.debugOTASelected")}` : label}</ProductText>
      {publishedAt > 0 && (
        <ProductText role="caption" tone="secondary">
          {localMoment(publishedAt)}
        </ProductText>
      )}
    </Pressable>
  );
}

function RestartPrompt({ choice, active, onClose }: { choice: string; active: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const applyUpdate = useContext(AppUpdateActionContext);
  return (
    <ConfirmDialogContent
      title={t("settings.debugOTARestartTitle")}
      message={t("settings.debugOTARestartDescription", { version: choice })}
      confirmLabel={t("settings.debugOTARestartNow")}
      cancelLabel={t("settings.debugOTARestartLater")}
      confirmDisabled={!applyUpdate}
      onCancel={onClose}
      onConfirm={() => {
        if (!active) return;
        onClose();
        applyUpdate?.();
      }}
    />
  );
}
