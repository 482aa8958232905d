/*
 * Shows one part of a proposed change at full length, with tabs for the text before and after it.
 * The address names the being, the turn and the position of the part; the page loads the being's
 * state itself, finds the turn and builds the parts again to pick that position. A missing turn,
 * proposal or part ends in the load failure with a retry.
 */
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { memoriesOf } from "@/core/navigation/addresses";
import { useParameter } from "@/core/navigation/useParameter";
import { codePointCount } from "@/core/shared/text";
import { LoadFailure, ProductHeader, ProductOption, ProductPage, ProductText, ScrollArea, useGoBack } from "@/ui/kit";
import { usePageData } from "@/ui/page";
import { Loading, useBeingName } from "../frame/parts";
import { buildLoomChangeParts } from "./loomChange";

const SIDES = ["before", "after"] as const;

/** One part of a proposed change in full, before and after. */
export function LoomChangeReadingPage() {
  const { t } = useTranslation();
  const [beingId, turnId, place] = [useParameter("beingId"), useParameter("turnId"), useParameter("part")];
  const name = useBeingName(beingId);
  const goBack = useGoBack(memoriesOf(beingId));
  // Stays undefined until the user taps a tab, so that the default side can depend on data that
  // arrives after the first render.
  const [chosen, setChosen] = useState<(typeof SIDES)[number]>();
  const { data, failure, reload } = usePageData({
    key: ["hippocampus", "change", beingId, turnId, place],
    async load(client) {
      const { turns } = await client.getHippocampus({ beingId });
      const proposal = turns.find(({ id }) => id === turnId)?.proposal;
      // An empty parameter becomes NaN and finds no part, whereas `Number("")` would be 0 and open
      // the first one. "1" opens the second part. The position is valid only as long as
      // `buildLoomChangeParts` returns the same order here as in the review that links to this
      // page.
      const part = proposal && buildLoomChangeParts(proposal)[Number(place || NaN)];
      // Throwing turns a part that can't be found into a failed load, so the code below can rely
      // on `data` being a part.
      if (!part) throw new Error("The proposal has gone");
      return part;
    },
    failureKey: "hippocampus.loadFailed",
    isKept: true,
  });
  const isRetired = data?.title === "retireImpression";
  // A retired impression opens on its old text, as there is usually nothing to read afterwards.
  // The side is also the scroll area's key, so changing tabs starts at the top again.
  const side = chosen ?? (isRetired ? "before" : "after");
  const title = data ? t(`hippocampus.${data.title}`, { name }) : t("hippocampus.reviewFull");
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={goBack} />
      {!data && (failure ? <LoadFailure text={failure} onRetry={reload} /> : <Loading />)}
      {data && (
        <View className="w-full max-w-[680px] flex-1 gap-3 self-center px-5">
          <View role="tablist" className="flex-row gap-2">
            {SIDES.map((one) => (
              <ProductOption
                key={one}
                variant="segment"
                label={t(`hippocampus.${one}`)}
                selected={one === side}
                style={{ flex: 1 }}
                action={{ accessibilityRole: "tab", onPress: () => setChosen(one) }}
              />
            ))}
          </View>
          <ScrollArea key={side} className="flex-1" contentContainerClassName="gap-3 px-1 pb-8 pt-2">
            <ProductText role="caption" tone="muted">
              {t("hippocampus.characters", { count: codePointCount(data[side]) })}
            </ProductText>
            <ProductText selectable style={{ fontSize: 17, lineHeight: 30 }}>
              {data[side] ||
                t(isRetired && side === "after" ? "hippocampus.impressionRetired" : "hippocampus.emptyContent")}
            </ProductText>
          </ScrollArea>
        </View>
      )}
    </ProductPage>
  );
}
