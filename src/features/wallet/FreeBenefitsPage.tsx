import { useRouter } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { GrowthTicket } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useGrowthStore } from "@/session/account/growth";
import { useAvailableBeings } from "@/session/available";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { useGrowthKeptFresh } from "@/ui/growth";
import { LoadFailure, ProductButton, ProductSurface, ProductText } from "@/ui/kit";
import { BeingChoice } from "@/ui/pickers/BeingChoice";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";
import { WalletFrame } from "./parts";

const statusTexts: Record<string, string> = {
  available: "benefits.ticketAvailable",
  reserved: "benefits.ticketReserved",
  used: "benefits.ticketUsed",
  expired: "benefits.ticketExpired",
};

/** The tickets that growing has brought, each with the way to where it is used. */
export function FreeBenefitsPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const beings = useAvailableBeings();
  const { state, error, loading, refresh, userId } = useGrowthStore();
  // The user whose sheet is open, so that the sheet is closed after another user signs in.
  const [chooser, setChooser] = useState<string>();
  const tickets = state?.tickets ?? [];
  useGrowthKeptFresh();

  function openAssessment(beingId = beings.length === 1 ? beings[0]!.beingId : "") {
    if (beingId) router.navigate({ pathname: "/beings/[beingId]/personality", params: { beingId } });
    else if (beings.length > 0) setChooser(userId);
    else router.navigate("/beings");
  }
  return (
    <WalletFrame title={t("benefits.freeTitle")}>
      <LoadFailure inline text={error} onRetry={() => void refresh()} />
      {(loading || !state) && !error && tickets.length === 0 && <ProductText>{t("benefits.loading")}</ProductText>}
      {state && !loading && !error && tickets.length === 0 && (
        <ProductSurface variant="card" className="gap-1 p-5">
          <ProductText role="label">{t("benefits.noFreeBenefits")}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t("benefits.freeEmptyHint")}
          </ProductText>
        </ProductSurface>
      )}
      {tickets.map((ticket) => (
        <Ticket
          key={ticket.id}
          ticket={ticket}
          isHeld={ticket.status === "reserved" && beings.some(({ beingId }) => beingId === ticket.beingId)}
          onOpen={openAssessment}
        />
      ))}
      <ProductBottomSheet
        layout="content"
        visible={chooser === userId}
        maxWidth={600}
        contentContainerClassName="px-5 pb-6"
        header={<SheetHead title={t("benefits.chooseBeing")} onClose={() => setChooser(undefined)} />}
        onClose={() => setChooser(undefined)}
      >
        <BeingChoice
          value=""
          onChange={(beingId) => {
            setChooser(undefined);
            openAssessment(beingId);
          }}
        />
      </ProductBottomSheet>
    </WalletFrame>
  );
}

type TicketProps = {
  ticket: GrowthTicket;
  /** True when an assessment of one of the user's beings already uses the ticket. */
  isHeld: boolean;
  onOpen: (beingId?: string) => void;
};

function Ticket({ ticket, isHeld, onOpen }: TicketProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <ProductSurface variant="card" className="gap-2 p-5">
      <View className="flex-row items-center gap-3">
        <PresentationIcon name="compass" size={20} color={colors.accent} />
        <ProductText role="label" className="flex-1">
          {t("benefits.ticketTitle")}
        </ProductText>
        <ProductText role="caption" tone="secondary">
          {t(statusTexts[ticket.status] ?? "benefits.unavailable")}
        </ProductText>
      </View>
      <ProductText role="caption" tone="secondary">
        {t("benefits.assessmentHint")}
      </ProductText>
      {(isHeld || ticket.status === "available") && (
        <ProductButton
          variant="secondary"
          accent
          label={t(isHeld ? "benefits.viewAssessment" : "benefits.assess")}
          action={{ onPress: () => onOpen(isHeld ? ticket.beingId : undefined) }}
        />
      )}
    </ProductSurface>
  );
}
