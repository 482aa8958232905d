import { Redirect } from "expo-router";
import { useEffect, useRef } from "react";
import { useMarkStartupReady } from "@/core/startupReady";
import { BrandPrelude } from "@/presentation/brand/BrandPrelude";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import { LegacyOnboardingPage } from "./LegacyOnboardingPage";

/** Shows the migration to whom it concerns, and everybody else the way. */
export function LegacyOnboardingRoutePage() {
  const authPhase = useAppStore((state) => state.authPhase);
  const hasChat = useAppStore((state) => Boolean(state.activeChatId));
  const mustMigrate = useAppStore(
    (state) => state.requiresOnboarding && state.needsLegacyMigration && Boolean(state.legacyAccessToken),
  );
  const navigation = useAppNavigation();
  const restoring = useRef(false);

  useMarkStartupReady(authPhase === "authenticated" && mustMigrate);
  useEffect(() => {
    if (authPhase !== "checking_session" || restoring.current) return;
    restoring.current = true;
    void navigation.bootstrapAuth();
  }, [authPhase, navigation]);

  if (authPhase === "checking_session") return <BrandPrelude mode="loading" />;
  if (authPhase === "logged_out") return <Redirect href="/auth" />;
  if (authPhase !== "authenticated" || !mustMigrate) return <Redirect href={hasChat ? "/chat/private" : "/chat"} />;
  return <LegacyOnboardingPage />;
}
