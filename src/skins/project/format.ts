import { LOOM_UI_VERSION, type UIProject } from "@ostrel/loom-ui";
import { parseRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { skinCompilerVersion } from "./compilerVersion.generated";
import { skinFormatPath, upgradeProject } from "./upgrade";

export { skinCompilerVersion, skinFormatPath };

/** The source of a skin: texts by path, and the file that exports the slots. */
export type SkinProject = UIProject;

/** What the compiler and the runtime read of the file "loom-assets.json". */
export type SkinAssetManifest = {
  files: Record<string, { contentRef: string; sha256: string; mimeType: "image/png"; width: number; height: number }>;
  discarded: string[];
};

function readProject(text: string): SkinProject {
  const value = JSON.parse(text) as JsonRecord | null;
  const { entry, files } = value ?? {};
  const isProject =
    typeof entry === "string" &&
    typeof files === "object" &&
    files !== null &&
    !Array.isArray(files) &&
    Object.values(files).every((file) => typeof file === "string");
  if (!isProject) throw new Error("UI_PROJECT: invalid project");
  return { entry, files: { ...(files as Record<string, string>) } };
}

/**
 * Reads a stored skin and brings an earlier format up to date. With `repair` false, an earlier format is an error. With
 * "repair", a project whose format can't be read is returned unchanged instead of failing.
 */
export function parseSkinProject(text: string, repair: boolean | "repair" = true): SkinProject {
  const project = readProject(text);
  const marker = project.files[skinFormatPath];
  try {
    const format = marker === undefined ? undefined : ((JSON.parse(marker) as { format?: unknown }).format ?? null);
    if (format === 5) return project;
    if (!repair && format === 4) throw new Error("UI_PROJECT_FORMAT: format 5 marker is required");
    if (format !== undefined && format !== 2 && format !== 3 && format !== 4) {
      throw new Error("UI_PROJECT_FORMAT: unsupported format");
    }
    if (!repair) throw new Error("UI_PROJECT_FORMAT: format marker is required");
    return upgradeProject(project, format);
  } catch (failure) {
    if (repair === "repair") return project;
    throw failure;
  }
}

export function serializeSkinProject(project: SkinProject): string {
  return JSON.stringify(parseSkinProject(JSON.stringify(project), false));
}

/** The text that the server keeps: the project with the versions that it was last proved to work with. */
export function versionedSkinProject(project: SkinProject, presentationVersion: string, assetPaths?: string[]): string {
  return JSON.stringify({
    ...project,
    ...(assetPaths && { assetPaths }),
    presentationVersion,
    loomUIVersion: LOOM_UI_VERSION,
    compilerVersion: presentationVersion ? skinCompilerVersion : "",
  });
}

export const skinPresentationVersion = (projectJson: string): string =>
  textOf(parseRecord(projectJson)?.presentationVersion);

export type SkinCompatibility = {
  /** The revision of the skin that this is about. */
  revision: string;
  presentationVersion: string;
  status: "valid" | "invalid" | "outdated" | "unverified" | "error";
  error?: string;
};

export function skinIsCompatible(
  skin: { projectJson: string; revision: string; valid: boolean },
  verdict: SkinCompatibility | undefined,
  presentationVersion: string,
): boolean {
  if (verdict?.revision === skin.revision && verdict.presentationVersion === presentationVersion) {
    return verdict.status === "valid";
  }
  return skin.valid && skinPresentationVersion(skin.projectJson) === presentationVersion;
}
