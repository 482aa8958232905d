/*
 * Lists the experience points of each chat day, headed by the points from before if there are any.
 * The hint to start chatting needs both to be absent.
 */
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { GrowthChatDay } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useGrowthStore } from "@/session/account/growth";
import { ProductSurface, ProductText } from "@/ui/kit";
import { GrowthShell } from "./GrowthShell";

/** What each day of chatting has brought. */
export function GrowthRecordsPage() {
  const { t } = useTranslation();
  const state = useGrowthStore((store) => store.state);
  // The points are bigints, hence the `0n` literals. A state that isn't loaded counts as no
  // earlier points.
  const earlier = state?.legacyInitialXp ?? 0n;
  return (
    <GrowthShell title={t("growth.records")}>
      {earlier > 0n && (
        <ProductSurface variant="soft" padding={16}>
          <ProductText role="label">{`${t("growth.legacyInitialXp")} · +${earlier}`}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t("growth.legacyInitialXpHint")}
          </ProductText>
        </ProductSurface>
      )}
      {state?.chatDays.length === 0 && earlier === 0n && (
        <ProductText tone="secondary">{t("growth.start")}</ProductText>
      )}
      <View>
        {state?.chatDays.map((day, index) => (
          <ChatDay key={`${day.date} ${index}`} {...day} />
        ))}
      </View>
    </GrowthShell>
  );
}

/**
 * The heading has the sum and the caption its parts. With a `baseXp` of 30 and a `returnXp` of 20
 * it reads "+50" above "30" and "20"; with a `returnXp` of 0 the second part is left out.
 */
function ChatDay({ date, baseXp, returnXp }: GrowthChatDay) {
  const { t } = useTranslation();
  const parts = [`${t("growth.ordinaryXP")} ${baseXp}`];
  if (returnXp !== 0n) parts.push(`${t("growth.returnXP")} ${returnXp}`);
  return (
    <View className="border-b border-ostrel-border py-3.5">
      <ProductText role="label">{`${date} · +${baseXp + returnXp}`}</ProductText>
      <ProductText role="caption" tone="secondary">
        {parts.join(" · ")}
      </ProductText>
    </View>
  );
}
