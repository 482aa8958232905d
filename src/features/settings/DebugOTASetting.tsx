import { useContext } from "react";
import { Pressable, View } from "react-native";
import { useTranslation, type Translate } from "@/core/i18n";
import { localMoment } from "@/core/shared/zonedDates";
import { AppUpdateActionContext } from "@/core/update/updateAction";
import { PrimaryButton, ProductSurface, SwitchRow, ProductText, ProductTextField } from "@/ui/kit";
import { ConfirmDialogContent, ProductBottomSheet, SheetHead } from "@/ui/sheets";
import { useDebugOTA } from "./useDebugOTA";

const versionName = (t: Translate, version: number | undefined) =>
  version === undefined ? t("settings.debugOTALatest") : t("settings.debugOTAVersionNumber", { version });

/** Lets testers, who know the password, run any published version of the app's code. */
export function DebugOTASetting({ active }: { active: boolean }) {
  const { t } = useTranslation();
  const setting = useDebugOTA(active);
  const { enabled, isSupported, busy } = setting;
  const description = t(enabled ? "settings.debugOTAEnabledDescription" : "settings.debugOTADisabledDescription");
  return (
    <ProductSurface className="gap-3 p-4">
      <SwitchRow
        label={t("settings.debugOTA")}
        hint={isSupported ? description : undefined}
        switchLabel={t("settings.debugOTAAccessibility")}
        value={enabled}
        disabled={!isSupported || busy}
        onValueChange={setting.switchTo}
      />
      {enabled && (
        <Pressable
          accessibilityRole="button"
          disabled={busy}
          onPress={setting.loadVersions}
          className="gap-0.5 active:opacity-70"
        >
          <View className="flex-row justify-between gap-3">
            <ProductText>{t("settings.debugOTAVersion")}</ProductText>
            <ProductText tone="secondary">{versionName(t, setting.version)}</ProductText>
          </View>
          <ProductText role="caption" tone="secondary">
            {t("settings.debugOTAVersionDescription")}
          </ProductText>
        </Pressable>
      )}
      <PasswordSheet setting={setting} />
      <VersionsSheet setting={setting} active={active} />
    </ProductSurface>
  );
}

type Setting = ReturnType<typeof useDebugOTA>;

function PasswordSheet({ setting }: { setting: Setting }) {
  const { t } = useTranslation();
  const { sheet, busy, password, error, verify } = setting;
  const close = () => {
    if (!busy) setting.close();
  };
  return (
    <ProductBottomSheet
      layout="content"
      visible={sheet === "password"}
      contentContainerClassName="gap-4 px-5 pb-7"
      header={<SheetHead title={t("settings.debugOTAPasswordTitle")} onClose={close} />}
      onClose={close}
    >
      <ProductText tone="secondary">{t("settings.debugOTAPasswordDescription")}</ProductText>
      <ProductTextField
        label={t("settings.debugOTAPasswordLabel")}
        placeholder={t("settings.debugOTAPasswordPlaceholder")}
        secureTextEntry
        autoCapitalize="none"
        autoCorrect={false}
        editable={!busy}
        value={password}
        onChangeText={setting.type}
        onSubmitEditing={verify}
      />
      <ErrorLine text={error} />
      <PrimaryButton
        label={t(busy ? "settings.debugOTAVerifying" : "settings.debugOTAVerify")}
        disabled={busy || !password}
        onPress={verify}
      />
    </ProductBottomSheet>
  );
}

function VersionsSheet({ setting, active }: { setting: Setting; active: boolean }) {
  const { t } = useTranslation();
  const { sheet, asksRestart, version, versions, busy, error, close, loadVersions, chooseVersion } = setting;
  return (
    <ProductBottomSheet
      layout={asksRestart ? "dialog" : "content"}
      visible={sheet === "versions"}
      contentContainerClassName="gap-2 px-5 pb-7"
      header={<SheetHead title={t("settings.debugOTAVersion")} onClose={close} />}
      onClose={close}
    >
      {asksRestart ? (
        <RestartPrompt choice={versionName(t, version)} active={active} onClose={close} />
      ) : (
        <>
          {[undefined, ...versions].map((entry) => (
            <VersionChoice
              key={entry?.version ?? "latest"}
              label={versionName(t, entry?.version)}
              publishedAt={entry?.publishedAt ?? 0}
              selected={version === entry?.version}
              disabled={busy}
              onPress={() => chooseVersion(entry?.version)}
            />
          ))}
          {busy && <ProductText tone="secondary">{t("settings.debugOTALoadingVersions")}</ProductText>}
          {!busy && !error && versions.length === 0 && (
            <ProductText tone="secondary">{t("settings.debugOTANoVersions")}</ProductText>
          )}
          <ErrorLine text={error} />
          {error !== "" && (
            <PrimaryButton label={t("settings.debugOTARetryVersions")} disabled={busy} onPress={loadVersions} />
          )}
        </>
      )}
    </ProductBottomSheet>
  );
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
