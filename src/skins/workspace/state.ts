import { create } from "zustand";
import { chatDefinition } from "@/slots/runtime";
import type { PresetCatalogEntry } from "../assets/presets";
import type { SkinActivity, SkinConversation, SkinStream } from "../designer/conversation.types";
import type { SkinCompatibility } from "../project/format";
import { useSkinAttention } from "../SkinStudioNotice";

export type SkinRecord = {
  id: string;
  name: string;
  /** The project with the versions that it was proved to work with. */
  projectJson: string;
  /** Decimal digits. */
  revision: string;
  valid: boolean;
  updatedAt: number;
};

export type PresetSkin = SkinRecord & { release: PresetCatalogEntry };

/** "system" stands for the built-in look. */
export type SkinSelection = { appliedSkinId: string; appliedRevision: string; appliedProjectJson: string };

export type SkinWorkspace = SkinSelection & { skins: SkinRecord[]; presetSkins?: PresetSkin[] };

/** Versions under which the user has asked the designer for something. */
export type RequestedEnvironment = { presentationVersion: string; compilerVersion: string };

export type SkinState = {
  accountId?: string;
  workspace: SkinWorkspace;
  /** The earlier release of a preset that is worn because the current one failed. */
  retainedPresetRevision: string | null;
  /** Whether the account's skins have been read from this device. */
  loaded: boolean;
  restoring: boolean;
  /** The latest failure of a refresh or of putting a skin on. */
  error: string;
  seenPresentationVersion: string;
  compatibility: Record<string, SkinCompatibility>;
  requestedEnvironments: Record<string, RequestedEnvironment[]>;
  /** The skin that the failure dialog is about. */
  failureSkinId: string | null;
  failureKind: "compatibility" | "render";
  /** The skin couldn't be fetched. The skin itself may be fine, and trying again may help. */
  restoreError: boolean;
  /** The account's skin that this device doesn't show, because it failed. */
  localFallbackSkinId: string | null;
  /**
   * By skin: the conversation with the designer, the step that the designer is busy with, and the text that it is
   * writing.
   */
  conversations: Record<string, SkinConversation>;
  activities: Record<string, SkinActivity>;
  streams: Record<string, SkinStream>;
};

export const noSelection: SkinSelection = { appliedSkinId: "system", appliedRevision: "0", appliedProjectJson: "" };

export const initialSkinState = (accountId?: string): SkinState => ({
  accountId,
  workspace: { skins: [], ...noSelection },
  retainedPresetRevision: null,
  loaded: false,
  restoring: true,
  error: "",
  seenPresentationVersion: "",
  compatibility: {},
  requestedEnvironments: {},
  failureSkinId: null,
  failureKind: "compatibility",
  restoreError: false,
  localFallbackSkinId: null,
  conversations: {},
  activities: {},
  streams: {},
});

/** The signed-in account's skins, and how they work on this device. */
export const useSkinStore = create<SkinState>()(() => initialSkinState());

export const availableSkins = ({ skins, presetSkins = [] }: SkinWorkspace): (SkinRecord | PresetSkin)[] => [
  ...skins,
  ...presetSkins,
];

/**
 * Whether a skin doesn't work, or may not work, with this version of the app, and the user hasn't looked at the skins
 * since.
 */
const skinStudioNeedsAttention = (state: SkinState): boolean =>
  state.seenPresentationVersion !== chatDefinition.version &&
  (state.localFallbackSkinId !== null ||
    Object.values(state.compatibility).some(({ status }) => ["outdated", "unverified", "invalid"].includes(status)));

useSkinStore.subscribe((state) => {
  const isNeeded = skinStudioNeedsAttention(state);
  if (isNeeded !== useSkinAttention.getState().isNeeded) useSkinAttention.setState({ isNeeded });
});
