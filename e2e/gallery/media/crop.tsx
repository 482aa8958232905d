/*
 * Opens the avatar editor and shows what it returns: type, byte length and count of the results,
 * plus the cropped picture. Each confirmed image is recorded before a failure may be thrown, so a
 * refused attempt can be compared with its retry.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Image } from "react-native";
import type { ImageDraft } from "@/session/account/imageEdits";
import { ProductPresentationScope } from "@/slots/seam";
import { BeingAvatarEditor } from "@/ui/crop/BeingAvatarEditor";
import { ProductButton, ProductPage, ProductText } from "@/ui/kit";
import { aPicture } from "../../fixtures-data/pictures";

/** The crop editor and what it hands over. `?target=sticker`, `?empty=1` without an image, `?fail=1` refuses once. */
export default function Crop() {
  const { target, empty, fail } = useLocalSearchParams<{
    target?: "user" | "sticker";
    empty?: string;
    fail?: string;
  }>();
  const [open, setOpen] = useState(true);
  const [results, setResults] = useState<ImageDraft[]>([]);
  const [removed, setRemoved] = useState(false);
  // Built once, so rerenders while editing keep the same picture address.
  const [initialImage] = useState(() => (empty ? undefined : { uri: aPicture(1200, 800), mimeType: "image/jpeg" }));
  const last = results.at(-1);

  async function take(image: ImageDraft) {
    setResults((before) => [...before, image]);
    // `results` is the list from the render that made this function. With `fail`, the first
    // confirm sees 0 entries and throws after recording; the retry sees 1 and passes. The page
    // then has two results and says whether both are the very same object.
    if (fail && results.length === 0) throw new Error("The server is busy. Try again.");
  }
  const shared = {
    visible: open,
    initialImage: initialImage && { ...initialImage, content: new Uint8Array() },
    onClose: () => setOpen(false),
  };
  // A sticker can't be removed, so its editor calls `take` directly. The other editor may report a
  // removal, which is told apart by its `remove` key.
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="gap-3 p-6">
        <ProductButton label="Open" action={{ onPress: () => setOpen(true) }} />
        <ProductText testID="result">
          {removed ? "removed" : last ? `${last.mimeType} ${last.content.length} ${results.length}` : "nothing"}
        </ProductText>
        {results.length === 2 && <ProductText>{results[0] === last ? "the very same" : "another one"}</ProductText>}
        {last && <Image testID="cropped" source={{ uri: last.uri }} style={{ width: 256, height: 256 }} />}
      </ProductPage>
      {target === "sticker" ? (
        <BeingAvatarEditor {...shared} target="sticker" onConfirm={take} />
      ) : (
        <BeingAvatarEditor
          {...shared}
          target={target}
          onConfirm={(edit) => ("remove" in edit ? setRemoved(true) : take(edit))}
        />
      )}
    </ProductPresentationScope>
  );
}
