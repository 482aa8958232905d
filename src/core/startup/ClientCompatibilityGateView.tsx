/*
 * Fills the screen with an icon, a title, a message and one way forward, all following from
 * `status`. The status is narrowed to a key of `LOOKS`, which supplies the icon and the
 * translation keys. A build that is too old gets `UpdateActions`, which opens the download page or
 * leaves the app; the other cases get a button that calls `onRetry`. The gate itself keeps no
 * state: the flags for opening and failing live in `UpdateActions`.
 */
import Feather from "@expo/vector-icons/Feather";
import { useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { env } from "@/platform/env";
import { exitApp } from "@/platform/exitApp";
import { openAddress } from "@/platform/openAddress";
import { PrimaryButton } from "@/presentation/kit";
import { Text } from "@/presentation/kit/Text";
import { useTheme } from "@/presentation/theme";
import { useTranslation } from "../i18n";
import { isDomesticCompanionClient } from "../settings/clientIdentity";

type GateProps = {
  /** "unsupported", "restore_failed"; anything else means that the server can't be reached. */
  status: string;
  /** As the server wrote it; may be empty. */
  minimumSupportedAppVersion: string;
  onRetry: () => void;
};

/**
 * `as const` keeps the icon names as literal types, which the `name` property of `Feather` needs;
 * plain strings would be refused.
 */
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
  // A status that isn't listed, such as "timeout", becomes "unavailable", so the lookup in `LOOKS`
  // finds an entry for every string.
  const kind = status === "unsupported" || status === "restore_failed" ? status : "unavailable";
  const { icon, title, message } = LOOKS[kind];
  const isTooOld = kind === "unsupported";
  // `||` and not `??`, because an empty version must also give way to the translated word.
  const minimumVersion = minimumSupportedAppVersion || t("settings.aboutUnknown");
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.surface }]}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.column}>
          <View style={[styles.badge, { backgroundColor: colors.soft }]}>
            <Feather name={icon} size={28} color={isTooOld ? colors.danger : colors.secondary} aria-hidden />
          </View>
          <Text accessibilityRole="header" style={[styles.title, { color: colors.ink }]}>
            {t(title)}
          </Text>
          <Text style={[styles.message, { color: colors.secondary }]}>{t(message, { minimumVersion })}</Text>
          {isTooOld ? <UpdateActions /> : <PrimaryButton label={t("compatibility.retry")} onPress={onRetry} />}
        </View>
      </ScrollView>
    </View>
  );
}

function UpdateActions() {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const [opening, setOpening] = useState(false);
  const [failed, setFailed] = useState(false);
  // The two editions differ in path as well as origin: only the international one has `/en`. The
  // failure text shows this same address, selectable, so that the user can copy it.
  const url = isDomesticCompanionClient()
    ? `${env.domesticWebOrigin}/being-download`
    : `${env.webOrigin}/en/being-download`;

  async function openDownloadPage() {
    setOpening(true);
    // Takes the alert of an earlier attempt away while the new one runs.
    setFailed(false);
    // A rejection ends here as the `failed` flag. The next line therefore still runs and enables
    // the button again; otherwise it would stay disabled after a failure.
    await openAddress(url).catch(() => setFailed(true));
    setOpening(false);
  }

  return (
    <>
      <PrimaryButton
        label={t(opening ? "compatibility.openingWebsite" : "compatibility.openWebsite")}
        disabled={opening}
        onPress={() => void openDownloadPage()}
      />
      {failed && (
        <Text selectable accessibilityRole="alert" style={[styles.message, { color: colors.danger }]}>
          {t("compatibility.openWebsiteFailed", { url })}
        </Text>
      )}
      <Text style={[styles.hint, { color: colors.secondary }]}>{t("compatibility.openWebsiteHint")}</Text>
      <Text
        accessibilityRole="button"
        onPress={exitApp}
        style={[styles.exit, { color: colors.ink, borderColor: colors.border }]}
      >
        {t("compatibility.exit")}
      </Text>
    </>
  );
}

/**
 * The page grows to the full height, so short content is centred while long content can still
 * scroll. The badge is a circle because its radius, 32, is half its side, 64.
 */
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
  title: { fontFamily: "Geist_600SemiBold", fontSize: 22, lineHeight: 30, textAlign: "center", marginTop: 6 },
  message: { fontSize: 15, lineHeight: 23, textAlign: "center" },
  hint: { fontSize: 13, lineHeight: 19, textAlign: "center" },
  exit: {
    borderWidth: 1,
    borderRadius: 16,
    paddingVertical: 14,
    fontSize: 15,
    fontFamily: "Geist_500Medium",
    textAlign: "center",
  },
});
