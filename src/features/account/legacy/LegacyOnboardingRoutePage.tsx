import { Redirect } from "expo-router";
import { useMarkStartupReady } from "@/core/startupReady";
import { useAppStore } from "@/session/store";
import { BrandPrelude } from "@/ui/brand/BrandPrelude";
import { useSessionRestore } from "../useSessionRestore";
import { LegacyOnboardingPage } from "./LegacyOnboardingPage";

/** Shows the migration to users who still have to migrate, and redirects everybody else. */
export function LegacyOnboardingRoutePage() {
  const authPhase = useAppStore((state) => state.authPhase);
  const hasChat = useAppStore((state) => Boolean(state.activeChatId));
  const mustMigrate = useAppStore((state) => state.requiresOnboarding && state.needsLegacyMigration);

  useMarkStartupReady(authPhase === "authenticated" && mustMigrate);
  useSessionRestore();

  if (authPhase === "checking_session") return <BrandPrelude mode="loading" />;
  if (authPhase === "logged_out") return <Redirect href="/auth" />;
  if (authPhase !== "authenticated" || !mustMigrate) return <Redirect href={hasChat ? "/chat/private" : "/chat"} />;
  return <LegacyOnboardingPage />;
}
