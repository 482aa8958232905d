import { Image } from "expo-image";
import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ProductButton } from "@/ui/kit";
import { useCover } from "../covers";

export function CardCover({ cardId, name }: { cardId: string; name: string }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const cover = useCover(cardId);
  return (
    <View
      className="w-full items-center justify-center overflow-hidden rounded-[18px] bg-ostrel-soft"
      style={{ aspectRatio: 2 / 3 }}
    >
      {cover.uri ? (
        <Image
          source={{ uri: cover.uri }}
          accessibilityLabel={name}
          contentFit="cover"
          transition={180}
          onError={cover.fail}
          style={{ width: "100%", height: "100%" }}
        />
      ) : cover.failed ? (
        <ProductButton compact pill variant="secondary" label={t("common.retry")} action={{ onPress: cover.retry }} />
      ) : (
        <ActivityIndicator color={colors.muted} />
      )}
    </View>
  );
}
