/*
 * Shows progress, a note about a level not yet acknowledged, links to the appearance and records
 * pages, and the rewards by level. Account state and client settings are combined into a route,
 * and the sections depend on whether there is one. The shell holds the content back until the
 * state is loaded.
 */
import { useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { hasUnseenLevel, useGrowthStore } from "@/session/account/growth";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { GrowthProgress } from "@/ui/growth/GrowthProgress";
import { getGrowthRoute } from "@/ui/growth/progress";
import { ProductText } from "@/ui/kit";
import { GrowthShell } from "./GrowthShell";
import { LevelRewards } from "./LevelRewards";
import { PageLink } from "./PageLink";

/** The account's level, and the way to everything that comes with it. */
export function GrowthPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  // Can be undefined here, because the children are built before the shell decides whether to show
  // them.
  const state = useGrowthStore((store) => store.state);
  const settings = useClientSettings(({ values }) => values.growth);
  // Without a route, a text says that growth is closed and the rewards are left out, but both
  // links stay. With a route, an account that isn't enrolled passes 0 as its level, whatever level
  // the state holds.
  const route = getGrowthRoute(settings, state);
  return (
    <GrowthShell title={t("benefits.levelBenefits")}>
      <View className="rounded-3xl bg-ostrel-accent-soft p-5">
        <GrowthProgress state={state} route={route} open={settings.canEnroll} />
      </View>
      {hasUnseenLevel(state) && (
        <View className="flex-row items-center gap-3 rounded-3xl bg-ostrel-accent-soft p-5">
          <PresentationIcon name="gift" size={20} color={colors.accent} />
          <ProductText role="label" className="shrink">
            {t("growth.upgrade", { level: state?.level })}
          </ProductText>
        </View>
      )}
      {!route && <ProductText tone="secondary">{t("growth.closed")}</ProductText>}
      <PageLink icon="layout" label={t("growth.appearance")} onPress={() => router.navigate("/growth/appearance")} />
      <PageLink icon="calendar" label={t("growth.records")} onPress={() => router.navigate("/growth/records")} />
      {route && <LevelRewards reached={state?.enrolled ? state.level : 0} />}
    </GrowthShell>
  );
}
