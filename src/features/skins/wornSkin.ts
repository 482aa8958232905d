import { useShallow } from "zustand/react/shallow";
import { useSkinStore, type SkinRecord, type SkinState } from "@/skins/workspace/state";

/** Which skin the account has chosen, and which one this device shows. */
export type WornSkin = { appliedId: string; revision: string; activeId: string; hasFallenBack: boolean };

const selectWornSkin = ({ workspace, retainedPresetRevision, localFallbackSkinId }: SkinState): WornSkin => ({
  appliedId: workspace.appliedSkinId,
  revision: retainedPresetRevision ?? workspace.appliedRevision,
  activeId: localFallbackSkinId ? "system" : workspace.appliedSkinId,
  hasFallenBack: localFallbackSkinId !== null,
});

export const useWornSkin = (): WornSkin => useSkinStore(useShallow(selectWornSkin));

type Candidate = Pick<SkinRecord, "id" | "revision">;

/** Whether the app already shows exactly this skin, so that there is nothing to apply. */
export const isWorn = ({ appliedId, revision, hasFallenBack }: WornSkin, skin: Candidate): boolean =>
  appliedId === skin.id && !hasFallenBack && (skin.id === "system" || revision === skin.revision);
