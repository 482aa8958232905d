import { useRouter } from "expo-router";
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { appState } from "@/platform/appState";
import { takeBackButton } from "@/platform/backButton";
import { systemClock } from "@/platform/clock";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAppStore } from "@/session/store";
import { AppFeedbackLayer } from "@/ui/feedback";
import { ConfirmDialogContent } from "@/ui/sheets";

const TICK_MS = 1000;
const LATE_MS = 250;

const log = (event: string, ...details: object[]) => console.info(`[MinorModePrompt] ${event}`, ...details);

/**
 * Asks whether the account belongs to a minor. The prompt can only be left by answering, so no skin may draw it. The
 * shell removes it after the answer.
 */
export function MinorModeOnboardingPrompt() {
  const { t } = useTranslation();
  const router = useRouter();
  const submitting = useAppStore((state) => state.minorModeSubmitting);
  const { dismissMinorModePrompt } = useAppStore.getState();

  useEffect(() => {
    dismissKeyboard();
    const releaseBackButton = takeBackButton(() => undefined);
    const stopWatching = watchForLateTicks();
    log("shown");
    return () => {
      releaseBackButton();
      stopWatching();
      log("hidden");
    };
  }, []);

  return (
    <View
      aria-modal
      accessibilityViewIsModal
      style={StyleSheet.absoluteFill}
      onTouchStart={() => log("touch")}
      onLayout={() => log("layout")}
    >
      <AppFeedbackLayer>
        <ConfirmDialogContent
          title={t("onboarding.minorMode.title")}
          message={t("onboarding.minorMode.message")}
          cancelLabel={t(submitting ? "onboarding.minorMode.saving" : "onboarding.minorMode.decline")}
          confirmLabel={t("onboarding.minorMode.confirm")}
          cancelDisabled={submitting}
          confirmDisabled={submitting}
          onCancel={() => {
            log("decline", { submitting });
            if (!submitting) void dismissMinorModePrompt();
          }}
          onConfirm={() => {
            log("confirm");
            router.navigate("/settings/minor-mode/password");
          }}
        />
      </AppFeedbackLayer>
    </View>
  );
}

/**
 * Logs when the JavaScript thread is blocked. Taps get lost then, which may be why a user couldn't answer the prompt.
 */
function watchForLateTicks(): () => void {
  let reference = performance.now();
  const stopListening = appState.subscribe(() => {
    reference = performance.now();
  });
  const timer = systemClock.setInterval(() => {
    const now = performance.now();
    const delayMs = Math.round(now - reference - TICK_MS);
    reference = now;
    if (appState.isActive() && delayMs > LATE_MS) log("js-delay", { delayMs });
  }, TICK_MS);
  return () => {
    systemClock.clearInterval(timer);
    stopListening();
  };
}
