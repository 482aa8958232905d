import { isRecord, parseRecord, recordsOf } from "@/core/shared/json";
import { acquireSkinMedia } from "@/data/media/skinMedia";
import { toBase64 } from "@/platform/crypto";
import { files as deviceFiles } from "@/platform/files";
import { accessToken, session } from "@/session/state";
import { ASSET_MANIFEST } from "../compiler/paths";
import type { PreviewImage, PreviewRequest } from "../previews/renderQueue";
import type { SkinAssetManifest, SkinProject } from "../project/format";
import { mcpMessage, PreviewRenderError, StudioConflictError, studioMessages as messages } from "./studioErrors";
import type { PreviewTarget, RenderedPreview, StudioEditor, StudioSessions } from "./StudioSessions";
import type { StudioToolName, StudioToolResult, StudioTools } from "./toolContract";

export type ToolCall = {
  studio: StudioSessions;
  sessionId: string;
  /** The arguments as the studio sent them, unchecked. */
  given: Record<string, unknown>;
  signal: AbortSignal;
  trace: Record<string, unknown>;
  report: (phase: string, target?: Partial<PreviewTarget>) => void;
  /** The call ends with this editor's session. */
  follow: (editor: StudioEditor) => void;
};

type Tool = (call: ToolCall) => Promise<StudioToolResult>;
type Gives<Name extends StudioToolName> = StudioTools[Name]["gives"];

const data = (value: object): StudioToolResult => ({ content: [{ type: "text", text: JSON.stringify(value) }] });

const pictured = (
  fields: object,
  { data: bytes, mimeType, width, height }: Omit<PreviewImage, "mimeType"> & { mimeType: string },
): StudioToolResult => ({
  content: [
    { type: "text", text: JSON.stringify({ ...fields, image: { width, height } }) },
    { type: "image", data: bytes, mimeType },
  ],
});

const withPreviews = (fields: object, previews: RenderedPreview[]): StudioToolResult => {
  const sizes = previews.map(({ request, image }) => ({
    viewport: { width: request.width, height: request.height },
    image: { width: image.width, height: image.height },
  }));
  return {
    content: [
      { type: "text", text: JSON.stringify({ ...fields, imageKind: "preview", previews: sizes }) },
      ...previews.map(({ image }) => ({ type: "image" as const, data: image.data, mimeType: image.mimeType })),
    ],
  };
};

const isText = (value: unknown): value is string => typeof value === "string";

function textsOf(given: Record<string, unknown>, key: string): string[] | undefined {
  const value = given[key];
  if (value === undefined) return undefined;
  if (!Array.isArray(value) || !value.every(isText)) throw new Error(mcpMessage.types(key));
  return value;
}

async function open({ studio, sessionId, signal, follow }: ToolCall): Promise<StudioEditor> {
  const editor = await studio.readyEditor(sessionId, signal);
  follow(editor);
  return editor;
}

function fileOf({ files }: SkinProject, path: string): string {
  // For a path such as "constructor", every object has a property, but no file.
  if (!Object.hasOwn(files, path)) throw new Error(messages.noFile + path);
  return files[path]!;
}

/** Gives the project as the studio wants it, or says which of the changes can't be made. */
function changeProject(project: SkinProject, given: Record<string, unknown>) {
  const files = new Map(Object.entries(project.files));
  const changed = new Set<string>();
  const { edits, write } = given;
  const removed = textsOf(given, "remove") ?? [];
  recordsOf(edits).forEach(({ path, oldText, newText }, index) => {
    const refuse = (kind: Parameters<typeof mcpMessage.patch>[2]): never => {
      throw new Error(mcpMessage.patch(String(path), index + 1, kind));
    };
    const text = isText(path) ? files.get(path) : undefined;
    if (text === undefined) return refuse("missing");
    if (!isText(oldText) || !oldText || !isText(newText)) return refuse("invalid");
    const at = text.indexOf(oldText);
    if (at < 0) return refuse("unmatched");
    if (text.indexOf(oldText, at + 1) >= 0) return refuse("ambiguous");
    files.set(path as string, text.slice(0, at) + newText + text.slice(at + oldText.length));
    changed.add(path as string);
  });
  for (const { path, text } of recordsOf(write)) {
    if (!isText(path) || !path || !isText(text)) throw new Error(mcpMessage.types("write"));
    files.set(path, text);
    changed.add(path);
  }
  for (const path of removed) {
    if (!files.delete(path)) throw new Error(messages.noFile + path);
    changed.add(path);
  }
  if (changed.size === 0) throw new Error(messages.noChange);
  return { project: { entry: project.entry, files: Object.fromEntries(files) }, changed: [...changed] };
}

/** One edit after the other: each begins with what the one before has left. */
const editFiles: Tool = (call) => {
  const { studio } = call;
  const run = studio.mutations.then(() => edit(call));
  studio.mutations = run.catch(() => undefined);
  return run;
};

async function edit(call: ToolCall): Promise<StudioToolResult> {
  const { studio, sessionId, signal, trace, report } = call;
  const editor = await open(call);
  editor.busy = true;
  try {
    report("editing");
    const { project, changed } = changeProject(editor.project, call.given);
    const changedPaths = [...new Set([...editor.changedPaths, ...changed])];
    const compiled = await studio.compile(project, editor.controller.signal, signal);
    const draft = { artifact: undefined, assetPaths: editor.assetPaths, ...compiled, project, changedPaths };
    const { diagnostics, artifact } = draft;
    const answer = (status: Gives<"edit_files">["status"], problems = diagnostics) => ({
      status,
      diagnostics: problems,
      changedPaths,
    });

    const { persistDraft, commitDraft } = studio.options;
    // A project without its format marker can't be stored. The session keeps it, so that the next edit can mend it.
    const isStorable = diagnostics.every(({ code }) => code !== "UI_PROJECT_FORMAT");
    if (persistDraft && isStorable) await save(call, editor, () => persistDraft(sessionId, draft, signal));
    Object.assign(editor, draft);
    if (!artifact) return data(answer("compile_failed"));

    const previews: RenderedPreview[] = [];
    const onPreview = (preview: RenderedPreview) => void previews.push(preview);
    const commit = async () => {
      if (commitDraft) await save(call, editor, () => commitDraft(sessionId, draft, signal));
      else await studio.runtime.receive(artifact, signal);
    };
    try {
      await studio.validateAndCommit(artifact, commit, signal, { onActivity: report, onPreview, trace });
      if (!commitDraft) await studio.waitForApply(artifact.version, signal);
    } catch (failure) {
      if (!(failure instanceof PreviewRenderError)) throw failure;
      editor.diagnostics = failure.diagnostics;
      return withPreviews(answer("render_failed", failure.diagnostics), previews);
    }
    return withPreviews(answer("committed"), previews);
  } finally {
    editor.busy = false;
  }
}

/** After a failed save, nobody knows which version the server has, so the session loads the project again. */
async function save({ studio, sessionId, signal, trace }: ToolCall, editor: StudioEditor, work: () => Promise<void>) {
  const saving = studio.retry(work, signal, trace);
  studio.pendingSaves.set(sessionId, saving);
  try {
    await saving;
  } catch (failure) {
    studio.discardEditor(sessionId, editor);
    if (failure instanceof StudioConflictError) throw new Error(messages.conflict, { cause: failure });
    throw failure;
  } finally {
    if (studio.pendingSaves.get(sessionId) === saving) studio.pendingSaves.delete(sessionId);
  }
}

async function draw(call: ToolCall): Promise<RenderedPreview & { fields: object }> {
  const { studio, given, signal, trace, report } = call;
  const { artifact } = await open(call);
  const { scene, state, width, height } = given as Partial<PreviewRequest>;
  const isDraftBroken = !artifact && studio.options.loadProject;
  if (isDraftBroken) throw new Error("UI_INVALID_DRAFT");
  const [own] = studio.previewSizes();
  const size = { width: width ?? own!.width, height: height ?? own!.height };
  report("previewing", { scene, state });
  const request: PreviewRequest = { surface: "chat", artifact, scene: String(scene), state, ...size, signal, trace };
  return { request, image: await studio.preview(request), fields: { scene, state, ...size } };
}

function assetsOf({ files }: SkinProject): SkinAssetManifest["files"] {
  const manifest = Object.hasOwn(files, ASSET_MANIFEST) ? parseRecord(files[ASSET_MANIFEST]) : undefined;
  return isRecord(manifest?.files) ? (manifest.files as SkinAssetManifest["files"]) : {};
}

async function readImage(asset: SkinAssetManifest["files"][string], signal: AbortSignal): Promise<string> {
  const { contentRef: mediaRef, sha256: contentSha256, width, height } = asset;
  const media = { mediaRef, contentSha256, width, height };
  const lease = acquireSkinMedia({ accountId: session().userId ?? "", accessToken: accessToken(), media });
  signal.addEventListener("abort", lease.release);
  try {
    return toBase64(await deviceFiles.readBytes((await lease.promise).uri));
  } finally {
    signal.removeEventListener("abort", lease.release);
    lease.release();
  }
}

async function describe(call: ToolCall): Promise<StudioToolResult> {
  const { studio, given } = call;
  const { project } = await open(call);
  const { compiler } = studio.options;
  const { contract } = studio;
  const answer: Gives<"describe"> = {};
  const types = textsOf(given, "types");
  if (types) answer.types = await compiler.describeProjectTypes(contract.sdk, types);
  const exports = textsOf(given, "exports");
  if (exports) {
    const mode = given.references === "transitive" ? "transitive" : given.references === true;
    answer.exports = await compiler.locateProjectExports(project, exports, mode);
  }

  const offered = studio.runtime.capabilities.modules;
  const modules = new Map<string, { exports: Set<string>; paths: Set<string> }>();
  for (const asked of recordsOf(given.modules)) {
    const name = String(asked.name);
    if (!contract.dependencies.includes(name) || !offered.includes(name)) throw new Error(messages.module);
    const merged = modules.get(name) ?? { exports: new Set(), paths: new Set() };
    for (const one of textsOf(asked, "exports") ?? []) merged.exports.add(one);
    for (const one of textsOf(asked, "paths") ?? []) merged.paths.add(one);
    modules.set(name, merged);
  }
  for (const [name, { exports: names, paths }] of modules) {
    answer.modules ??= {};
    answer.modules[name] = await compiler.readModuleTypes(name, contract.typeFiles, [...paths], [...names]);
  }
  return data(answer);
}

const tools: Record<StudioToolName, Tool> = {
  async get_context(call) {
    const { studio } = call;
    const { project, artifact, diagnostics, changedPaths } = await open(call);
    const answer: Gives<"get_context"> = {
      entry: project.entry,
      files: Object.entries(project.files).map(([path, text]) => ({ path, lines: text.split("\n").length })),
      exports: Object.keys(studio.contract.exports),
      modules: studio.contract.dependencies,
      scenes: studio.options.scenes.map(({ id, title, components, states }) => ({
        id,
        title,
        components,
        states: states?.map((state) => ({ id: state.id, title: state.title })),
      })),
      sizes: studio.previewSizes(),
      valid: artifact !== undefined,
      diagnostics,
      changedPaths,
    };
    return data(answer);
  },
  async read_files(call) {
    const { project } = await open(call);
    const files = (textsOf(call.given, "paths") ?? []).map((path) => ({ path, text: fileOf(project, path) }));
    return data({ files });
  },
  edit_files: editFiles,
  describe,
  async get_preview(call) {
    const { fields, image } = await draw(call);
    return pictured(fields, image);
  },
  async send_preview(call) {
    const { sendPreview } = call.studio.options;
    if (!sendPreview) throw new Error(messages.delivery);
    const { fields, ...preview } = await draw(call);
    await call.studio.retry(() => sendPreview([preview]), call.signal, call.trace);
    const { width, height } = preview.image;
    return data({ ...fields, image: { width, height } });
  },
  async list_assets(call) {
    const { project, assetPaths = [] } = await open(call);
    const assets = Object.entries(assetsOf(project)).map(([path, { width, height }]) => ({
      path,
      width,
      height,
      used: assetPaths.includes(path),
    }));
    return data({ assets });
  },
  async read_asset(call) {
    const { project } = await open(call);
    const path = String(call.given.path);
    const assets = assetsOf(project);
    if (!Object.hasOwn(assets, path)) throw new Error(messages.noAsset + path);
    const asset = assets[path]!;
    const bytes = await readImage(asset, call.signal);
    return pictured({ path }, { data: bytes, ...asset });
  },
  // A skin's own runtime is never on screen, and the app's screen shows what the user is writing.
  async capture_screenshot() {
    throw new Error(messages.screenshot);
  },
};

export function runTool(name: string, call: ToolCall): Promise<StudioToolResult> {
  if (!Object.hasOwn(tools, name)) throw new Error(messages.tool);
  return tools[name as StudioToolName](call);
}
