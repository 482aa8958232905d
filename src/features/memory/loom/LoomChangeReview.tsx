/*
 * Presents a proposed change for decision and the note on what a turn has cost. The review lists
 * the parts of the proposal as short excerpts that open in full through `onRead`, and passes the
 * user's choice to `onResolve`; it calls no server and keeps no state. The conversation decides
 * when the buttons are busy or hidden.
 */
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { LoomProposal, LoomUsage } from "@/core/rpc/gen/companion/v1/companion_pb";
import { ProductButton, ProductText } from "@/ui/kit";
import type { HippocampusPalette } from "../frame/palette";
import { buildLoomChangeParts, scopeKey, usageNoteKey } from "./loomChange";

type LoomChangeReviewProps = {
  proposal: LoomProposal;
  palette: HippocampusPalette;
  /**
   * True while an action of the being is running. It disables both buttons, but the parts can
   * still be opened.
   */
  busy: boolean;
  beingName: string;
  /**
   * Hides the whole section with scope, buttons and billing text. The excerpts remain readable.
   */
  readOnly?: boolean;
  onResolve: (decision: "confirm" | "cancel") => void;
  /**
   * Gets the position within `buildLoomChangeParts(proposal)`. The reading page looks the part up
   * by the same position, so filtering or sorting the list here would open the wrong text.
   */
  onRead: (index: number) => void;
};

/**
 * Extra warnings for the memory actions that need one. Other actions find nothing here and show no
 * line.
 */
const impacts: Record<string, string> = {
  correct_implicit: "hippocampus.correctionImpact",
  correct_context: "hippocampus.contextCorrectionImpact",
};

/** Shows a proposed change, on which the user has to decide. */
export function LoomChangeReview(props: LoomChangeReviewProps) {
  const { proposal, palette, busy, beingName, readOnly = false, onResolve, onRead } = props;
  const { t } = useTranslation();
  const impact = impacts[proposal.memoryAction];
  // A proposal that can't be confirmed shows the stale notice and disables confirming, while
  // discarding stays possible so that the user can still get rid of it. A retired impression shows
  // its `before` text instead of the excerpt, matching the side that the reading page opens first.
  return (
    <View className="gap-3 rounded-3xl p-4" style={{ backgroundColor: palette.panel }}>
      <ProductText role="label" aria-live="polite">
        {t("hippocampus.pendingStatus")}
      </ProductText>
      {buildLoomChangeParts(proposal).map(({ title, before, excerpt }, index) => (
        <Pressable
          key={index}
          accessibilityRole="button"
          onPress={() => onRead(index)}
          className="gap-1 rounded-2xl p-3 active:opacity-65"
          style={{ backgroundColor: palette.soft }}
        >
          <ProductText role="caption" style={{ color: palette.warmText }}>
            {t(`hippocampus.${title}`, { name: beingName })}
          </ProductText>
          <ProductText numberOfLines={3}>
            {(title === "retireImpression" ? before : excerpt) || t("hippocampus.emptyContent")}
          </ProductText>
          <ProductText role="caption" tone="accent">
            {t("hippocampus.reviewFull")}
          </ProductText>
        </Pressable>
      ))}
      {impact && (
        <ProductText role="caption" tone="secondary">
          {t(impact)}
        </ProductText>
      )}
      {!proposal.canConfirm && (
        <ProductText role="caption" tone="danger">
          {t("hippocampus.proposalStale")}
        </ProductText>
      )}
      {!readOnly && (
        <View className="gap-2 border-t pt-3" style={{ borderColor: palette.line }}>
          <ProductText role="caption" tone="secondary">
            {t(scopeKey(proposal))}
          </ProductText>
          <View className="flex-row gap-2">
            <View className="flex-1">
              <ProductButton
                label={t("hippocampus.confirmApply")}
                action={{ disabled: busy || !proposal.canConfirm, onPress: () => onResolve("confirm") }}
              />
            </View>
            <View className="flex-1">
              <ProductButton
                variant="secondary"
                label={t("hippocampus.discardChange")}
                action={{ disabled: busy, onPress: () => onResolve("cancel") }}
              />
            </View>
          </View>
          <ProductText role="caption" tone="muted">
            {t("hippocampus.decisionBilling")}
          </ProductText>
        </View>
      )}
    </View>
  );
}

/** What a turn has cost, as far as that is known. */
export function LoomUsageNote({ usage }: { usage?: LoomUsage }) {
  const { t } = useTranslation();
  const note = usageNoteKey(usage);
  // Without `usage` this falls to the second name, which does no harm because the amount that uses
  // it is left out as well.
  const asset = t(usage?.assetCode === "RESONANCE" ? "hippocampus.resonance" : "hippocampus.modelResonance");
  // Each part may be missing: no usage gives undefined and a charge of 0n gives false, and both
  // are filtered out below. A charge of 3n together with a note gives two texts joined by a dot; a
  // charge alone stands without the dot. The amount is a bigint, hence the comparison with `0n`
  // and the conversion to a string.
  const parts = [
    usage && usage.charged > 0n && t("hippocampus.usageCharged", { amount: String(usage.charged), asset }),
    note && t(note),
  ];
  return (
    <ProductText role="caption" tone="muted">
      {parts.filter(Boolean).join(" · ")}
    </ProductText>
  );
}
