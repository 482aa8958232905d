import { UI_PROTOCOL_VERSION } from "@ostrel/loom-ui";
import { waitForClientSettings } from "@/core/settings/clientSettings";
import { chatDefinition } from "@/slots/runtime";
import type { PreviewViewportKey } from "../previews/scenes";
import { versionAssets, type VersionAsset } from "./versionAssets";

export type PresetPicture = { asset: VersionAsset; width: number; height: number };

/** A language and a theme, as in "zh-CN.dark". */
type PictureKey = `${"zh-CN" | "en"}.${"light" | "dark"}`;
type ByLook<Value> = { [Key in PictureKey]?: Value };

export type PresetCatalogEntry = { name: string; manifest: VersionAsset; overview: ByLook<PresetPicture> };

type Versions = { definitionVersion: string; protocolVersion: string };

type PresetCatalog = Versions & { skins: Record<string, PresetCatalogEntry> };

export type PresetRelease = Versions & {
  key: string;
  /** The compiled skin, by platform. */
  artifacts: Record<string, VersionAsset>;
  images: ByLook<{ gallery: { [Key in PreviewViewportKey]?: Record<string, PresetPicture> } }>;
};

export const isPresetSkin = (id: string): boolean => id.startsWith("preset:");
export const presetKey = (id: string): string => id.split(":")[1] ?? "";

/** The look for which pictures were taken, from the app's language and scheme. */
export const pictureKey = (language: string, theme: "light" | "dark"): PictureKey =>
  `${language.startsWith("zh") ? "zh-CN" : "en"}.${theme}`;

const fits = ({ definitionVersion, protocolVersion }: Versions) =>
  definitionVersion === chatDefinition.version && protocolVersion === UI_PROTOCOL_VERSION;

/** The presets that the server publishes, by key and in order. */
export async function loadPresetCatalog(signal?: AbortSignal): Promise<PresetCatalog["skins"]> {
  const { versionAssets: published } = await waitForClientSettings();
  const { catalog } = published;
  if (!catalog?.sha256) return {};
  const file = await versionAssets.ensure({ ...catalog, bytes: Number(catalog.bytes) }, signal);
  const content = JSON.parse(await file.text()) as PresetCatalog;
  if (!fits(content)) throw new Error("UI_PRESET_INCOMPATIBLE");
  return content.skins;
}

const releases = new Map<string, PresetRelease>();

export async function loadPresetRelease(
  skinId: string,
  projectJson: string,
  signal?: AbortSignal,
): Promise<PresetRelease> {
  if (signal?.aborted) throw new Error("ASSET_CANCELLED");
  const { presetRelease } = JSON.parse(projectJson) as { presetRelease?: VersionAsset };
  if (!presetRelease) throw new Error("UI_PRESET_RELEASE_UNAVAILABLE");
  const known = releases.get(presetRelease.sha256);
  const release =
    known ?? (JSON.parse(await (await versionAssets.ensure(presetRelease, signal)).text()) as PresetRelease);
  if (signal?.aborted) throw new Error("ASSET_CANCELLED");
  if (release.key !== presetKey(skinId) || !fits(release)) throw new Error("UI_PRESET_INCOMPATIBLE");
  releases.set(presetRelease.sha256, release);
  return release;
}

/** The release when it has been loaded before. */
export function getCachedPresetRelease(skinId: string, manifest: VersionAsset): PresetRelease | undefined {
  const release = releases.get(manifest.sha256);
  return release?.key === presetKey(skinId) ? release : undefined;
}
