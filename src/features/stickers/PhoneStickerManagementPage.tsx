/*
 * Shows the stickers of one being, or the user's own if the context's `beingId` is empty, and
 * leads to the pages for adding and copying. Choosing a sticker doesn't delete it at once: its id
 * goes into `removing`, which opens the confirmation, and only confirming starts the deletion.
 */
import { useState } from "react";
import { usePhoneStickerContext } from "@/conversation/stickers/PhoneStickerProvider";
import { StickerGrid } from "@/conversation/stickers/StickerGrid";
import { useTranslation } from "@/core/i18n";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { useLocalBeingStickers, useLocalPhoneStickers } from "@/data/projections/stickers";
import { ConfirmDialog } from "@/ui/sheets";
import { StickerPageFrame } from "./StickerPageFrame";
import { useStickerRoutes } from "./useStickerRoutes";

/** One set of stickers: add, copy, remove. */
export function PhoneStickerManagementPage() {
  const { t } = useTranslation();
  const { beingId, busy, deleteSticker } = usePhoneStickerContext();
  const routes = useStickerRoutes(beingId);
  const own = useLocalPhoneStickers();
  const ofBeings = useLocalBeingStickers();
  // Both lists are read in every render, because hooks can't be called conditionally; the choice
  // is made afterwards.
  const stickers = beingId ? ofBeings.filter((sticker) => sticker.beingId === beingId) : own;
  const being = useLocalBeingIdentities().find((identity) => identity.beingId === beingId);
  // `||` also replaces an empty name, which `??` would let through.
  const name = being?.beingName || t("common.being");
  // Id of the sticker awaiting confirmation; "" keeps the dialog closed.
  const [removing, setRemoving] = useState("");
  const ownHint = stickers.length > 0 ? "phone.stickers.managementHint" : "phone.stickers.emptyHint";

  return (
    <StickerPageFrame
      title={t(beingId ? "phone.beingStickers.title" : "phone.stickers.title", { count: stickers.length, name })}
      hint={t(beingId ? "phone.beingStickers.managementHint" : ownHint, { name })}
      backIcon="x"
      busy={busy}
      onBack={routes.goBack}
    >
      <StickerGrid
        managing
        stickers={stickers}
        disabled={busy}
        being={beingId !== ""}
        onAdd={() => routes.create("single")}
        onBatchAdd={() => routes.create("batch")}
        onCopy={beingId ? routes.copy : undefined}
        onSelect={setRemoving}
      />
      <ConfirmDialog
        visible={removing !== ""}
        title={t("phone.stickers.remove")}
        message={t("phone.stickers.deleteHint")}
        confirmLabel={t("phone.stickerImport.remove")}
        variant="destructive"
        confirmDisabled={busy}
        onCancel={() => setRemoving("")}
        onConfirm={() => {
          // Closes the dialog before the deletion has finished. `removing` still holds the id in
          // the next line, because setting the state only affects the next render.
          setRemoving("");
          void deleteSticker(removing);
        }}
      />
    </StickerPageFrame>
  );
}
