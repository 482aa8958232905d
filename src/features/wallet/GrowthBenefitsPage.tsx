import { useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useGrowthStore } from "@/session/account/growth";
import { GrowthDailyFeedback, useGrowthKeptFresh } from "@/ui/growth";
import { GrowthProgress } from "@/ui/growth/GrowthProgress";
import { getGrowthRoute } from "@/ui/growth/progress";
import { LoadFailure, SettingRow, ProductSurface, ProductText } from "@/ui/kit";
import { Section, TextLink, WalletFrame } from "./parts";

/** What chatting has brought so far. */
export function GrowthBenefitsPage() {
  const { t } = useTranslation();
  return (
    <WalletFrame title={t("benefits.growthTitle")}>
      <ProfileBenefitsSummary />
    </WalletFrame>
  );
}

function ProfileBenefitsSummary() {
  const { t } = useTranslation();
  const router = useRouter();
  const { state, error, refresh } = useGrowthStore();
  const settings = useClientSettings(({ values }) => values.growth);
  useGrowthKeptFresh();
  return (
    <>
      <ProductSurface variant="card" className="gap-3 p-5">
        <Section
          title={t("benefits.currentLevel")}
          aside={
            <TextLink
              icon="chevron-right"
              label={t("growth.records")}
              onPress={() => router.navigate("/growth/records")}
            />
          }
        >
          {state || error ? (
            <GrowthProgress
              state={state}
              route={getGrowthRoute(settings, state)}
              open={settings.canEnroll}
              showHint={false}
              showProgressLabel
              emphasizeLevel
              description={t("benefits.growthPurpose")}
            />
          ) : (
            <ProductText role="caption">{t("benefits.loading")}</ProductText>
          )}
        </Section>
        <GrowthDailyFeedback />
        {state && (
          <View className="self-center">
            <TextLink
              icon="chevron-right"
              label={t("benefits.allLevelRewards")}
              onPress={() => router.navigate("/growth")}
            />
          </View>
        )}
      </ProductSurface>
      <LoadFailure inline text={error} onRetry={() => void refresh()} />
      <Section title={t("benefits.ownedBenefits")}>
        <ProductSurface variant="card" className="px-4">
          <SettingRow
            title={t("benefits.freeTitle")}
            description={t("benefits.freeSummary")}
            icon="gift"
            onPress={() => router.navigate("/benefits/free")}
          />
        </ProductSurface>
      </Section>
    </>
  );
}
