import { useLocalSearchParams } from "expo-router";
import { useRef } from "react";
import { usePhoneStickerContext } from "@/conversation/stickers/PhoneStickerProvider";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { showFeedback } from "@/core/feedback/feedback";
import { currentSession } from "@/core/sessionGuard";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { randomUUID } from "@/platform/crypto";
import type { ImageDraft } from "@/session/account/imageEdits";
import { BeingAvatarEditor } from "@/ui/crop/BeingAvatarEditor";
import { StickerImportPage } from "./StickerImportPage";
import { useStickerRoutes } from "./useStickerRoutes";

/** Adds one sticker by way of the crop editor, or many at once. */
export function PhoneStickerCreationPage() {
  const { mode } = useLocalSearchParams<{ mode?: string }>();
  const { beingId, addSticker } = usePhoneStickerContext();
  const { goBack, stickers } = useStickerRoutes(beingId);
  const last = useRef<PhoneStickerDraft>(undefined);
  const isMounted = useIsMounted();

  /** The editor passes the same image object again while its crop is unchanged. A retry then keeps the sticker's id. */
  const add = (image: ImageDraft) => {
    if (last.current?.image !== image) last.current = { id: randomUUID(), image };
    const session = currentSession();
    return addSticker(last.current).catch((failure: Error) => {
      // While the editor is open, it shows the failure itself.
      if (!isMounted() && session.holds()) showFeedback({ kind: "error", text: failure.message });
      throw failure;
    });
  };
  if (mode === "batch") {
    return <StickerImportPage beingId={beingId} onImport={addSticker} stickers={stickers} onClose={goBack} />;
  }
  return <BeingAvatarEditor visible presentation="screen" target="sticker" onClose={goBack} onConfirm={add} />;
}
