/*
 * Turns the sign-in phase of the app store into a destination: a redirect, a loading screen or the
 * sign-in panel. The panel gets its state from the store and hands its actions to `navigation`.
 */
import { Redirect } from "expo-router";
import { useMarkStartupReady } from "@/core/startupReady";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import { BrandPrelude } from "@/ui/brand/BrandPrelude";
import { AuthPanel } from "./signIn/AuthPanel";
import { useSessionRestore } from "./useSessionRestore";

export function AuthRoutePage() {
  const authPhase = useAppStore((state) => state.authPhase);
  const authenticating = useAppStore((state) => state.authenticating);
  const sendingRegistrationCode = useAppStore((state) => state.sendingRegistrationCode);
  const authError = useAppStore((state) => state.authError);
  const mustMigrate = useAppStore((state) => state.requiresOnboarding && state.needsLegacyMigration);
  const navigation = useAppNavigation();

  // Only the panel counts as ready here; while the session is being checked, start-up isn't marked
  // as done. Both hooks must stay above the early returns, as hooks have to run on every render.
  useMarkStartupReady(authPhase === "logged_out");
  useSessionRestore();

  // Must come before the next check, which sends every authenticated user to the chat.
  if (authPhase === "authenticated" && mustMigrate) return <Redirect href="/legacy-onboarding" />;
  if (authPhase === "authenticated" || authPhase === "offline_with_ticket") return <Redirect href="/chat" />;
  if (authPhase === "checking_session") return <BrandPrelude mode="loading" />;
  return (
    <AuthPanel
      bootstrapping={false}
      authenticating={authenticating}
      sendingRegistrationCode={sendingRegistrationCode}
      error={authError}
      onLogin={(identifier, password) => void navigation.login(identifier, password)}
      onSendRegistrationEmailCode={navigation.sendRegistrationEmailCode}
      onSendRegistrationPhoneCode={navigation.sendRegistrationPhoneCode}
      onRegisterWithEmail={(...values) => void navigation.registerWithEmail(...values)}
      onRegisterWithPhone={(...values) => void navigation.registerWithPhone(...values)}
    />
  );
}
