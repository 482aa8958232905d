import type { ErrorBoundaryProps } from "expo-router";
import { useLayoutEffect, useState } from "react";
import { Pressable, ScrollView, StyleSheet, Text, useColorScheme, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { textOfFailure } from "@/core/shared/text";
import { takeOffBroken } from "@/skins/workspace/wearing";
import { uiRuntime } from "@/slots/seam/runtimes";
import { themeColors } from "@/slots/theme/colors";

/**
 * Stands in the whole app's place when one of its pages has failed. It is drawn without theme, slots or icons, because
 * any of them may be what failed. A skin can hand the app values that break a page only later, so the app first tries
 * again without the skin.
 */
export function RootErrorPage({ error, retry }: ErrorBoundaryProps) {
  const { t } = useTranslation();
  const colors = themeColors[useColorScheme() === "dark" ? "dark" : "light"];
  const [isBusy, setBusy] = useState(false);
  const again = async () => {
    setBusy(true);
    await retry().catch(() => undefined);
    setBusy(false);
  };
  useLayoutEffect(() => {
    if (!uiRuntime.getState("chat")?.current) return;
    takeOffBroken(textOfFailure(error));
    void retry();
  }, [error, retry]);
  return (
    <View testID="root-error" style={{ flex: 1, backgroundColor: colors.surface }}>
      <ScrollView contentContainerStyle={styles.page}>
        <Text role="heading" style={[styles.title, { color: colors.ink }]}>
          {t("errors.local.appBroke")}
        </Text>
        <Text style={[styles.text, { color: colors.secondary }]}>{t("errors.local.appBrokeHint")}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("common.retry")}
          disabled={isBusy}
          onPress={() => void again()}
          style={[styles.button, { backgroundColor: colors.accentSolid, opacity: isBusy ? 0.5 : 1 }]}
        >
          <Text style={[styles.label, { color: colors.onAccent }]}>{t("common.retry")}</Text>
        </Pressable>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flexGrow: 1,
    justifyContent: "center",
    gap: 14,
    padding: 28,
    width: "100%",
    maxWidth: 416,
    alignSelf: "center",
  },
  title: { fontFamily: "Geist_600SemiBold", fontSize: 22, lineHeight: 30, textAlign: "center" },
  text: { fontFamily: "Geist_400Regular", fontSize: 15, lineHeight: 22, textAlign: "center", marginBottom: 8 },
  button: { minHeight: 48, borderRadius: 16, alignItems: "center", justifyContent: "center", paddingHorizontal: 16 },
  label: { fontFamily: "Geist_500Medium", fontSize: 16, lineHeight: 22 },
});
