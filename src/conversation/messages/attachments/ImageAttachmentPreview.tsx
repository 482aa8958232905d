/*
 * Shows an image attachment inside a message and lets a press open it full screen.
 * `useAttachmentImage` keeps track of the current source; from its state come `shown` for the
 * message and `full` for the viewer, each a device address or the server's address with the access
 * token in a header. Loading results flow back: a loaded picture reports its size and a broken one
 * asks for the next source, which leads to a new render.
 */
import { Image, type ImageStyle } from "expo-image";
import { useContext, useState, type ReactNode } from "react";
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View, type StyleProp } from "react-native";
import { useTranslation } from "@/core/i18n";
import { attachmentAddress } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { useAccessToken } from "@/session/state";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { FullscreenImageViewer } from "@/ui/media/FullscreenImageViewer";
import { useImageSource } from "@/ui/media/useImageSource";
import { imageBox } from "./attachmentImage";
import { MessageImageLongPressContext } from "./imageLongPress";
import { useAttachmentImage } from "./useAttachmentImage";

type ImageAttachmentPreviewProps = {
  attachment: ChatAttachment;
  previewStyle?: StyleProp<ImageStyle>;
  /** Replaces the pressable around the image. `open` is absent while there is no image to open. */
  renderTrigger?: (image: ReactNode, open?: () => void) => ReactNode;
};

type Source = { uri: string; headers?: Record<string, string> };

export function ImageAttachmentPreview(props: ImageAttachmentPreviewProps) {
  const { attachment, previewStyle, renderTrigger } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { width: windowWidth } = useWindowDimensions();
  const onLongPress = useContext(MessageImageLongPressContext);
  // Holds the wish to see the viewer. The viewer is visible only while there is also a source to
  // show.
  const [open, setOpen] = useState(false);
  // Read here instead of passed as a prop, because skins can see the props of elements that they receive.
  const accessToken = useAccessToken();
  const image = useAttachmentImage(attachment, accessToken);

  // Needs the token as well as the flag: without a token there is no source, and the placeholder
  // stays.
  const remote: Source | undefined =
    image.remote && accessToken
      ? { uri: attachmentAddress(attachment), headers: { Authorization: `Bearer ${accessToken}` } }
      : undefined;
  // The order matters: a final failure outranks any address, and a preview on the device outranks
  // the server.
  const shown: Source | undefined = image.failed ? undefined : image.preview ? { uri: image.preview } : remote;
  // Doesn't look at `failed`, which does no harm because the viewer is hidden while `shown` is
  // undefined.
  const full: Source | undefined = image.full ? { uri: image.full } : remote;
  // Hooks have to run on each render, so this one is called with an empty address when there is no
  // source.
  const source = useImageSource(shown?.uri ?? "", shown?.headers);

  // Until a size is known the box is computed from 240 by 150; `onLoad` then supplies the real
  // proportions. In the placeholder, the spinner means that a file on the device is still being
  // sought, and the icon that the device has none.
  const picture = shown ? (
    <Image
      source={source}
      contentFit="contain"
      onLoad={({ source: { width, height } }) => image.measured({ width, height })}
      onError={image.tryNext}
      style={[styles.image, imageBox(image.size, windowWidth), { backgroundColor: colors.soft }, previewStyle]}
    />
  ) : (
    <View style={[styles.image, styles.placeholder, { backgroundColor: colors.surfaceRaised }, previewStyle]}>
      {image.remote ? (
        <PresentationIcon name="image" size={28} color={colors.muted} />
      ) : (
        <ActivityIndicator size="small" color={colors.accent} />
      )}
    </View>
  );

  // Undefined without a source, which disables the pressable below and also leaves a custom
  // trigger without an action.
  const show = shown && (() => setOpen(true));
  return (
    <>
      {renderTrigger ? (
        renderTrigger(picture, show)
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("message.previewImage", { name: attachment.file_name })}
          disabled={!show}
          onPress={show}
          onLongPress={onLongPress}
        >
          {picture}
        </Pressable>
      )}
      <FullscreenImageViewer
        visible={open && Boolean(shown)}
        onClose={() => setOpen(false)}
        previewURI={shown?.uri ?? ""}
        previewHeaders={shown?.headers}
        previewWidth={image.size.width}
        previewHeight={image.size.height}
        originalURI={full?.uri ?? ""}
        originalHeaders={full?.headers}
      />
    </>
  );
}

/**
 * The placeholder measures the same as the size assumed for an unknown image, so replacing it
 * moves the message less.
 */
const styles = StyleSheet.create({
  image: { borderRadius: 12, overflow: "hidden" },
  placeholder: { width: 240, maxWidth: "100%", height: 150, alignItems: "center", justifyContent: "center" },
});
