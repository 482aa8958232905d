import { useRouter } from "expo-router";
import { Pressable, StyleSheet, View } from "react-native";
import { Defs, LinearGradient, Rect, Stop, Svg } from "react-native-svg";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, ProductText, ScrollArea, Text } from "@/ui/kit";
import { OfficialBeingPortrait } from "./OfficialBeingPortrait";
import { officialBeingData, officialBeingIds, type OfficialBeingId } from "./officialBeings";
import { Tags } from "./Tags";

const [featured, ...others] = officialBeingIds;
const pairs = [others.slice(0, 2), others.slice(2)];

type CardProps = { id: OfficialBeingId; onPress: () => void };

/** The characters that come with the app. */
export function OfficialBeings({ source = "" }: { source?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const open = (slug: OfficialBeingId) => () =>
    router.navigate({ pathname: "/beings/start/[slug]", params: { slug, source } });
  return (
    <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-10 pt-5">
      <Heading title={t("being.start.officialHeading")} text={t("being.start.officialDescription")} />
      <FeaturedCard id={featured} onPress={open(featured)} />
      <View className="mt-3">
        <Heading title={t("being.start.moreHeading")} text={t("being.start.moreDescription")} />
      </View>
      {pairs.map((pair) => (
        <View key={pair.join()} className="flex-row gap-3">
          {pair.map((id) => (
            <Card key={id} id={id} onPress={open(id)} />
          ))}
        </View>
      ))}
    </ScrollArea>
  );
}

function Heading({ title, text }: { title: string; text: string }) {
  return (
    <View className="gap-1">
      <ProductText role="heading" accessibilityRole="header">
        {title}
      </ProductText>
      <ProductText tone="secondary">{text}</ProductText>
    </View>
  );
}

function FeaturedCard({ id, onPress }: CardProps) {
  const { t } = useTranslation();
  const { photoStage } = useTheme().colors;
  const { name, tags, description } = officialBeingData[id];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t(name)}
      onPress={onPress}
      className="overflow-hidden rounded-3xl active:opacity-85"
    >
      <OfficialBeingPortrait id={id} ratio={1.35} />
      <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
        <Defs>
          <LinearGradient id="being-cover-shade" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={photoStage.onButton} stopOpacity={0} />
            <Stop offset="0.45" stopColor={photoStage.onButton} stopOpacity={0.05} />
            <Stop offset="1" stopColor={photoStage.onButton} stopOpacity={0.85} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#being-cover-shade)" />
      </Svg>
      <View className="absolute left-4 top-4 rounded-full bg-ostrel-accent-solid px-3 py-1">
        <Text className="font-geist-medium text-[12px]/[16px] text-ostrel-on-accent">{t("being.start.featured")}</Text>
      </View>
      <View className="absolute inset-x-4 bottom-3 flex-row items-end gap-3">
        <View className="flex-1 gap-1.5">
          <Text className="font-geist-semibold text-[20px]/[26px] text-white">{t(name)}</Text>
          <Tags tags={t(tags)} onPhoto />
          <Text numberOfLines={2} className="font-geist text-[12px]/[17px] text-white/90">
            {t(description)}
          </Text>
        </View>
        <View className="size-10 items-center justify-center rounded-full bg-white">
          <PresentationIcon name="arrow-right" size={18} color={photoStage.onButton} />
        </View>
      </View>
    </Pressable>
  );
}

function Card({ id, onPress }: CardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { name, tags, description } = officialBeingData[id];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t(name)}
      onPress={onPress}
      className="flex-1 active:opacity-75"
    >
      <ProductSurface className="flex-1">
        <View className="overflow-hidden rounded-t-2xl">
          <OfficialBeingPortrait id={id} ratio={1.55} />
        </View>
        <View className="gap-1 p-3">
          <View className="flex-row items-center justify-between">
            <ProductText role="label">{t(name)}</ProductText>
            <PresentationIcon name="arrow-right" size={15} color={colors.accent} />
          </View>
          <ProductText role="caption" tone="accent">
            {t(tags)}
          </ProductText>
          <ProductText role="caption" tone="secondary" numberOfLines={4}>
            {t(description)}
          </ProductText>
        </View>
      </ProductSurface>
    </Pressable>
  );
}
