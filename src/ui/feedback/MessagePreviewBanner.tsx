import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { FadeInUp, FadeOut } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useTranslation } from "@/core/i18n";
import { cutCharacters } from "@/core/shared/text";
import { Presentation, PresentationIcon, PresentationScope, type MessageBannerPresentationData } from "@/slots/seam";
import { contentHeight } from "@/slots/theme";

const PREVIEW_LENGTH = 240;

type MessagePreviewBannerProps = {
  name: string;
  text: string;
  avatar: ReactNode;
  onOpen: () => void;
  onDismiss: () => void;
};

/** Shows one new message at the top of the screen. */
export function MessagePreviewBanner({ name, text, avatar, onOpen, onDismiss }: MessagePreviewBannerProps) {
  const { t } = useTranslation();
  const preview = cutCharacters(text.replace(/\s+/g, " ").trim(), PREVIEW_LENGTH);
  return (
    <MessageBannerOverlay
      data={{
        name,
        preview,
        avatar,
        label: t("phone.messageNotification.newMessage"),
        open: { label: t("phone.messageNotification.open", { name, text: preview }), onPress: onOpen },
        dismiss: { label: t("phone.messageNotification.dismiss"), onPress: onDismiss },
        Icon: PresentationIcon,
      }}
    />
  );
}

type MessageBannerOverlayProps = { data: MessageBannerPresentationData; animate?: boolean };

/** The place of a banner, above whatever page is open. */
export function MessageBannerOverlay({ data, animate = true }: MessageBannerOverlayProps) {
  const { top, left, right } = useSafeAreaInsets();
  return (
    <View
      style={[styles.overlay, { top: top + 8, left: Math.max(left, 12), right: Math.max(right, 12) }]}
      pointerEvents="box-none"
    >
      <Animated.View
        testID="message-banner"
        style={styles.card}
        accessibilityLiveRegion="polite"
        entering={animate ? FadeInUp.duration(180) : undefined}
        exiting={animate ? FadeOut.duration(120) : undefined}
      >
        <PresentationScope pageKind="notification" systemBars={false} style={contentHeight}>
          <Presentation name="MessageBanner" data={data} />
        </PresentationScope>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Toasts stay above it.
  overlay: { position: "absolute", alignItems: "center", zIndex: 900, elevation: 90 },
  card: { width: "100%", maxWidth: 440 },
});
