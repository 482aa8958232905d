import type { UIArtifact } from "@ostrel/loom-ui";
import { parseRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { textOfFailure } from "@/core/shared/text";
import { keyValue } from "@/platform/keyValue";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { chatDefinition } from "@/slots/runtime";
import { uiRuntime } from "@/slots/seam";
import { isPresetSkin } from "../assets/presets";
import { ASSET_MANIFEST } from "../compiler/paths";
import {
  skinCompilerVersion,
  skinPresentationVersion,
  versionedSkinProject,
  type SkinAssetManifest,
} from "../project/format";
import { isTurnedOff, noteWorn, takeFreeze, turnOff, turnOn } from "./runningCode";
import { useSkinStore, type SkinSelection } from "./state";
import { recordVerdict } from "./verdicts";

/** Loaded only when needed, because most people wear the built-in look. */
const builds = () => import("../builds/compileSkin");

/** The selection that the app puts on or wears, until another takes its place. */
type Wearing = { key: string; controller: AbortController; settled: Promise<void>; stopWatching?: () => void };

let worn: Wearing | undefined;

const keyOf = ({ appliedSkinId, appliedRevision, appliedProjectJson }: SkinSelection) =>
  `${appliedSkinId}:${appliedRevision}:${skinPresentationVersion(appliedProjectJson)}`;

type Revision = Pick<SkinSelection, "appliedSkinId" | "appliedRevision">;

/**
 * `revisionName` turns off a skin that froze the app. `faultName` turns off a skin that failed, but only in this
 * version of the app: it may work in another one.
 */
const revisionName = ({ appliedSkinId, appliedRevision }: Revision) => `${appliedSkinId}:${appliedRevision}`;
const faultName = (revision: Revision) => `${revisionName(revision)}@${chatDefinition.version}/${skinCompilerVersion}`;

const snapshotKey = (skinId: string) => `skin-preset-snapshot:${skinId}`;

/** Stops putting on a skin. The app keeps its look until something else is put on. */
export function stopWearing(): void {
  worn?.stopWatching?.();
  worn?.controller.abort();
  worn = undefined;
}

/**
 * After `forget`, the skin that is worn now is put on anew when it is selected again. `forget` doesn't affect a skin
 * that has taken its place.
 */
export function wornNow(): { forget: () => void } {
  const now = worn;
  return { forget: () => void (now && (now.key = "")) };
}

/** Puts on the skin that the account has selected, unless that has been done already. */
export function wear(selection: SkinSelection): Promise<void> {
  const key = keyOf(selection);
  if (worn?.key === key) return worn.settled;
  stopWearing();
  useSkinStore.setState({
    localFallbackSkinId: null,
    failureSkinId: null,
    failureKind: "compatibility",
    restoreError: false,
  });
  const wearing: Wearing = { key, controller: new AbortController(), settled: Promise.resolve() };
  worn = wearing;
  wearing.settled = putOn(wearing, selection);
  return wearing.settled;
}

/** Returns to the built-in look. This happens at once, and nothing about it can fail. */
function showSystemLook(): void {
  uiRuntime.reset();
  noteWorn();
}

/** Called when the user chooses this skin: it gets another chance on this device. */
export function allowAgain(selection: Revision, codeVersion?: string): void {
  const revision = revisionName(selection);
  turnOn((name) => name === revision || name.startsWith(`${revision}@`) || name === codeVersion);
}

const leftName = (revision: Revision) => `left ${revisionName(revision)}`;

/** Remembers that the user has taken this skin off, because the server may not know it yet. */
export function leave(revision: Revision): void {
  if (revision.appliedSkinId !== "system") turnOff(leftName(revision));
}
export const hasLeft = (revision: Revision): boolean => isTurnedOff(leftName(revision));
export const forgetLeaving = (): void => turnOn((name) => name.startsWith("left "));

/** Takes off a skin that broke in use. It stays off on this device, and the user is told this once. */
export function takeOffBroken(error?: string): void {
  const { workspace } = useSkinStore.getState();
  const { appliedSkinId: skinId } = workspace;
  if (skinId !== "system") {
    turnOff(faultName(workspace));
    useSkinStore.setState({ failureSkinId: skinId, localFallbackSkinId: skinId, failureKind: "render" });
    recordVerdict(skinId, "invalid", error);
  }
  showSystemLook();
}

/**
 * Keeps the built-in look on if this skin has failed on this device before. Tells the user only about a freeze that
 * they haven't heard of.
 */
function staysOff(selection: SkinSelection): boolean {
  const revision = revisionName(selection);
  const hasBroken = isTurnedOff(faultName(selection));
  if (!hasBroken && !isTurnedOff(revision)) return false;
  const { appliedSkinId: skinId } = selection;
  showSystemLook();
  if (hasBroken) recordVerdict(skinId, "invalid");
  useSkinStore.setState({
    retainedPresetRevision: null,
    localFallbackSkinId: skinId,
    failureKind: "render",
    failureSkinId: takeFreeze(revision) ? skinId : null,
  });
  return true;
}

async function putOn(wearing: Wearing, selection: SkinSelection): Promise<void> {
  const { appliedSkinId: skinId, appliedProjectJson: projectJson } = selection;
  const { signal } = wearing.controller;
  if (skinId === "system" || !projectJson) {
    useSkinStore.setState({ retainedPresetRevision: null });
    showSystemLook();
    return;
  }
  if (staysOff(selection)) return;
  let isHandedOver = false;
  try {
    if (hasReplacedImages(projectJson)) uiRuntime.reset();
    const { compileSkin } = await builds();
    const { artifact, diagnostics, assetPaths } = await compileSkin(skinId, projectJson, true, { signal });
    if (signal.aborted) return;
    if (!artifact) {
      turnOff(faultName(selection));
      recordVerdict(skinId, "invalid", diagnostics.map(({ message }) => message).join("\n"));
      showSystemLook();
      useSkinStore.setState({ failureSkinId: skinId, localFallbackSkinId: skinId, failureKind: "compatibility" });
      return;
    }
    isHandedOver = true;
    noteWorn([revisionName(selection), artifact.version]);
    await uiRuntime.receive(artifact, signal);
    if (signal.aborted || useSkinStore.getState().localFallbackSkinId !== null) return;
    recordVerdict(skinId, "valid");
    useSkinStore.setState({ retainedPresetRevision: null });
    if (isPresetSkin(skinId)) onceDrawn(wearing, artifact, () => keepAsLastGood(selection));
    else onceDrawn(wearing, artifact, () => certify(selection, artifact, assetPaths), { online: true });
  } catch (failure) {
    if (signal.aborted) return;
    await recover(wearing, selection, { failure, isHandedOver });
  }
}

/** Whether the look on screen shows an image that the project now holds in another version. */
function hasReplacedImages(projectJson: string): boolean {
  const shown = uiRuntime.getState("chat")?.current?.artifact.assets;
  if (!shown) return false;
  const files = parseRecord(projectJson)?.files as JsonRecord | undefined;
  const manifest = parseRecord(textOf(files?.[ASSET_MANIFEST])) as Partial<SkinAssetManifest> | undefined;
  return Object.entries(shown).some(([path, { sha256 }]) => manifest?.files?.[path]?.sha256 !== sha256);
}

/** Calls `then` once a page has drawn the skin: only then is it certain that the skin works. */
function onceDrawn(wearing: Wearing, { version }: UIArtifact, then: () => void, { online = false } = {}): void {
  const check = () => {
    const result = uiRuntime.getState("chat")?.result;
    if (result?.phase !== "applied" || result.activeVersion !== version) return;
    if (online && useAppStore.getState().authPhase !== "authenticated") return;
    wearing.stopWatching?.();
    then();
  };
  const stops = [uiRuntime.subscribe(check), useAppStore.subscribe(check)];
  wearing.stopWatching = () => stops.forEach((stop) => stop());
  check();
}

function keepAsLastGood({ appliedSkinId, appliedRevision, appliedProjectJson }: SkinSelection): void {
  const snapshot = { revision: appliedRevision, projectJson: appliedProjectJson };
  void keyValue.set(snapshotKey(appliedSkinId), JSON.stringify(snapshot)).catch(() => undefined);
}

/** Tells the server that the skin works with this version of the app, and sends the project in the form that works. */
function certify(selection: SkinSelection, { project }: UIArtifact, assetPaths?: string[]): void {
  if (!project) return;
  const projectJson = versionedSkinProject(project, chatDefinition.version, assetPaths);
  const proved = parseRecord(projectJson);
  const stored = parseRecord(selection.appliedProjectJson);
  const versions = ["presentationVersion", "compilerVersion", "loomUIVersion"];
  if (versions.every((name) => proved?.[name] === stored?.[name])) return;
  const { appliedSkinId: skinId, appliedRevision } = selection;
  const request = { skinId, revision: BigInt(appliedRevision), projectJson, appliedSnapshot: true };
  void serverClient()
    .certifySkinCompatibility(request)
    .catch(() => undefined);
}

/** Whether a skin's files couldn't be fetched: the skin itself may be fine. */
const isUnreachable = (failure: unknown) => /^(skin_media_|ASSET_|setting_|UI_CANCELLED)/.test(textOfFailure(failure));

async function recover(
  wearing: Wearing,
  selection: SkinSelection,
  { failure, isHandedOver }: { failure: unknown; isHandedOver: boolean },
): Promise<void> {
  const { appliedSkinId: skinId, appliedProjectJson } = selection;
  const error = textOfFailure(failure);
  if (isPresetSkin(skinId)) {
    const retained = await wearLastGood(wearing, skinId, appliedProjectJson).catch(() => undefined);
    if (wearing.controller.signal.aborted) return;
    if (retained) {
      wearing.key = "";
      const none = { localFallbackSkinId: null, failureSkinId: null };
      useSkinStore.setState({ error, restoreError: true, retainedPresetRevision: retained, ...none });
      return;
    }
  }
  const isBroken = isHandedOver && !isUnreachable(failure);
  wearing.key = "";
  showSystemLook();
  if (isBroken) turnOff(faultName(selection));
  recordVerdict(skinId, isBroken ? "invalid" : "error", error);
  useSkinStore.setState({
    error,
    retainedPresetRevision: null,
    localFallbackSkinId: skinId,
    failureKind: "render",
    failureSkinId: isBroken ? skinId : null,
    restoreError: !isBroken,
  });
}

/** Puts on the release of a preset that worked last, and gives its revision. */
async function wearLastGood(wearing: Wearing, skinId: string, failedProject: string): Promise<string | undefined> {
  const { signal } = wearing.controller;
  const snapshot = parseRecord(await keyValue.get(snapshotKey(skinId)));
  const projectJson = textOf(snapshot?.projectJson);
  if (!projectJson || projectJson === failedProject) return undefined;
  const { compileSkin } = await builds();
  const { artifact } = await compileSkin(skinId, projectJson, true, { signal });
  const revision = textOf(snapshot?.revision);
  const earlier = revisionName({ appliedSkinId: skinId, appliedRevision: revision });
  if (!artifact || signal.aborted || isTurnedOff(earlier)) return undefined;
  noteWorn([earlier, artifact.version]);
  await uiRuntime.receive(artifact, signal);
  return revision;
}
