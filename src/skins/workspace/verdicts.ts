import { chatDefinition } from "@/slots/runtime";
import { isPresetSkin } from "../assets/presets";
import { skinPresentationVersion, type SkinCompatibility } from "../project/format";
import { availableSkins, useSkinStore, type RequestedEnvironment, type SkinRecord, type SkinWorkspace } from "./state";

function derivedStatus(skin: SkinRecord, madeFor: string): SkinCompatibility["status"] {
  if (isPresetSkin(skin.id)) return "valid";
  if (!madeFor) return "unverified";
  if (madeFor !== chatDefinition.version) return "outdated";
  return skin.valid ? "valid" : "invalid";
}

/** Whether each skin works. What this version of the app has found out stays valid until the skin changes. */
export function deriveVerdicts(
  workspace: SkinWorkspace,
  known: Record<string, SkinCompatibility>,
): Record<string, SkinCompatibility> {
  const verdictOf = (skin: SkinRecord): SkinCompatibility => {
    const before = known[skin.id];
    if (before?.revision === skin.revision && before.presentationVersion === chatDefinition.version) return before;
    const madeFor = skinPresentationVersion(skin.projectJson);
    return { revision: skin.revision, presentationVersion: madeFor, status: derivedStatus(skin, madeFor) };
  };
  return Object.fromEntries(availableSkins(workspace).map((skin) => [skin.id, verdictOf(skin)]));
}

export function setVerdict(skinId: string, verdict: SkinCompatibility): void {
  useSkinStore.setState(({ compatibility }) => ({ compatibility: { ...compatibility, [skinId]: verdict } }));
}

/** Records whether the applied skin works, unless the list already holds another revision of it. */
export function recordVerdict(skinId: string, status: SkinCompatibility["status"], error?: string): void {
  const { workspace } = useSkinStore.getState();
  const revision = workspace.appliedRevision;
  const isListed = availableSkins(workspace).some((skin) => skin.id === skinId && skin.revision === revision);
  if (!isListed || workspace.appliedSkinId !== skinId) return;
  setVerdict(skinId, { revision, presentationVersion: chatDefinition.version, status, ...(error && { error }) });
}

/** The versions that the server knows, followed by those that only this device knows. */
export function mergeEnvironments(
  synced: RequestedEnvironment[],
  local: RequestedEnvironment[] = [],
): RequestedEnvironment[] {
  const isSynced = (own: RequestedEnvironment) =>
    synced.some(
      (one) => one.presentationVersion === own.presentationVersion && one.compilerVersion === own.compilerVersion,
    );
  return [...synced, ...local.filter((own) => !isSynced(own))];
}
