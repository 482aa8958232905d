import { useEffect, useState } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import {
  BubbleAccessibilityProvider,
  BubblePreferencesProvider,
  ChatFontSizeProvider,
  PhoneMessageTimeProvider,
  RecallDisplayProvider,
} from "@/conversation/messages";
import { LanguageProvider } from "@/core/i18n/LanguageProvider";
import { idleMoment } from "@/platform/clock";
import { beginRestore } from "@/session/signIn/restore";
import { loadRefreshToken } from "@/session/signIn/sessionKeys";
import { useAppStore } from "@/session/store";
import { ThemeProvider } from "@/slots/theme";
import { askAheadForCompatibility } from "./compatibilityGate";
import { basicsReady, brandDrawn } from "./moments";
import { holdNativeSplash } from "./nativeSplash";
import { OneWindow } from "./OneWindow";
import { RootContent } from "./RootContent";

holdNativeSplash();
// What only later screens need starts after the brand is there, so that it doesn't delay the brand or make it stay
// longer.
const isBrandSettled = Promise.all([brandDrawn.reached, basicsReady.reached]);
askAheadForCompatibility(isBrandSettled.then(idleMoment));
beginRestore(isBrandSettled);

/** The layout around every screen. */
export function RootLayout() {
  return (
    <OneWindow>
      <Providers />
    </OneWindow>
  );
}

function Providers() {
  return (
    <SafeAreaProvider>
      <ThemeProvider followSystem={useFollowSystemTheme()}>
        <LanguageProvider>
          <ChatFontSizeProvider>
            <RecallDisplayProvider>
              <PhoneMessageTimeProvider>
                <BubblePreferencesProvider>
                  <BubbleAccessibilityProvider>
                    <RootContent />
                  </BubbleAccessibilityProvider>
                </BubblePreferencesProvider>
              </PhoneMessageTimeProvider>
            </RecallDisplayProvider>
          </ChatFontSizeProvider>
        </LanguageProvider>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

/**
 * While nobody is signed in, the app follows the device's light or dark scheme. Null until it is known whether anyone
 * is signed in.
 */
function useFollowSystemTheme(): boolean | null {
  const authPhase = useAppStore((state) => state.authPhase);
  const [hasStoredSession, setHasStoredSession] = useState<boolean | null>(null);
  useEffect(() => {
    let mounted = true;
    void loadRefreshToken()
      .then((token) => token.trim() !== "")
      .catch((failure: unknown) => {
        console.warn("[OstrelStartup] session-probe-failed", failure);
        return false;
      })
      .then((stored) => mounted && setHasStoredSession(stored));
    return () => {
      mounted = false;
    };
  }, []);
  if (authPhase !== "checking_session") return authPhase === "logged_out";
  return hasStoredSession === null ? null : !hasStoredSession;
}
