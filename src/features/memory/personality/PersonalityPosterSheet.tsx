import { Image } from "expo-image";
import { Pressable, useWindowDimensions, View } from "react-native";
import { create } from "zustand";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { useInsets } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductButton, Text } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { FeedbackModal } from "@/ui/sheets";
import { posterFrame } from "./poster";
import { sharePosterImage } from "./posterFile";

/** Kept outside the sheet: a device that can't share one poster can't share the next one either. */
const useSharing = create(() => ({ isAvailable: true }));

type PersonalityPosterSheetProps = { visible: boolean; uri: string; onClose: () => void };

/** A poster over the whole screen, to look at and to share. */
export function PersonalityPosterSheet({ visible, uri, onClose }: PersonalityPosterSheetProps) {
  const { t } = useTranslation();
  const { photoStage } = useTheme().colors;
  const insets = useInsets();
  const shown = useDisplayUri(uri);
  const frame = posterFrame(useWindowDimensions(), insets);
  const isAvailable = useSharing((state) => state.isAvailable);
  const [isSharing, run] = useOneAtATime();

  async function share(): Promise<void> {
    try {
      useSharing.setState({ isAvailable: await sharePosterImage(uri, t("hippocampus.posterTitle")) });
    } catch {
      showFeedback({ kind: "error", text: t("hippocampus.posterShareUnavailable") });
    }
  }

  return (
    <FeedbackModal
      visible={visible}
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      <View className="flex-1" style={{ backgroundColor: photoStage.background, paddingTop: insets.top }}>
        <View className="flex-row items-center" style={{ height: 54 }}>
          <Pressable
            accessibilityRole="button"
            onPress={onClose}
            className="h-full justify-center pl-5 active:opacity-65"
            style={{ width: 88 }}
          >
            <Text style={{ color: photoStage.textSecondary, fontFamily: "Geist_400Regular", fontSize: 15 }}>
              {t("hippocampus.posterClose")}
            </Text>
          </Pressable>
          <Text
            numberOfLines={1}
            className="flex-1 text-center"
            style={{ color: photoStage.text, fontFamily: "Geist_500Medium", fontSize: 16 }}
          >
            {t("hippocampus.posterTitle")}
          </Text>
          <View style={{ width: 88 }} />
        </View>
        <View className="flex-1 items-center justify-center">
          {shown !== "" && (
            <Image
              source={shown}
              contentFit="contain"
              accessibilityLabel={t("hippocampus.posterTitle")}
              style={{ ...frame, borderRadius: 6 }}
            />
          )}
        </View>
        <View
          className="items-center justify-end px-6"
          style={{ minHeight: 96, paddingBottom: insets.bottom + 14, paddingTop: 14 }}
        >
          {isAvailable ? (
            <ProductButton
              pill
              label={t("hippocampus.posterShare")}
              action={{ disabled: isSharing, onPress: () => void run(share) }}
            />
          ) : (
            <Text style={{ color: photoStage.textMuted, fontFamily: "Geist_400Regular", fontSize: 12 }}>
              {t("hippocampus.posterShareUnavailable")}
            </Text>
          )}
        </View>
      </View>
    </FeedbackModal>
  );
}
