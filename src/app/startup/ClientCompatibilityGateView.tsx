import Feather from "@expo/vector-icons/Feather";
import { useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { isDomesticCompanionClient } from "@/core/settings/clientIdentity";
import { env } from "@/platform/env";
import { exitApp } from "@/platform/exitApp";
import { openAddress } from "@/platform/openAddress";
import { useTheme } from "@/slots/theme";
import { PrimaryButton, ProductButton, ProductText } from "@/ui/kit";

type GateProps = {
  /** "unsupported", "restore_failed"; anything else means that the server can't be reached. */
  status: string;
  /** As the server wrote it; may be empty. */
  minimumSupportedAppVersion: string;
  onRetry: () => Promise<unknown>;
};

const LOOKS = {
  unsupported: { icon: "download", title: "compatibility.updateTitle", message: "compatibility.updateMessage" },
  restore_failed: {
    icon: "alert-circle",
    title: "compatibility.restoreFailedTitle",
    message: "compatibility.restoreFailedMessage",
  },
  unavailable: {
    icon: "wifi-off",
    title: "compatibility.unavailableTitle",
    message: "compatibility.unavailableMessage",
  },
} as const;

/** Stands in the app's place when this build, or this device's session, can't be used now. */
export function ClientCompatibilityGateView({ status, minimumSupportedAppVersion, onRetry }: GateProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const kind = status === "unsupported" || status === "restore_failed" ? status : "unavailable";
  const { icon, title, message } = LOOKS[kind];
  const isTooOld = kind === "unsupported";
  const minimumVersion = minimumSupportedAppVersion || t("settings.aboutUnknown");
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.surface }]}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.column}>
          <View style={[styles.badge, { backgroundColor: colors.soft }]}>
            <Feather name={icon} size={28} color={isTooOld ? colors.danger : colors.secondary} aria-hidden />
          </View>
          <ProductText role="heading" accessibilityRole="header" style={styles.title}>
            {t(title)}
          </ProductText>
          <ProductText tone="secondary" className="mb-2.5 text-center">
            {t(message, { minimumVersion })}
          </ProductText>
          {isTooOld ? <UpdateActions /> : <RetryButton onRetry={onRetry} />}
        </View>
      </ScrollView>
    </View>
  );
}

/** On a poor connection an attempt takes seconds: the button shows that it was heard. */
function RetryButton({ onRetry }: Pick<GateProps, "onRetry">) {
  const { t } = useTranslation();
  const [retrying, setRetrying] = useState(false);
  async function retry() {
    setRetrying(true);
    await onRetry();
    setRetrying(false);
  }
  return (
    <PrimaryButton
      icon="refresh-cw"
      label={t("compatibility.retry")}
      busy={retrying}
      disabled={retrying}
      onPress={() => void retry()}
    />
  );
}

function UpdateActions() {
  const { t } = useTranslation();
  const [opening, setOpening] = useState(false);
  const [failed, setFailed] = useState(false);
  const url = isDomesticCompanionClient()
    ? `${env.domesticWebOrigin}/being-download`
    : `${env.webOrigin}/en/being-download`;

  async function openDownloadPage() {
    setOpening(true);
    setFailed(false);
    await openAddress(url).catch(() => setFailed(true));
    setOpening(false);
  }

  return (
    <>
      <PrimaryButton
        icon="external-link"
        label={t(opening ? "compatibility.openingWebsite" : "compatibility.openWebsite")}
        disabled={opening}
        onPress={() => void openDownloadPage()}
      />
      {failed && (
        <ProductText selectable accessibilityRole="alert" tone="danger" className="text-center">
          {t("compatibility.openWebsiteFailed", { url })}
        </ProductText>
      )}
      <ProductText role="caption" tone="secondary" className="text-center">
        {t("compatibility.openWebsiteHint")}
      </ProductText>
      <ProductButton
        variant="secondary"
        icon="log-out"
        label={t("compatibility.exit")}
        action={{ accessibilityLabel: t("compatibility.exit"), onPress: exitApp }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: "center", padding: 28 },
  column: { width: "100%", maxWidth: 360, alignSelf: "center", alignItems: "stretch", gap: 14 },
  badge: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignSelf: "center",
    alignItems: "center",
    justifyContent: "center",
  },
  title: { fontSize: 22, lineHeight: 30, textAlign: "center", marginTop: 6 },
});
