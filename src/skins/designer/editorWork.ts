/*
 * Moves a skin between the server and the studio: loads its project, saves drafts, certifies and
 * publishes finished versions, goes back to the last one after a stop, and uploads pictures. Saves
 * go through saveDraft, which sends the revision that the editor holds and reloads the skin after
 * a failure, to tell a lost answer from somebody else's change. The functions share the editor and
 * change it in place: `skin` is the base of the next save, while `draft` and `finished` decide
 * what a stopped run may undo.
 */
import { LOOM_UI_VERSION, type UIArtifact, type UIDiagnostic } from "@ostrel/loom-ui";
import { textOfFailure } from "@/core/shared/text";
import { fromBase64 } from "@/platform/crypto";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { chatDefinition } from "@/slots/runtime";
import { compileSkin } from "../builds/compileSkin";
import { getPreviewSizes, previewScenes } from "../previews/scenes";
import {
  parseSkinProject,
  serializeSkinProject,
  skinCompilerVersion,
  skinPresentationVersion,
  versionedSkinProject,
  type SkinProject,
} from "../project/format";
import { diagnosticsText, PreviewRenderError, StudioConflictError } from "../studio/studioErrors";
import type { RenderedPreview, StudioDraft } from "../studio/StudioSessions";
import { skinFromProto } from "../workspace/client";
import { useSkinStore, type SkinRecord } from "../workspace/state";
import { setVerdict } from "../workspace/verdicts";
import { publishSkinDraft, refreshSkins } from "../workspace/workspace";
import { refreshSkinConversation } from "./conversations";
import { isCurrentEditor, showEditors, type SkinEditor } from "./editorStore";

const cancelled = () => new Error("UI_CANCELLED");
const ignore = () => undefined;

function check(signal: AbortSignal): void {
  if (signal.aborted) throw cancelled();
}

/** The server's copy, as long as the editor's user is the signed-in one. */
async function loadSkin(editor: SkinEditor, signal: AbortSignal): Promise<SkinRecord | undefined> {
  // The refresh takes time in which the user may have signed out or switched, so both checks come
  // after it; otherwise another account's skin list would be searched.
  await refreshSkins();
  if (signal.aborted || useAppStore.getState().userId !== editor.userId) throw cancelled();
  return useSkinStore.getState().workspace.skins.find(({ id }) => id === editor.skin.id);
}

export async function loadEditedProject(editor: SkinEditor, signal: AbortSignal): Promise<SkinProject> {
  const skin = await loadSkin(editor, signal);
  if (!skin || signal.aborted) throw new Error("UI_LOAD_FAILED");
  // The next save sends this skin's revision, so it must be the one whose project is handed out
  // here.
  editor.skin = skin;
  return parseSkinProject(skin.projectJson, "repair");
}

/**
 * The order of the files doesn't matter. Equal counts alone aren't enough: with a and b against a
 * and c, the lookup of b fails.
 */
function isSameProject(one: SkinProject, other: SkinProject): boolean {
  const paths = Object.keys(one.files);
  return (
    one.entry === other.entry &&
    paths.length === Object.keys(other.files).length &&
    paths.every((path) => Object.hasOwn(other.files, path) && one.files[path] === other.files[path])
  );
}

/** Whether a save has arrived although its answer was lost. */
function hasLanded(skin: SkinRecord, expected: string, project: SkinProject, version: string): boolean {
  // With "7" expected, a stored 7 or 8 can be this save, but 9 can't, even if its files are the
  // same.
  const isNext = [BigInt(expected), BigInt(expected) + 1n].includes(BigInt(skin.revision));
  const stored = skin.projectJson;
  return (
    isNext && skinPresentationVersion(stored) === version && isSameProject(parseSkinProject(stored, "repair"), project)
  );
}

/**
 * Only `projectJson` and `valid` are sent; `project` and `version` serve to recognize the save on
 * the server afterwards.
 */
type Save = { project: SkinProject; projectJson: string; version: string; valid: boolean };

/** Saves once, even if the answer gets lost, and never overwrites anyone else's work. */
async function saveDraft(editor: SkinEditor, save: Save, signal: AbortSignal): Promise<SkinRecord> {
  // Read once, before the loop: the editor's skin may be replaced while a request is under way,
  // and a second attempt must still name the revision that this work was based on.
  const expected = editor.skin.revision;
  const { project, projectJson, version, valid } = save;
  for (let attempt = 1; ; attempt++) {
    check(signal);
    try {
      const { pairingToken, skin } = editor;
      const request = { skinId: skin.id, projectJson, expectedRevision: BigInt(expected), valid, pairingToken };
      return skinFromProto(await serverClient().saveSkinDraft(request, { signal }));
    } catch (failure) {
      check(signal);
      // The order of these steps matters. A save that landed has usually raised the revision, so
      // it must be recognized before a different revision counts as a conflict. The editor takes
      // over the stored skin even on a conflict, so that a later save starts from it. Only an
      // unchanged revision leads to a second attempt, and a second failure is passed on.
      const stored = await loadSkin(editor, signal);
      if (stored && hasLanded(stored, expected, project, version)) return stored;
      if (stored && isCurrentEditor(editor)) editor.skin = stored;
      if (stored && stored.revision !== expected) throw new StudioConflictError();
      if (!stored || attempt === 2) throw failure;
    }
  }
}

/**
 * Drafts are stored with an empty presentation version, so one that compiles is valid but still
 * not finished.
 */
const isFinished = ({ valid, projectJson }: SkinRecord) => valid && skinPresentationVersion(projectJson) !== "";

/** Stores a draft on the server, without checking whether it works. */
export async function persistDraft(editor: SkinEditor, draft: StudioDraft, signal: AbortSignal): Promise<void> {
  const { artifact, assetPaths, diagnostics } = draft;
  // A separate copy in its serialized form: changes to the draft during the save can't affect what
  // hasLanded compares.
  const project = JSON.parse(serializeSkinProject(draft.project)) as SkinProject;
  const projectJson = versionedSkinProject(project, "", assetPaths);
  const valid = artifact !== undefined;
  // Has to run before `draft` is replaced below, because it compares the stored text with the
  // previous draft. In a series of drafts from here, the first one remembers the finished skin and
  // the later ones leave it alone.
  if (isFinished(editor.skin)) editor.finished = editor.skin;
  // Another device has changed the last draft: going back to the finished version would lose that work.
  else if (editor.skin.projectJson !== editor.draft) editor.finished = undefined;
  // Set before the request, so that restoreFinished recognizes this draft as its own even if the
  // run is stopped before the answer arrives.
  editor.draft = projectJson;
  const saved = await saveDraft(editor, { project, projectJson, version: "", valid }, signal);
  check(signal);
  editor.skin = saved;
  if (!isCurrentEditor(editor)) return;
  setVerdict(saved.id, {
    revision: saved.revision,
    presentationVersion: "",
    status: valid ? "unverified" : "invalid",
    error: diagnosticsText(diagnostics),
  });
  // The draft is already stored, so the list may catch up later and a failure to do so doesn't
  // count.
  void refreshSkins().catch(ignore);
}

/**
 * The stored skin, if this project was already saved and only publishing it failed. Undefined if the skin has changed
 * since, so that it has to be saved again.
 */
async function savedBefore(editor: SkinEditor, projectJson: string, signal: AbortSignal) {
  const { skin } = editor;
  if (!skin.valid || skin.projectJson !== projectJson) return undefined;
  // A failed load only means that the skin is saved again. That holds for a cancelled one too, as
  // saveDraft checks the signal before it sends anything.
  const stored = await loadSkin(editor, signal).catch(ignore);
  return stored?.revision === skin.revision ? stored : undefined;
}

async function certify(editor: SkinEditor, project: SkinProject, artifact: UIArtifact, signal: AbortSignal) {
  const { version } = chatDefinition;
  // The project is about to be stamped with the current version, which an artifact built for
  // another one wouldn't bear out.
  if (artifact.definitionVersion !== version) throw new Error("UI_ARTIFACT_VERSION");
  const projectJson = versionedSkinProject(project, version, Object.keys(artifact.assets ?? {}));
  const saved =
    (await savedBefore(editor, projectJson, signal)) ??
    (await saveDraft(editor, { project, projectJson, version, valid: true }, signal));
  if (signal.aborted || !isCurrentEditor(editor)) throw cancelled();
  editor.skin = saved;
  // Publishing names the exact revision just saved. If it fails, `finished` stays, and the next
  // call finds the same text through savedBefore and only publishes.
  await publishSkinDraft(saved.id, saved.revision, editor.pairingToken, signal);
  editor.finished = undefined;
}

/** Called when a run was stopped: restores the last finished version, because a half-finished skin can't be worn. */
export async function restoreFinished(editor: SkinEditor, attempts = 3): Promise<void> {
  const { finished, lifetime } = editor;
  // The run's own signal may already be aborted, so this work hangs on the editor's lifetime.
  const { signal } = lifetime;
  const stored = finished && (await loadSkin(editor, signal));
  // Without a finished version nothing is loaded, and a stored skin that is finished needs no
  // restoring.
  if (!stored || isFinished(stored)) return;
  editor.skin = stored;
  // Another device has changed the skin since: its work stays.
  if (stored.projectJson !== editor.draft) return;
  const { projectJson } = finished;
  const project = parseSkinProject(projectJson, "repair");
  const version = skinPresentationVersion(projectJson);
  try {
    // The old text is saved as a new revision on top of the draft, with its own presentation
    // version, so it counts as finished again.
    editor.skin = await saveDraft(editor, { project, projectJson, version, valid: true }, signal);
  } catch (failure) {
    // This conflict means that the run's last save has only now reached the server: try again.
    if (!(failure instanceof StudioConflictError) || attempts === 1) throw failure;
    // Starts over with a fresh load, which again leaves the skin alone if its text isn't this
    // device's draft. With the default of 3, the third conflict is thrown.
    return restoreFinished(editor, attempts - 1);
  }
  await publishSkinDraft(editor.skin.id, editor.skin.revision, editor.pairingToken, signal);
  editor.finished = undefined;
}

export async function commitDraft(editor: SkinEditor, draft: StudioDraft, signal: AbortSignal): Promise<void> {
  const { project, artifact } = draft;
  if (!artifact || signal.aborted || !isCurrentEditor(editor)) throw cancelled();
  Object.assign(editor, { previewing: true, previewError: "" });
  showEditors();
  try {
    await certify(editor, project, artifact, signal);
  } catch (failure) {
    // The text is for the screens, while the caller still gets the failure itself.
    editor.previewError = textOfFailure(failure);
    throw failure;
  } finally {
    editor.previewing = false;
    if (isCurrentEditor(editor)) showEditors();
  }
}

/** Shows the user one picture in the conversation: the one in the size of their own screen, if there is one. */
export async function sendPreview(editor: SkinEditor, previews: RenderedPreview[]): Promise<void> {
  // The first size is taken as that of the user's screen. The list of pictures must not be empty,
  // since its first one is the fallback.
  const [own] = getPreviewSizes();
  const isOwn = ({ request }: RenderedPreview) => request.width === own!.width && request.height === own!.height;
  const { request, image } = previews.find(isOwn) ?? previews[0]!;
  const { signal } = request;
  const { id: skinId, revision } = editor.skin;
  // An empty run id counts as none; then the latest item in the conversation provides it.
  const runId = editor.runId || (useSkinStore.getState().conversations[skinId]?.items.at(-1)?.runId ?? "");
  const scene = previewScenes.find(({ id }) => id === request.scene);
  const state = scene?.states?.find(({ id }) => id === request.state);
  // The title shows the requested size, whereas `width` and `height` below are those of the
  // finished image. Without a state, a 390 by 844 request gives the scene's title followed by "390
  // × 844".
  const size = `${request.width} × ${request.height}`;
  const preview = {
    sceneId: request.scene,
    stateId: request.state ?? "",
    title: [scene?.title, state?.title, size].filter(Boolean).join(" · "),
    width: image.width,
    height: image.height,
    image: { mimeType: image.mimeType, content: fromBase64(image.data) },
  };
  const { pairingToken } = editor;
  const upload = { skinId, runId, revision: BigInt(revision), pairingToken, previews: [preview] };
  await serverClient().saveSkinPreview(upload, { signal });
  if (!signal?.aborted) await refreshSkinConversation(skinId).catch(ignore);
}

/** Makes sure that the stored skin works with this version of the app, before anybody builds on it. */
export async function prepareEditor(editor: SkinEditor): Promise<UIDiagnostic[]> {
  const { signal } = editor.lifetime;
  const skin = await loadSkin(editor, signal);
  if (!skin || signal.aborted) throw new Error("UI_LOAD_FAILED");
  editor.skin = skin;
  const { id: skinId, revision, projectJson } = skin;
  const { artifact, diagnostics } = await compileSkin(skinId, projectJson, true, { owner: signal, signal });
  const stored = JSON.parse(projectJson) as SkinProject & { compilerVersion?: string };
  const { version } = chatDefinition;
  const isDrawn =
    skinPresentationVersion(projectJson) === version &&
    skin.valid &&
    useSkinStore.getState().compatibility[skinId]?.status !== "invalid";
  // Stops here if nothing compiled, so that the diagnostics say why, or if the skin was drawn for
  // this version and built with this compiler.
  if (!artifact?.project || (isDrawn && stored.compilerVersion === skinCompilerVersion)) return diagnostics;

  const { project } = artifact;
  const prove = async () => {
    // If compiling changed the files, they have to be saved and published as a new version. If
    // not, the stored revision is only certified, and the editor's copy keeps its revision number.
    if (!isSameProject(stored, project)) return certify(editor, project, artifact, signal);
    const proved = versionedSkinProject(project, version, Object.keys(artifact.assets ?? {}));
    const request = { skinId, revision: BigInt(revision), projectJson: proved, appliedSnapshot: false };
    await serverClient().certifySkinCompatibility(request, { signal });
    editor.skin = { ...skin, valid: true, projectJson: proved };
  };
  try {
    // If only the compiler is new, the skin just has to compile: it has been drawn before, into the same slots.
    if (isDrawn) await prove();
    else await editor.studio.validateAndCommit(artifact, prove, signal);
    return diagnostics;
  } catch (failure) {
    // A skin that can't be drawn is a result, not a broken link: pair reports these diagnostics
    // and still makes the editor ready. Other failures end the pairing.
    if (failure instanceof PreviewRenderError) return failure.diagnostics;
    throw failure;
  }
}

/**
 * Sent by pair along with the diagnostics; the presentation version is the same one that
 * prepareEditor compares with.
 */
export const preparedVersions = () => ({
  presentationVersion: chatDefinition.version,
  loomUiVersion: LOOM_UI_VERSION,
  compilerVersion: skinCompilerVersion,
});
