import { create } from "zustand";
import type { ClientStudio } from "../studio/ClientStudio";
import type { StudioConnection } from "../studio/StudioConnection";
import type { SkinRecord } from "../workspace/state";

/** A skin with the link over which the designer works on it. */
export type SkinEditor = {
  userId: string;
  skin: SkinRecord;
  /** The skin as it was before the designer began to change it; none once a new version is finished. */
  finished?: SkinRecord;
  /** The stored text of the latest draft that was sent from here. */
  draft?: string;
  /** The run that this device started last. */
  runId: string;
  pairingToken: string;
  studio: ClientStudio;
  connection: StudioConnection;
  lifetime: AbortController;
  connectionError: "" | "occupied" | "busy" | "failed";
  ready: boolean;
  everReady: boolean;
  /** Whether something has needed the link yet. It isn't opened before. */
  activated: boolean;
  connecting?: Promise<void>;
  previewing: boolean;
  previewError: string;
  activate?: () => Promise<void>;
  retry?: () => void;
  dispose?: () => void;
};

/** Editors are changed in place, so `revision` makes the screens draw again. */
export const useSkinEditors = create<{ editors: Record<string, SkinEditor>; revision: number }>()(() => ({
  editors: {},
  revision: 0,
}));

export const showEditors = () => useSkinEditors.setState(({ revision }) => ({ revision: revision + 1 }));

export const isCurrentEditor = (editor: SkinEditor) => useSkinEditors.getState().editors[editor.skin.id] === editor;
