/** The version of this package, which compiled skins and stored projects carry. */
export const LOOM_UI_VERSION = "0.1.0";

/** What compiler and runtime must agree on to understand each other. */
export const UI_PROTOCOL_VERSION = "3";

export type UIProject = { entry: string; files: Record<string, string> };

/** An image of a skin, as its asset manifest names it. */
export type UIAssetEntry = { contentRef: string; sha256: string; mimeType: string; width: number; height: number };

/** A compiled skin: everything that a runtime needs to load it. */
export type UIArtifact = {
  loomUIVersion: string;
  surface: string;
  /** The text of the entry file. */
  source: string;
  project?: UIProject;
  /** The loader script that holds every module. */
  javascript: string;
  /** JSON of the source map of each file, by its path. */
  sourceMap: string;
  protocolVersion: string;
  definitionId: string;
  definitionVersion: string;
  platform: string;
  fonts: string[];
  modules?: string[];
  assets?: Record<string, UIAssetEntry>;
  /** The digest of `artifactContent`. */
  version: string;
};

/** One problem that the compiler found in a project. Line and column count from 1. */
export type UIDiagnostic = { code: string; message: string; file?: string; line?: number; column?: number };

/** The text whose digest is the artifact's version: writer and readers must agree on it byte for byte. */
export function artifactContent(artifact: Omit<UIArtifact, "version">): string {
  const { assets } = artifact;
  return JSON.stringify([
    artifact.loomUIVersion,
    artifact.protocolVersion,
    artifact.definitionId,
    artifact.definitionVersion,
    artifact.surface,
    artifact.platform,
    artifact.fonts,
    artifact.source,
    artifact.javascript,
    artifact.project ?? null,
    artifact.modules ?? [],
    ...(assets && Object.keys(assets).length > 0 ? [assets] : []),
  ]);
}
