import type { MessageInitShape } from "@bufbuild/protobuf";
import { LOOM_UI_VERSION, UI_PROTOCOL_VERSION } from "@ostrel/loom-ui";
import { device } from "@/platform/device";
import { updates } from "@/platform/updates";
import { currentLocale } from "../i18n";
import type { ClientAppInfoSchema, ClientConnectionMetadataSchema } from "../rpc/gen/companion/v1/companion_pb";
import { isRecord, textOf, type JsonRecord } from "../shared/json";

type ClientEdition = "cn" | "international";

const member = (value: unknown, ...path: string[]) =>
  path.reduce<unknown>((inner, name) => (isRecord(inner) ? inner[name] : undefined), value);

/** What the release process writes about a build or an update, from whichever form of manifest holds it. */
function releaseInfo(manifest: unknown): JsonRecord {
  const places = [["extra", "expoClient", "extra", "ostrel"], ["extra", "ostrel"], ["ostrel"]];
  return places.map((path) => member(manifest, ...path)).find(isRecord) ?? {};
}

/** The over-the-air version in an update manifest or in the build configuration; 0 when there is none. */
export function otaVersionFromManifest(manifest: unknown): number {
  const { otaVersion } = releaseInfo(manifest);
  return Number.isSafeInteger(otaVersion) ? Math.max(0, otaVersion as number) : 0;
}

export function isNewerOTAVersion(manifest: unknown, version: number): boolean {
  return otaVersionFromManifest(manifest) > version;
}

export function getCompanionClientEdition(): ClientEdition {
  return releaseInfo(device.buildConfig).clientEdition === "cn" ? "cn" : "international";
}

export function isDomesticCompanionClient(): boolean {
  return getCompanionClientEdition() === "cn";
}

export function getNativeVersionInfo(fallback: string) {
  const { appVersion, buildNumber } = device;
  return {
    nativeAppVersion: appVersion ?? fallback,
    buildVersion: buildNumber ?? fallback,
    displayVersion: appVersion && buildNumber ? `${appVersion} (${buildNumber})` : (appVersion ?? fallback),
  };
}

let presentationVersion = "";

/** The version of the contract that skins are written against. The presentation names it when the app starts. */
export function setPresentationVersion(version: string): void {
  presentationVersion = version;
}

/** Describes the installed package, not the over-the-air update that may run in it. */
export function getClientAppInfo() {
  const { nativeAppVersion, buildVersion } = getNativeVersionInfo("");
  return {
    appVersion: nativeAppVersion,
    buildNumber: buildVersion,
    platform: "android",
    osVersion: device.osVersion ?? "",
    runtimeVersion: updates.runtimeVersion ?? "",
    clientEdition: getCompanionClientEdition(),
  } satisfies MessageInitShape<typeof ClientAppInfoSchema>;
}

/** Built afresh at each call: the language can change at any time. */
export function getConnectionMetadata() {
  const build = releaseInfo(device.buildConfig);
  const isOta = updates.isEnabled && !updates.isEmbeddedLaunch;
  return {
    ...getClientAppInfo(),
    otaVersion: String(otaVersionFromManifest(updates.manifest) || otaVersionFromManifest(device.buildConfig)),
    commitId: textOf(build.commitId).trim(),
    commitTime: textOf(build.commitTime).trim(),
    bundleBuiltAt: textOf(build.bundleBuiltAt).trim(),
    loomUiVersion: LOOM_UI_VERSION,
    uiProtocolVersion: UI_PROTOCOL_VERSION,
    uiPresentationVersion: presentationVersion,
    updateId: updates.updateId ?? "",
    otaPublishedAt: (isOta && updates.createdAt?.toISOString()) || "",
    isOta,
    deviceModel: device.deviceModel ?? "",
    language: currentLocale(),
    timeZone: device.timeZone(),
  } satisfies MessageInitShape<typeof ClientConnectionMetadataSchema>;
}
