import {
  artifactContent,
  createUIRuntime,
  UI_PROTOCOL_VERSION,
  type UIArtifact,
  type UICapabilities,
  type UIDiagnostic,
  type UIRuntime,
} from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import { parseRecord } from "@/core/shared/json";
import { createSharedWork } from "@/core/shared/sharedWork";
import { textOfFailure } from "@/core/shared/text";
import { useAppStore } from "@/session/store";
import { chatDefinition, runtimeOptions } from "@/slots/runtime";
import { isPresetSkin, loadPresetRelease } from "../assets/presets";
import { versionAssets } from "../assets/versionAssets";
import { clientCompiler, forDesigner, type UICompileResult } from "../compiler";
import { parseSkinProject, skinCompilerVersion, skinFormatPath, type SkinProject } from "../project/format";
import { compileOnce } from "../workspace/runningCode";
import { PreviewRenderError } from "./previewRenderError";
import { createResultCache } from "./resultCache";
import { skinCompiledStorage } from "./skinBuilds";

type CompileOptions = {
  /** Aborted when the caller no longer needs the result. */
  owner?: AbortSignal;
  /** Ends this call. */
  signal?: AbortSignal;
};

/** The diagnostics name what the skin's next change has to mend. */
type CompiledSkinRecord = { identity: string; source: string; artifact: UIArtifact; diagnostics: UIDiagnostic[] };

/** Keeps the built-in look. Compiles and previews ask it what the device can draw. */
export const skinSystemRuntime = createUIRuntime(runtimeOptions);

const cancelled = () => new Error("UI_CANCELLED");
const compiles = createSharedWork(cancelled);
const results = createResultCache();

useAppStore.subscribe(({ userId }, before) => {
  if (userId === before.userId) return;
  compiles.abortAll();
  results.clear();
});

/** Everything about this device and this build that changes the result of a compile. */
const environmentOf = ({ platform, fonts, modules }: UICapabilities) => [
  UI_PROTOCOL_VERSION,
  skinCompilerVersion,
  chatDefinition.version,
  platform,
  [...fonts].sort(),
  [...modules].sort(),
];

/** The same text for the same project, in whatever order its files come. */
const sourceText = ({ entry, files }: SkinProject) =>
  JSON.stringify({ entry, files: Object.fromEntries(Object.entries(files).sort(([a], [b]) => a.localeCompare(b))) });

const formatDiagnostic = (message: string): UIDiagnostic => ({
  code: "UI_PROJECT_FORMAT",
  file: skinFormatPath,
  line: 1,
  column: 1,
  message,
});

function readProject(projectJson: string, repair: boolean): SkinProject | UIDiagnostic {
  try {
    return parseSkinProject(projectJson, repair);
  } catch (failure) {
    if (!repair) {
      const message =
        "作品必须保留 ostrel-skin-format.json，内容为含 format: 5 的 JSON。当前修改未保存，请保留格式标记后修改界面源码。";
      throw new PreviewRenderError([formatDiagnostic(message)]);
    }
    return formatDiagnostic(`作品格式无法读取：${textOfFailure(failure)}。请检查格式文件，当前支持 format: 5。`);
  }
}

/**
 * Compiles the stored text of a skin into an artifact that a runtime can load. Presets are already compiled. `repair`
 * is for skins that the user wears: it updates old formats, and accepts a skin that only lacks something added since it
 * was made. A designer's changes have to meet every rule.
 */
export async function compileSkin(
  skinId: string,
  projectJson: string,
  repair = true,
  { owner, signal }: CompileOptions = {},
): Promise<UICompileResult> {
  const userId = useAppStore.getState().userId ?? "";
  const check = () => {
    const isOthers = (useAppStore.getState().userId ?? "") !== userId;
    if (isOthers || owner?.aborted || signal?.aborted) throw cancelled();
  };
  check();
  if (isPresetSkin(skinId) && parseRecord(projectJson)?.presetRelease) {
    const result = await loadPreset(skinId, projectJson, signal ?? owner);
    check();
    return result;
  }
  const project = readProject(projectJson, repair);
  if ("code" in project) return { diagnostics: [project] };

  const source = sourceText(project);
  for (;;) {
    const { capabilities } = skinSystemRuntime;
    const environment = environmentOf(capabilities);
    const key = JSON.stringify([userId, skinId, ...environment, source]);
    const result =
      results.get(key, owner ?? signal) ??
      (await compiles.join(key, signal ?? owner, (ended) =>
        buildSkin({ userId, skinId, key, source, project, capabilities, signal: ended }),
      ));
    check();
    const isCurrent = JSON.stringify(environmentOf(skinSystemRuntime.capabilities)) === JSON.stringify(environment);
    if (isCurrent) {
      if (!results.get(key, owner ?? signal)) results.set(key, result, owner ?? signal);
      return repair ? result : forDesigner(result);
    }
    // Fonts have finished loading meanwhile, so skins may use them now.
  }
}

type Build = {
  userId: string;
  skinId: string;
  key: string;
  source: string;
  project: SkinProject;
  capabilities: UICapabilities;
  signal: AbortSignal;
};

async function buildSkin({ userId, skinId, key, source, project, capabilities, signal }: Build) {
  const check = () => {
    if (signal.aborted) throw cancelled();
  };
  const identity = await runtimeOptions.digest(key);
  const stored = await readBuild(userId, skinId, { identity, source, platform: capabilities.platform });
  check();
  if (stored) {
    logStudio("compile.cache.hit", { scope: skinId });
    const { artifact, diagnostics } = stored;
    return { artifact, diagnostics: [], demands: diagnostics, assetPaths: Object.keys(artifact.assets ?? {}) };
  }
  logStudio("compile.cache.miss", { scope: skinId });
  const input = { definition: chatDefinition, surface: "chat", project, capabilities };
  const result = await compileOnce(identity, () =>
    clientCompiler.compileClientProject(input, runtimeOptions.digest, { owner: signal, signal }),
  );
  check();
  if (result.artifact) {
    const record: CompiledSkinRecord = {
      identity,
      source,
      artifact: result.artifact,
      diagnostics: result.demands ?? [],
    };
    await skinCompiledStorage
      .write(userId, skinId, JSON.stringify(record))
      .catch((error: unknown) => logStudio("compile.cache.write.failed", { scope: skinId, error: String(error) }));
    check();
  }
  return result;
}

/** The build stored on the device, if it was made from exactly this source and is complete. */
async function readBuild(
  userId: string,
  skinId: string,
  wanted: { identity: string; source: string; platform: string },
): Promise<CompiledSkinRecord | undefined> {
  try {
    const text = await skinCompiledStorage.read(userId, skinId);
    if (!text) return undefined;
    const record = JSON.parse(text) as CompiledSkinRecord;
    const { identity, source, artifact } = record;
    const isWanted =
      identity === wanted.identity &&
      source === wanted.source &&
      Boolean(artifact.loomUIVersion) &&
      artifact.protocolVersion === UI_PROTOCOL_VERSION &&
      artifact.definitionId === chatDefinition.id &&
      artifact.definitionVersion === chatDefinition.version &&
      artifact.surface === "chat" &&
      artifact.platform === wanted.platform &&
      artifact.project !== undefined &&
      sourceText(artifact.project) === source;
    if (!isWanted) return undefined;
    return (await runtimeOptions.digest(artifactContent(artifact))) === artifact.version ? record : undefined;
  } catch {
    return undefined;
  }
}

async function loadPreset(skinId: string, projectJson: string, signal?: AbortSignal): Promise<UICompileResult> {
  const release = await loadPresetRelease(skinId, projectJson, signal);
  const published = release.artifacts[skinSystemRuntime.capabilities.platform];
  if (!published) throw new Error("UI_PRESET_INCOMPATIBLE");
  const artifact = JSON.parse(await (await versionAssets.ensure(published, signal)).text()) as UIArtifact;
  return { artifact, diagnostics: [], assetPaths: Object.keys(artifact.assets ?? {}) };
}

/**
 * Creates a separate runtime that wears the skin, or the built-in look if there is no project. The caller resets it.
 */
export async function createSkinPreviewRuntime(
  skinId: string,
  projectJson?: string,
  signal?: AbortSignal,
): Promise<{ runtime: UIRuntime } & UICompileResult> {
  const runtime = createUIRuntime(runtimeOptions);
  if (!projectJson) return { runtime, diagnostics: [] };
  const result = await compileSkin(skinId, projectJson, true, { signal });
  if (result.artifact) await runtime.receive(result.artifact, signal);
  return { runtime, ...result };
}
