/*
 * Lets the user pick another being, select some of its stickers and copy them to the being of the
 * current sticker context. An empty `sourceId` means that the list of beings is shown, any other
 * value that being's stickers. Both steps share one page, so going back from the second step only
 * clears the source, while going back from the first leaves the page.
 */
import { useNavigation } from "expo-router";
import { useState } from "react";
import { FlatList, View } from "react-native";
import { usePhoneStickerContext } from "@/conversation/stickers/PhoneStickerProvider";
import { StickerGrid } from "@/conversation/stickers/StickerGrid";
import { useTranslation } from "@/core/i18n";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { useLocalBeingStickers } from "@/data/projections/stickers";
import { SettingRow, PageFooter, PrimaryButton, ProductButton, ProductText } from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { StickerPageFrame } from "./StickerPageFrame";
import { useStickerRoutes } from "./useStickerRoutes";

/** Gives a being stickers that another one has. */
export function BeingStickerCopyPage() {
  const { t } = useTranslation();
  const { beingId, busy, copyStickers } = usePhoneStickerContext();
  const { goBack } = useStickerRoutes(beingId);
  const page = useNavigation();
  // The being that receives the stickers can't be its own source.
  const sources = useLocalBeingIdentities().filter((being) => being.beingId !== beingId);
  const [sourceId, setSourceId] = useState("");
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set());
  const stickers = useLocalBeingStickers().filter((sticker) => sticker.beingId === sourceId);
  // Counts and copies only stickers that still exist. If a and b were selected and b has since
  // disappeared from the source, the selection still holds both, but `selected` is just a.
  const selected = stickers.map(({ id }) => id).filter((id) => selection.has(id));
  // An empty source doesn't count as fully selected, although both lengths are 0.
  const allSelected = selected.length > 0 && selected.length === stickers.length;

  const choose = (id: string) => {
    setSourceId(id);
    // Without this, coming back to the same being later would bring up its old selection again.
    setSelection(new Set());
  };
  const toggle = (id: string) => {
    // React compares the state by identity, so the set is copied instead of changed in place.
    const next = new Set(selection);
    // `delete` returns false if the id wasn't selected, and only then is it added.
    if (!next.delete(id)) next.add(id);
    setSelection(next);
  };
  const copy = async () => {
    // Copying may take a while. If the user has left in the meantime, going back would close some
    // other page. After an unsuccessful copy the page stays open with its selection.
    if ((await copyStickers(sourceId, selected)) && page.isFocused()) goBack();
  };

  // Undefined if the being disappears while its stickers are shown; the hint then gets an empty
  // name.
  const source = sources.find((being) => being.beingId === sourceId);
  return (
    <StickerPageFrame
      title={t("phone.beingStickers.copyFrom")}
      hint={
        sourceId
          ? t("phone.beingStickers.selectHint", { name: source ? beingNameOf(source) : "" })
          : t(sources.length ? "phone.beingStickers.chooseSource" : "phone.beingStickers.noSources")
      }
      busy={busy}
      onBack={() => (sourceId ? choose("") : goBack())}
    >
      {sourceId ? (
        <>
          {stickers.length > 0 ? (
            <View className="items-start px-5 pt-3">
              <ProductButton
                variant="secondary"
                label={t(allSelected ? "phone.beingStickers.clearSelection" : "phone.beingStickers.selectAll")}
                action={{
                  disabled: busy,
                  // Selects the stickers listed at this moment; those that arrive later stay
                  // unselected, and the button then offers to select all again.
                  onPress: () => setSelection(new Set(allSelected ? [] : stickers.map(({ id }) => id))),
                }}
              />
            </View>
          ) : (
            <ProductText tone="muted" className="px-5 py-10 text-center">
              {t("phone.beingStickers.emptySource")}
            </ProductText>
          )}
          <View className="flex-1">
            <StickerGrid being stickers={stickers} selection={selection} disabled={busy} onSelect={toggle} />
          </View>
          <PageFooter plain className="px-5 pb-4 pt-2">
            <PrimaryButton
              label={t("phone.beingStickers.copySelected", { count: selected.length })}
              disabled={busy || selected.length === 0}
              onPress={() => void copy()}
            />
          </PageFooter>
        </>
      ) : (
        <FlatList
          data={sources}
          keyExtractor={(being) => being.beingId}
          contentContainerStyle={{ paddingHorizontal: 20, paddingVertical: 8 }}
          renderItem={({ item }) => (
            <SettingRow
              leading={<IdentityAvatar being={item} size={40} />}
              title={beingNameOf(item)}
              onPress={() => choose(item.beingId)}
            />
          )}
        />
      )}
    </StickerPageFrame>
  );
}
