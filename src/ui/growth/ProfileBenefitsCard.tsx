import { useRouter } from "expo-router";
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useGrowthStore } from "@/session/account/growth";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { SettingRow, ProductSurface, ProductText, UserAccountSummary, UserAvatar } from "../kit";
import { accountIdentifier, accountName } from "./accountIdentifier";
import { GrowthDailyFeedback } from "./GrowthDailyFeedback";
import { GrowthProgress } from "./GrowthProgress";
import { getGrowthRoute } from "./progress";
import { useGrowthKeptFresh } from "./useGrowthKeptFresh";

/** Who the user is, how far they have grown, and their wallet. */
export function ProfileBenefitsCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const me = useAppStore((state) => state.me);
  const isEnrolled = useGrowthStore(({ state }) => state?.enrolled ?? false);
  const canEnroll = useClientSettings(({ values }) => values.growth.canEnroll);
  useGrowthKeptFresh();
  return (
    <ProfileBenefitsView
      identity={
        <UserAccountSummary
          name={accountName(me, t)}
          identifier={accountIdentifier(me, t)}
          betaPartner={me?.betaPartner}
          avatar={<UserAvatar size={58} />}
          actionLabel={t(me?.minorModeEnabled ? "benefits.personalDetails" : "benefits.editProfile")}
          onPress={() => router.navigate({ pathname: "/settings/personalization", params: { source: "phone" } })}
        />
      }
      growth={(isEnrolled || canEnroll) && <GrowthCard />}
      onWallet={() => router.navigate("/wallet")}
    />
  );
}

type ProfileBenefitsViewProps = { identity: ReactNode; growth?: ReactNode; onWallet: () => void };

function ProfileBenefitsView({ identity, growth, onWallet }: ProfileBenefitsViewProps) {
  const { t } = useTranslation();
  return (
    <View className="gap-3">
      {identity}
      {growth && <ProductSurface variant="card">{growth}</ProductSurface>}
      <ProductSurface variant="card" className="px-4">
        <SettingRow
          title={t("chat.accountMenu.wallet")}
          description={t("benefits.walletContents")}
          icon="credit-card"
          onPress={onWallet}
        />
      </ProductSurface>
    </View>
  );
}

function GrowthCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const { colors } = useTheme();
  const state = useGrowthStore((store) => store.state);
  const settings = useClientSettings(({ values }) => values.growth);
  const growth = { state, route: getGrowthRoute(settings, state), showHint: false };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("benefits.growthTitle")}
      onPress={() => router.navigate({ pathname: "/benefits", params: { source: "phone" } })}
      className="gap-2 p-4 active:opacity-65"
    >
      {state?.enrolled ? (
        <GrowthProgress
          {...growth}
          compact
          levelLabel={t("benefits.chatLevel")}
          description={t("benefits.profileGrowthPurpose")}
          levelAction={
            <View className="flex-row items-center gap-1">
              <ProductText role="caption" tone="accent">
                {t("benefits.levelRewardsLink")}
              </ProductText>
              <PresentationIcon name="chevron-right" size={14} color={colors.accent} />
            </View>
          }
        />
      ) : (
        <>
          <ProductText role="heading">{t("benefits.growthTitle")}</ProductText>
          <GrowthProgress {...growth} open={settings.canEnroll} />
        </>
      )}
      <GrowthDailyFeedback />
    </Pressable>
  );
}
