import { useLocalSearchParams, useRouter } from "expo-router";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { memoriesOf } from "@/core/navigation/addresses";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { BeingIdentity } from "@/data/projections/chats";
import { useAvailableBeings } from "@/session/available";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BeingAvatar, ProductHeader, ProductPage, ProductSurface, ProductText, ScrollArea, useGoBack } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { CompanyArt } from "./CompanyArt";
import { useBeingMemoryCounts } from "./useBeingMemoryCounts";

/** The list of the user's beings. */
export function BeingListPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/chat");
  const { source } = useLocalSearchParams<{ source?: string }>();
  const beings = useAvailableBeings();
  const counts = useBeingMemoryCounts();
  const showsOfficial = useClientSettings(({ values }) => values.contact.showOfficialBeings !== false);
  return (
    <ProductPage>
      <ProductHeader title={t("being.manageTitle")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-10 pt-2">
        <View className="items-center gap-1 pb-2">
          <CompanyArt />
          <ProductText role="heading" accessibilityRole="header" className="text-center">
            {t("being.companionsHeading")}
          </ProductText>
          <ProductText role="caption" tone="secondary" className="text-center">
            {t("being.manageIntro")}
          </ProductText>
        </View>
        <View className="flex-row items-center justify-between px-1">
          <ProductText role="label" accessibilityRole="header">
            {t("being.myBeings")}
          </ProductText>
          <ProductText role="caption" tone="muted">
            {`${beings.length} ${t("being.countUnit", { count: beings.length })}`}
          </ProductText>
        </View>
        {beings.map((being) => (
          <BeingCard
            key={being.beingId}
            being={being}
            memoryCount={counts?.get(being.beingId)}
            onOpen={() =>
              router.navigate({ pathname: "/beings/[beingId]", params: { beingId: being.beingId, source } })
            }
          />
        ))}
        <NewBeingEntry
          icon="users"
          title={t("being.start.open")}
          text={t(showsOfficial ? "being.start.officialDescription" : "being.start.ownDescription")}
          onPress={() => router.navigate({ pathname: "/beings/start", params: { source } })}
        />
        <NewBeingEntry
          icon="plus"
          title={t("being.newBeing")}
          text={t("being.createIntro")}
          onPress={() => router.navigate({ pathname: "/beings/new", params: { source } })}
        />
      </ScrollArea>
    </ProductPage>
  );
}

type BeingCardProps = { being: BeingIdentity; memoryCount?: number; onOpen: () => void };

function BeingCard({ being, memoryCount, onOpen }: BeingCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isOpen = useAppStore(({ activeBeingId }) => activeBeingId === being.beingId);
  const name = beingNameOf(being);
  return (
    <ProductSurface>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("being.editAccessibility", { name })}
        onPress={onOpen}
        className="flex-row items-center gap-4 p-4 active:opacity-65"
      >
        <BeingAvatar
          beingId={being.beingId}
          size={56}
          name={name}
          avatarRef={being.avatarRef}
          symbol={being.avatarSymbol}
        />
        <View className="flex-1 gap-0.5">
          <View className="flex-row items-center gap-2">
            <ProductText role="label" numberOfLines={1} className="shrink">
              {name}
            </ProductText>
            {(isOpen || being.isCurrent) && (
              <View className="rounded-full bg-ostrel-accent-soft px-2 py-0.5">
                <ProductText role="caption" tone="accent">
                  {t("being.current")}
                </ProductText>
              </View>
            )}
          </View>
          <ProductText role="caption" tone="secondary" numberOfLines={2}>
            {being.description.trim() || t("being.independentIdentity")}
          </ProductText>
        </View>
        <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
      </Pressable>
      <Memories being={being} name={name} count={memoryCount} />
    </ProductSurface>
  );
}

type MemoriesProps = { being: BeingIdentity; name: string; count?: number };

function Memories({ being, name, count }: MemoriesProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  return (
    <>
      <View className="mx-4 h-px bg-ostrel-border" />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t("being.viewIndependentMemory")}: ${name}`}
        onPress={() => router.navigate(memoriesOf(being.beingId))}
        className="min-h-12 flex-row items-center gap-2 px-4 active:opacity-65"
      >
        <PresentationIcon name="book-open" size={16} color={colors.inner} />
        <ProductText role="caption" tone="secondary" className="flex-1">
          {count === undefined
            ? t("being.loadingIndependentMemoryCount")
            : t("being.independentMemoryCount", { count })}
        </ProductText>
        <PresentationIcon name="chevron-right" size={16} color={colors.muted} />
      </Pressable>
    </>
  );
}

type NewBeingEntryProps = { icon: string; title: string; text: string; onPress: () => void };

function NewBeingEntry({ icon, title, text, onPress }: NewBeingEntryProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      className="flex-row items-center gap-4 rounded-2xl border border-dashed border-ostrel-selection p-4 active:opacity-65"
    >
      <View className="size-14 items-center justify-center rounded-2xl bg-ostrel-accent-soft">
        <PresentationIcon name={icon} size={24} color={colors.accent} />
      </View>
      <View className="flex-1 gap-0.5">
        <ProductText role="label">{title}</ProductText>
        <ProductText role="caption" tone="secondary">
          {text}
        </ProductText>
      </View>
    </Pressable>
  );
}
