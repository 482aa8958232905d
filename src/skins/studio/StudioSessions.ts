/*
 * Holds a draft for each open session, loads and compiles projects into it, and has skins drawn
 * before they are committed. An editor is created on first request from the skin that the runtime
 * has active, and can be used once its ready promise has settled, which readyEditor() and
 * getDraft() wait for. The editor's AbortController ends the session and its loading together.
 * validateAndCommit() sends the required scenes through preview() and then lets the commit run,
 * while waitForApply() follows the runtime until the skin has an outcome. Wrong options are
 * refused in the constructor.
 */
import type { UIArtifact, UIDiagnostic, UIRuntime } from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import { isRecord } from "@/core/shared/json";
import { textOfFailure } from "@/core/shared/text";
import { systemClock } from "@/platform/clock";
import type { clientCompiler, UICompileResult } from "../compiler";
import type { PreviewImage, PreviewRequest } from "../previews/renderQueue";
import { skinPreviewGallery, type PreviewScene } from "../previews/scenes";
import type { SkinProject } from "../project/format";
import {
  mcpMessage,
  PreviewOperationError,
  PreviewRenderError,
  StudioConflictError,
  studioMessages as messages,
} from "./studioErrors";

type Size = { width: number; height: number };
export type PreviewTarget = { scene: string; state?: string };
export type RenderedPreview = { request: PreviewRequest; image: PreviewImage };

export type StudioDraft = {
  project: SkinProject;
  /** None when the project doesn't compile. */
  artifact?: UIArtifact;
  diagnostics: UIDiagnostic[];
  changedPaths: string[];
  assetPaths?: string[];
};

type Keep = (sessionId: string, draft: StudioDraft, signal: AbortSignal) => Promise<void>;

type ClientStudioOptions = {
  surface?: string;
  compiler: Pick<typeof clientCompiler, "describeProjectTypes" | "locateProjectExports" | "readModuleTypes">;
  compile: (
    surface: string,
    project: SkinProject,
    lifetime: { owner: AbortSignal; signal: AbortSignal },
  ) => Promise<UICompileResult>;
  scenes: PreviewScene[];
  /** What has to be drawn before a draft counts as finished. */
  commitScenes?: PreviewTarget[];
  previewSizes: () => Size[];
  renderPreview?: (request: PreviewRequest) => Promise<PreviewImage>;
  /** Shows pictures to the user; false where there is nobody to show them to. */
  sendPreview: false | ((previews: RenderedPreview[]) => Promise<void>);
  loadProject?: (sessionId: string, signal: AbortSignal) => Promise<SkinProject | undefined>;
  persistDraft?: Keep;
  commitDraft?: Keep;
  diagnosticScope?: string;
};

/** The working draft of one session. */
export type StudioEditor = StudioDraft & {
  /** The version of the skin that the session began with. */
  base: string;
  busy: boolean;
  /** Aborted when the session ends, which also ends all work for it. */
  controller: AbortController;
  /**
   * Missing when the host has no loadProject. Awaiting it then simply goes on.
   */
  ready?: Promise<void>;
};

type Trace = Record<string, unknown>;
type CommitHooks = {
  onActivity?: (phase: string, target?: PreviewTarget) => void;
  onPreview?: (preview: RenderedPreview) => void;
  trace?: Trace;
};

const APPLY_PATIENCE_MS = 20_000;

const isSize = (value: unknown) => Number.isInteger(value) && (value as number) > 0;

/** The sessions that a studio has opened: their drafts, and the pictures and commits made of them. */
export class StudioSessions {
  readonly surface: string;
  /** Edits of all sessions run one after another. */
  mutations: Promise<unknown> = Promise.resolve();
  /** The running save of each session. Loading the session's project again has to wait for it. */
  readonly pendingSaves = new Map<string, Promise<unknown>>();
  private readonly editors = new Map<string, StudioEditor>();

  constructor(
    readonly runtime: UIRuntime,
    readonly options: ClientStudioOptions,
  ) {
    this.surface = checkOptions(runtime, options);
  }

  get diagnosticScope(): string | undefined {
    return this.options.diagnosticScope;
  }

  /**
   * The assertions hold because checkOptions() accepts only a surface that has a project.
   */
  get contract() {
    return this.runtime.definition.surfaces[this.surface]!.project!;
  }

  getEditor(sessionId: string): StudioEditor {
    if (!sessionId) throw new Error(messages.session);
    const known = this.editors.get(sessionId);
    if (known) return known;
    const artifact = this.active();
    // Without an active skin, the session starts from the contract's own source, or from an empty
    // project if there is none. When the host can load projects, this is what the editor holds
    // until load() has something better.
    const editor: StudioEditor = {
      base: artifact?.version ?? "builtin",
      project: artifact?.project ?? this.contract.source ?? { entry: "", files: {} },
      artifact,
      diagnostics: [],
      changedPaths: [],
      busy: false,
      controller: new AbortController(),
    };
    // Registered before the loading starts, so that callers who come meanwhile share this editor
    // and its ready promise instead of loading the project again.
    this.editors.set(sessionId, editor);
    if (this.options.loadProject) {
      editor.ready = this.load(sessionId, editor);
      // Avoids an unhandled rejection. The caller that opened the session gets the failure.
      editor.ready.catch(() => undefined);
    }
    return editor;
  }

  private async load(sessionId: string, editor: StudioEditor): Promise<void> {
    const { signal } = editor.controller;
    try {
      // Only the end of the save matters here. Its failure must not stop the loading.
      await this.pendingSaves.get(sessionId)?.catch(() => undefined);
      if (signal.aborted) return;
      const project = await this.options.loadProject!(sessionId, signal);
      // When there is no stored project, the editor keeps what getEditor() gave it, and ready
      // still resolves.
      if (!project || signal.aborted) return;
      const result = await this.compile(project, signal, signal);
      // The artifact is cleared first and the result spread last. If the loaded project doesn't
      // compile, the result brings diagnostics but no artifact, and the one from getEditor() would
      // otherwise stay beside a project it wasn't made from.
      if (!signal.aborted) Object.assign(editor, { artifact: undefined, project, ...result });
    } catch (failure) {
      logStudio("editor.load.failed", { scope: this.diagnosticScope, sessionId, error: textOfFailure(failure) });
      // Has to be read before discardEditor(), which aborts this same signal and would make any
      // failure look like a cancelled load. Discarding lets the next request for the session start
      // afresh.
      const wasCancelled = signal.aborted;
      this.discardEditor(sessionId, editor);
      throw new Error(wasCancelled ? messages.cancelledLoad : messages.loadFailed, { cause: failure });
    }
  }

  /** A project that can't even be read counts as one that doesn't compile. */
  async compile(project: SkinProject, owner: AbortSignal, signal: AbortSignal): Promise<UICompileResult> {
    try {
      return await this.options.compile(this.surface, project, { owner, signal });
    } catch (failure) {
      if (failure instanceof PreviewRenderError) return { diagnostics: failure.diagnostics };
      throw failure;
    }
  }

  async getDraft(sessionId: string, signal: AbortSignal): Promise<StudioDraft> {
    const editor = await this.readyEditor(sessionId, signal);
    const { project, artifact, diagnostics, changedPaths, assetPaths } = editor;
    // Leaves out the session's own state, such as its controller. The project and the lists are
    // the editor's objects, not copies, so a caller must not change them.
    return { project, artifact, diagnostics, changedPaths, assetPaths };
  }

  async readyEditor(sessionId: string, signal: AbortSignal): Promise<StudioEditor> {
    if (signal.aborted) throw new Error(messages.cancelledRead);
    const editor = this.getEditor(sessionId);
    await editor.ready;
    // Checked again because the caller may have given up, or the session may have been closed,
    // during the wait. A discarded editor must not be handed out.
    if (signal.aborted || editor.controller.signal.aborted) throw new Error(messages.cancelledRead);
    return editor;
  }

  close(sessionId: string): void {
    const editor = this.editors.get(sessionId);
    if (editor) this.discardEditor(sessionId, editor);
  }

  discardEditor(sessionId: string, editor: StudioEditor): void {
    // The id may belong to a newer editor by now, for example when the load of a closed session
    // fails late. That newer editor stays registered.
    if (this.editors.get(sessionId) === editor) this.editors.delete(sessionId);
    editor.controller.abort();
  }

  /**
   * Ends the sessions but leaves pendingSaves alone, so a session opened again under the same id
   * still waits for a save that is running.
   */
  reset(): void {
    for (const sessionId of [...this.editors.keys()]) this.close(sessionId);
  }

  active(): UIArtifact | undefined {
    const state = this.runtime.getState(this.surface);
    // A skin that is still pending wins over the current one, so a session opened in between
    // starts from the pending skin.
    return (state?.pending ?? state?.current)?.artifact;
  }

  /** Draws a picture, and once more when that fails for a reason outside the skin. */
  async preview(request: PreviewRequest): Promise<PreviewImage> {
    const { scene: sceneId, state, width, height, signal } = request;
    const viewport = width && height ? { width, height } : undefined;
    const target = { scene: sceneId, state, ...(viewport && { viewport }) };
    const { renderPreview, scenes } = this.options;
    if (!renderPreview || !this.runtime.capabilities.preview) {
      throw new PreviewOperationError(messages.previewUnavailable, target);
    }
    const scene = scenes.find(({ id }) => id === sceneId);
    if (!scene) throw new Error(messages.scene);
    if (state !== undefined && !scene.states?.some(({ id }) => id === state)) throw new Error(messages.previewState);
    // Either side may be left out, but one that is given has to be a whole number above zero: 390
    // passes, while 0 and 1.5 don't.
    if ([width, height].some((one) => one !== undefined && !isSize(one))) throw new Error(messages.size);
    if (signal?.aborted) throw new Error(messages.cancelledPreview);

    const trace = { scope: this.diagnosticScope, ...request.trace, scene: sceneId, state };
    const startedAt = systemClock.now();
    const durationMs = () => systemClock.now() - startedAt;
    logStudio("preview.requested", trace);
    // Needs no bound of its own, since the second attempt either returns or throws.
    for (let attempt = 1; ; attempt++) {
      try {
        const image = await renderPreview({ ...request, trace, surface: "chat" });
        // This lands in the catch below, which sees the abort and throws the same message. The
        // picture is dropped.
        if (signal?.aborted) throw new Error(messages.cancelledPreview);
        logStudio("preview.completed", { ...trace, durationMs: durationMs() });
        return image;
      } catch (failure) {
        const error = textOfFailure(failure);
        logStudio("preview.failed", { ...trace, durationMs: durationMs(), error });
        // The order of these checks matters. An abort wins over whatever failure it caused, and a
        // fault of the skin goes out as it is, because drawing it again wouldn't help. Anything
        // else gets a second attempt, and then becomes an operation error that names the target.
        if (signal?.aborted) throw new Error(messages.cancelledPreview);
        if (failure instanceof PreviewRenderError) throw failure;
        if (attempt === 2) throw new PreviewOperationError(failure, target);
        logStudio("preview.retry", { ...trace, error });
      }
    }
  }

  /** Commits only what can be drawn, in every required scene at every size. */
  async validateAndCommit<Outcome>(
    artifact: UIArtifact,
    commit: (artifact: UIArtifact) => Promise<Outcome>,
    signal: AbortSignal,
    { onActivity, onPreview, trace }: CommitHooks = {},
  ): Promise<Outcome> {
    const check = (message: string) => {
      if (signal.aborted) throw new Error(message);
    };
    // Without commitScenes, the first registered scene is the only one required.
    const targets = this.options.commitScenes ?? [{ scene: this.options.scenes[0]?.id ?? "" }];
    const sizes = this.previewSizes();
    // Draws one picture after another: two targets at three sizes make six. The first one that
    // fails throws, and commit() is never reached.
    for (const { scene, state } of targets) {
      for (const size of sizes) {
        check(messages.cancelledPreview);
        onActivity?.("previewing", { scene, state });
        // Pictures are needed only of pages that the gallery shows, in this device's size. All others just have to be
        // drawn without an error.
        const isSeen = scene === "root" && skinPreviewGallery.some((page) => page.state === state);
        const isTrial = !onPreview || !isSeen || size !== sizes[0];
        const request: PreviewRequest = { surface: "chat", artifact, scene, state, ...size, isTrial, signal, trace };
        const image = await this.preview(request);
        // A picture that isn't a trial implies that onPreview was given, which TypeScript follows
        // through the constant.
        if (!isTrial) onPreview({ request, image });
      }
    }
    check(messages.cancelledPreview);
    onActivity?.("publishing");
    // Checked once more because onActivity runs the caller's code, which may have aborted the
    // signal.
    check(messages.cancelledSession);
    const outcome = await commit(artifact);
    // The commit has already run here. An abort during it still rejects, but nothing in this
    // method takes the commit back.
    check(messages.cancelledSession);
    return outcome;
  }

  /** Tries twice, unless the failure is the skin's own or trying again could overwrite someone's work. */
  async retry<Outcome>(operation: () => Promise<Outcome>, signal: AbortSignal, trace?: Trace): Promise<Outcome> {
    // With a signal that is already aborted, the operation doesn't run at all, and the error after
    // the loop is thrown.
    for (let attempt = 1; !signal.aborted; attempt++) {
      try {
        // The await is needed: a promise returned without it would reject outside this try, and
        // there would be no second attempt.
        return await operation();
      } catch (failure) {
        if (signal.aborted) break;
        if (failure instanceof PreviewRenderError || failure instanceof StudioConflictError) throw failure;
        const error = textOfFailure(failure);
        logStudio("operation.retry", { scope: this.diagnosticScope, ...trace, error });
        if (attempt === 2) throw new Error(messages.environment, { cause: failure });
      }
    }
    throw new Error(messages.cancelledSession);
  }

  /**
   * Takes one to three sizes that have exactly a width and a height. One size of 390 by 844
   * passes; an empty list, a fourth size or an additional key refuses the whole list. The default
   * is the host's own list, which goes through the same check.
   */
  previewSizes(sizes: unknown = this.options.previewSizes()): Size[] {
    const isValid = (size: unknown): size is Size =>
      isRecord(size) && Object.keys(size).length === 2 && isSize(size.width) && isSize(size.height);
    if (!Array.isArray(sizes) || sizes.length < 1 || sizes.length > 3 || !sizes.every(isValid)) {
      throw new Error(messages.size);
    }
    // Fresh objects, so that later changes to the given ones have no effect here.
    return sizes.map(({ width, height }) => ({ width, height }));
  }

  /**
   * Waits until a skin has been applied or refused. A skin that has to wait, for example until its page is open, hasn't
   * failed.
   */
  waitForApply(
    version: string,
    signal: AbortSignal,
  ): Promise<{ status: "applied" } | { status: "waiting"; message: string }> {
    return new Promise((resolve, reject) => {
      // Every outcome passes through here. Otherwise the subscription, the timer and the abort
      // listener would outlive the wait.
      const leave = () => {
        stopWatching();
        systemClock.clearTimeout(timer);
        signal.removeEventListener("abort", check);
      };
      const settle = (message?: string) => {
        leave();
        resolve(message ? { status: "waiting", message } : { status: "applied" });
      };
      const fail = (message: string) => {
        leave();
        reject(new Error(message));
      };
      // Runs on changes of the runtime, on an abort and once at the start. A phase not named here
      // settles nothing, and the wait goes on.
      const check = () => {
        if (signal.aborted) return fail(messages.cancelledApply);
        const result = this.runtime.getState(this.surface)?.result;
        // Either the surface has no result, or it belongs to another version, so this skin's own
        // outcome can't be learned any more.
        if (result?.version !== version) return fail(messages.changedApply);
        if (result.phase === "applied") return settle();
        if (result.phase === "waiting_mount") return settle(messages.waitingMount);
        if (result.phase === "waiting_interaction") return settle(messages.waitingInteraction);
        if (result.phase === "rolled_back" || result.phase === "rejected") fail(mcpMessage.render(result.error));
      };
      // Running out of time resolves as waiting, not as a failure: the skin may still be applied
      // later.
      const timer = systemClock.setTimeout(() => settle(messages.waitingTimeout), APPLY_PATIENCE_MS);
      const stopWatching = this.runtime.subscribe(check);
      signal.addEventListener("abort", check);
      // Comes last because leave() needs the timer and the subscription. It catches a skin that
      // was applied before the wait began, and a signal that was already aborted, which fires no
      // further event.
      check();
    });
  }
}

/** Checks the options when the app starts, so that users never meet a wrong configuration. Returns the surface. */
function checkOptions({ definition }: UIRuntime, options: ClientStudioOptions): string {
  const fail = (message: string): never => {
    throw new Error(`UI_STUDIO_CONFIG: ${message}`);
  };
  const { compiler, scenes, commitScenes, sendPreview } = options;
  if (typeof options.previewSizes !== "function") fail("宿主须提供预览视口与验收尺寸");
  const queries = [compiler?.describeProjectTypes, compiler?.locateProjectExports, compiler?.readModuleTypes];
  if (queries.some((query) => typeof query !== "function")) fail("宿主须提供完整的编译器查询接口");
  if (Boolean(options.persistDraft) !== Boolean(options.commitDraft)) fail("持久化工程须同时提供保存与发布入口");
  if (sendPreview !== false && typeof sendPreview !== "function") fail("宿主须显式配置图片交付回调或关闭交付");

  const editable = Object.keys(definition.surfaces).filter((name) => definition.surfaces[name]!.project);
  // The surface needn't be named when exactly one can be edited.
  const surface = options.surface ?? (editable.length === 1 ? editable[0]! : "");
  if (!editable.includes(surface)) throw new Error(messages.studioConfig);
  const { exports } = definition.surfaces[surface]!.project!;
  const named = scenes.flatMap(({ components = [], states = [] }) => [
    ...components,
    ...states.flatMap((state) => state.components ?? []),
  ]);
  // Looks at own properties only, so a component called toString isn't taken for an export.
  if (!named.every((name) => Object.hasOwn(exports, name))) fail("场景组件必须引用已登记的展示导出");
  const isKnown = ({ scene, state }: PreviewTarget) =>
    scenes.some(
      ({ id, states = [] }) => id === scene && (state === undefined || states.some((one) => one.id === state)),
    );
  // An empty list is refused because validateAndCommit() would then draw nothing and commit
  // straight away. Leaving the option out is allowed and falls back to the first scene.
  if (commitScenes && (commitScenes.length === 0 || !commitScenes.every(isKnown))) {
    fail("必要预览必须引用已登记的场景与状态");
  }
  return surface;
}
