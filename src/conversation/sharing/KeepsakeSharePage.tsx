/*
 * Lays out a shared page: an optional background, the messages in the answer's order, and a logo
 * line at the bottom. The page keeps its full layout size and is only scaled for drawing. It
 * reports the full size through onSize and calls onLoaded once its pictures have loaded, or
 * onFailed if one fails. Pictures register with the loads provided here, so one has to use
 * PagePicture or usePictureLoad to be waited for.
 */
import { useState, type Ref } from "react";
import { View, type HostInstance } from "react-native";
import { useBeingSurface } from "@/conversation/background";
import { useBubbleSkin } from "@/conversation/messages";
import { isAssistant } from "@/core/assistant";
import type { KeepsakeMaterial, PrepareKeepsakeShareResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { BeingIdentity } from "@/data/projections/chats";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { resizeMethodFor } from "@/ui/media/pixels";
import { scaled, type Size } from "@/ui/media/placement";
import { ChatSurfaceProvider } from "@/ui/surface";
import { KeepsakeShareAvatar, KeepsakeShareMessage } from "./KeepsakeShareMessage";
import { PagePicture, PictureLoadsProvider, usePictureLoads } from "./pictureLoads";
import { PAGE_IMAGE_WIDTH, type KeepsakeShareMedia } from "./shareMedia";

export type SharedContent = { answer: PrepareKeepsakeShareResponse; media: KeepsakeShareMedia };

type KeepsakeSharePageProps = {
  ref: Ref<HostInstance>;
  beingId: string;
  being: BeingIdentity | undefined;
  content: SharedContent;
  width: number;
  /** Long pages are drawn smaller while their picture is taken, or it wouldn't fit into the phone's memory. */
  scale: number;
  /**
   * Gets the unscaled size, also when scale is below 1.
   */
  onSize: (size: Size) => void;
  onLoaded: () => void;
  onFailed: () => void;
};

/** The page that becomes a picture: messages as their conversation shows them, one after the other. */
export function KeepsakeSharePage(props: KeepsakeSharePageProps) {
  const { beingId, being, content, width, scale } = props;
  const { answer, media } = content;
  const { colors } = useTheme();
  const skin = useBubbleSkin(beingId);
  const { transparency } = useBeingSurface(being);
  const loads = usePictureLoads(props);
  // 0 until the first layout; so long, the outer view's height is left open.
  const [height, setHeight] = useState(0);
  // Transforms don't change layout, so the outer view has to take on the reduced size itself. A
  // page of 390 x 2000 at scale 0.5 sits in a box of 195 x 1000, with its content shrunk towards
  // the top left corner. collapsable is off so that a native view exists behind the ref when the
  // picture is taken.
  return (
    <PictureLoadsProvider value={loads}>
      <View
        ref={props.ref}
        collapsable={false}
        pointerEvents="none"
        style={{
          width: width * scale,
          height: height ? height * scale : undefined,
          overflow: "hidden",
          backgroundColor: colors.surface,
        }}
      >
        <View
          style={{ width, padding: 18, paddingTop: 24, gap: 20, transformOrigin: "top left", transform: [{ scale }] }}
          onLayout={({ nativeEvent: { layout } }) => {
            // Layout is measured before the transform, so a new scale alone leaves this height as
            // it is and can't start a loop of size changes.
            setHeight(layout.height);
            props.onSize({ width, height: layout.height });
          }}
        >
          {media.background && <Wallpaper {...media.background} page={{ width, height }} />}
          <ChatSurfaceProvider enabled={media.background !== undefined} transparency={transparency}>
            {answer.materials.map((material, index) => (
              <KeepsakeShareMessage
                key={index}
                material={material}
                skin={skin}
                avatar={
                  <KeepsakeShareAvatar
                    uri={material.role === "user" ? media.userAvatar : media.beingAvatar}
                    material={material}
                    beingId={beingId}
                    symbol={being?.avatarSymbol ?? ""}
                    brand={isAssistant(being)}
                  />
                }
                images={<MessageImages content={content} index={index} material={material} />}
              />
            ))}
          </ChatSurfaceProvider>
          <View className="flex-row items-center justify-center gap-1.5 pt-1">
            <OstrelLogo size={14} />
            <Text allowFontScaling={false} className="font-geist-medium text-[11px] text-ostrel-muted">
              Ostrel
            </Text>
          </View>
        </View>
      </View>
    </PictureLoadsProvider>
  );
}

type MessageImagesProps = { content: SharedContent; index: number; material: KeepsakeMaterial };

function MessageImages({ content: { answer, media }, index, material }: MessageImagesProps) {
  // The answer's images run parallel to its materials, so the message's index finds its
  // attachments. An attachment whose id has no entry in media.images is left out.
  const images = answer.images[index]?.attachments.flatMap(({ id }) => media.images.get(id) ?? []) ?? [];
  if (images.length === 0) return null;
  return (
    <View style={{ gap: 8, marginTop: material.text ? 8 : 0 }}>
      {images.map(({ uri, size }, place) => (
        <PagePicture
          key={place}
          source={{ uri }}
          resizeMethod={resizeMethodFor(size, scaled(size, PAGE_IMAGE_WIDTH / size.width))}
          resizeMode="cover"
          style={{ width: PAGE_IMAGE_WIDTH, maxWidth: "100%", aspectRatio: size.width / size.height, borderRadius: 14 }}
        />
      ))}
    </View>
  );
}

type WallpaperProps = NonNullable<KeepsakeShareMedia["background"]> & { page: Size };

/** Repeats the background over the whole page. Every other copy is upside down, so that the edges match. */
function Wallpaper({ source, size, page }: WallpaperProps) {
  const { colors } = useTheme();
  // The height of one copy at the page's width. A picture of 1080 x 1920 on a page 390 wide is
  // 693.3 high, so a page 1500 high needs 3 copies: the second is flipped and the third is cut off
  // at the page's end.
  const height = (page.width * size.height) / size.width;
  // One copy is drawn even while the page's height is still 0, so the background counts as a
  // pending picture from the first render.
  const count = Math.max(1, Math.ceil(page.height / height));
  return (
    <View style={{ position: "absolute", top: 0, left: 0, width: page.width, height: page.height, overflow: "hidden" }}>
      {Array.from({ length: count }, (_, index) => (
        <PagePicture
          key={index}
          source={source}
          resizeMethod={resizeMethodFor(size, { width: page.width, height })}
          resizeMode="cover"
          style={{ width: page.width, height, transform: [{ scaleY: index % 2 ? -1 : 1 }] }}
        />
      ))}
      <View
        style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0, backgroundColor: colors.mediaScrim }}
      />
    </View>
  );
}
