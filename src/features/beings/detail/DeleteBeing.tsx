import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { ProductButton, ProductText } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";

type DeleteBeingProps = { being: BeingIdentity; disabled: boolean; onDeleted: () => void };

/** Asks twice: nothing brings a being back. */
export function DeleteBeing({ being, disabled, onDeleted }: DeleteBeingProps) {
  const { t } = useTranslation();
  const isDeleting = useAppStore((state) => state.clearing);
  const [question, setQuestion] = useState<"first" | "final">();
  const name = being.beingName || t("being.fallbackReference");
  const isFinal = question === "final";

  async function remove() {
    setQuestion(undefined);
    if (await useAppStore.getState().deleteBeing(being.beingId)) onDeleted();
  }

  return (
    <View className="gap-2">
      <ProductText role="label" tone="secondary" accessibilityRole="header" className="px-1">
        {t("being.manage")}
      </ProductText>
      <ProductButton
        variant="danger-soft"
        pill={false}
        Icon={PresentationIcon}
        icon="trash-2"
        label={t("being.deleteThisBeing")}
        busy={isDeleting}
        action={{ disabled: disabled || isDeleting, onPress: () => setQuestion("first") }}
      />
      <ConfirmDialog
        visible={question !== undefined}
        variant="destructive"
        title={t(isFinal ? "being.deleteFinalTitle" : "being.deleteTitle", { name })}
        message={t(isFinal ? "being.deleteFinalMessage" : "being.deleteMessage", { name })}
        confirmLabel={t(isFinal ? "being.deleteConfirm" : "common.continue")}
        confirmDisabled={disabled || isDeleting}
        onCancel={() => setQuestion(undefined)}
        onConfirm={() => (isFinal ? void remove() : setQuestion("final"))}
      />
    </View>
  );
}
