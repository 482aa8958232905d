import { useEffect, useRef, useState } from "react";
import {
  clearBeingImagePickerRecoveryDraft,
  loadBeingImagePickerRecoveryDraft,
  saveBeingImagePickerRecoveryDraft,
} from "@/data/pickerRecovery";
import { files } from "@/platform/files";
import type { ImageDraft, ImageEdit } from "@/session/account/imageEdits";
import { useAppStore } from "@/session/store";
import type { BeingEdits } from "./beingEdits";

type ImageEditorName = "avatar" | "background";

/** What a page does before and after the system's picker opens: Android may end the app behind it. */
export interface ImageRecovery {
  /** The editor that was open when the app ended. */
  initialEditor?: ImageEditorName;
  beforeChoose(editor: ImageEditorName): Promise<void>;
  settled(): void;
}

type RecoveredPage = {
  /** "" for a new being. */
  beingId: string;
  source?: string;
  edits: BeingEdits;
  /** Restores only what the user had changed. Everything else comes from the server. */
  onRestore: (edits: BeingEdits) => void;
};

/** Brings a being's form back as it was, with the editor whose picker was open. */
export function useImageRecovery({ beingId, source, edits, onRestore }: RecoveredPage): ImageRecovery {
  const userId = useAppStore((state) => state.userId);
  const mode = beingId ? "current" : "new";
  const [initialEditor, setInitialEditor] = useState<ImageEditorName>();
  const restore = useRef(onRestore);
  useEffect(() => {
    restore.current = onRestore;
  });

  useEffect(() => {
    let shown = true;
    async function resume() {
      const draft = userId && (await loadBeingImagePickerRecoveryDraft(userId));
      if (!draft || draft.mode !== mode || draft.beingId !== beingId) return;
      const restored = await withPictures((draft.edits ?? {}) as BeingEdits);
      if (!shown) return;
      restore.current(restored);
      setInitialEditor(draft.editor);
    }
    // If the draft can't be read, the user loses a few words, but the page still works.
    resume().catch(() => undefined);
    return () => {
      shown = false;
    };
  }, [userId, mode, beingId]);

  return {
    initialEditor,
    async beforeChoose(editor) {
      if (!userId) return;
      const from = source === "phone" ? "phone" : "chat";
      const draft = { userId, mode, beingId, editor, source: from, edits: withoutBytes(edits) } as const;
      // The picker opens even if the draft wasn't stored: it is needed only if the app ends meanwhile.
      await saveBeingImagePickerRecoveryDraft(draft).catch(() => undefined);
    },
    settled: () => void clearBeingImagePickerRecoveryDraft().catch(() => undefined),
  };
}

const imageFields = ["avatar", "chatBackground"] as const;

/** The files stay on the device; their bytes are read again. */
function withoutBytes(edits: BeingEdits): object {
  const named = imageFields.map((field) => [field, edits[field] && { ...edits[field], content: undefined }]);
  return { ...edits, ...Object.fromEntries(named) };
}

async function withPictures(edits: BeingEdits): Promise<BeingEdits> {
  const [avatar, chatBackground] = await Promise.all(imageFields.map((field) => withBytes(edits[field])));
  return { ...edits, avatar, chatBackground: chatBackground as BeingEdits["chatBackground"] };
}

async function withBytes(edit: ImageEdit<ImageDraft>): Promise<ImageEdit> {
  if (!edit || "remove" in edit) return edit;
  return files.readBytes(edit.uri).then(
    (content) => ({ ...edit, content }),
    () => undefined,
  );
}
