import { useEffect, useState, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { BusinessRevealContext } from "@/core/revealContext";
import { BrandPrelude } from "@/presentation/brand/BrandPrelude";
import { useTheme } from "@/presentation/theme";
import { hideNativeSplash } from "./nativeSplash";

/** "blocked": a full-screen notice of the root stands in the app's place. */
export type StartupState = "loading" | "blocked" | "ready";

type AppUpdatePresentationProps = {
  startupState: StartupState;
  /** Fonts, language and theme are restored. */
  ready: boolean;
  fontsReady: boolean;
  loadingLabel: string;
  children: ReactNode;
};

/** The brand in front of the app from the first frame until the app is revealed, once. */
export function AppUpdatePresentation({
  startupState,
  ready,
  fontsReady,
  loadingLabel,
  children,
}: AppUpdatePresentationProps) {
  const { colors } = useTheme();
  const [revealed, setRevealed] = useState(false);
  const mayReveal = ready && startupState === "ready";
  useEffect(() => {
    if (mayReveal) setRevealed(true);
  }, [mayReveal]);
  return (
    <BusinessRevealContext value={startupState === "ready"}>
      {children}
      {startupState === "loading" && !revealed && (
        <View
          testID="startup-cover"
          style={[StyleSheet.absoluteFill, { backgroundColor: colors.surface }]}
          onLayout={() => void hideNativeSplash()}
        >
          <BrandPrelude mode="loading" fontsReady={fontsReady} loadingLabel={loadingLabel} />
        </View>
      )}
    </BusinessRevealContext>
  );
}
