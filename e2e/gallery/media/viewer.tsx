/*
 * Opens the full-screen viewer over a page that prints whether it is open and which image was last
 * reported, such as "closed 2". Closing keeps that index.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { ProductPresentationScope } from "@/slots/seam";
import { ProductButton, ProductPage, ProductText } from "@/ui/kit";
import { FullscreenImageViewer } from "@/ui/media/FullscreenImageViewer";
import { aPicture } from "../../fixtures-data/pictures";

/** The full-screen viewer over a page: three images, or with `?single=1` one. */
export default function Viewer() {
  const { single } = useLocalSearchParams<{ single?: string }>();
  const [open, setOpen] = useState(true);
  const [index, setIndex] = useState(0);
  // Made once, so the addresses stay the same when a swipe updates the index. Each original is ten
  // times its preview in both directions, which keeps the 3:2 shape.
  const [images] = useState(() =>
    [20, 130, 300].map((hue) => ({
      previewURI: aPicture(240, 160, hue),
      previewWidth: 240,
      previewHeight: 160,
      originalURI: aPicture(2400, 1600, hue),
    })),
  );
  const shared = { visible: open, onClose: () => setOpen(false) };
  // With `single`, the first image's fields become props and no index is reported, so the text
  // keeps 0.
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="gap-3 p-6">
        <ProductButton label="Open" action={{ onPress: () => setOpen(true) }} />
        <ProductText testID="page">{`${open ? "open" : "closed"} ${index}`}</ProductText>
      </ProductPage>
      {single ? (
        <FullscreenImageViewer {...shared} {...images[0]!} />
      ) : (
        <FullscreenImageViewer {...shared} images={images} initialIndex={0} onIndexChange={setIndex} />
      )}
    </ProductPresentationScope>
  );
}
