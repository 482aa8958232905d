import { artifactContent, LOOM_UI_VERSION, UI_PROTOCOL_VERSION, type UIArtifact } from "./artifact";
import { createLoaderScript } from "./loaderScript";
import type { UIRuntimeOptions } from "./types";

/** A compiled skin for tests, made from CommonJS modules written by hand. The entry is "index.tsx". */
export async function handMadeSkin(
  { definition, digest }: Pick<UIRuntimeOptions, "definition" | "digest">,
  files: Record<string, string>,
  assets?: UIArtifact["assets"],
): Promise<UIArtifact> {
  const entry = "index.tsx";
  const content = {
    loomUIVersion: LOOM_UI_VERSION,
    surface: "chat",
    source: files[entry] ?? "",
    project: { entry, files },
    javascript: createLoaderScript({ files, entry, withAssets: Boolean(assets) }),
    sourceMap: "{}",
    protocolVersion: UI_PROTOCOL_VERSION,
    definitionId: definition.id,
    definitionVersion: definition.version,
    platform: "android",
    fonts: [],
    modules: [],
    ...(assets && { assets }),
  };
  return { ...content, version: await digest(artifactContent(content)) };
}
