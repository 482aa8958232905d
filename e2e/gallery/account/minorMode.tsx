/*
 * Shows one page of minor mode, chosen by `page`. The status and password pages return early; any
 * other value gives the entry page together with the onboarding prompt, which are mounted side by
 * side.
 */
import { useLocalSearchParams } from "expo-router";
import { MinorModeOnboardingPrompt } from "@/features/account/MinorModeOnboardingPrompt";
import { MinorModeEntryPage } from "@/features/settings/MinorModeEntryPage";
import { MinorModePage } from "@/features/settings/MinorModePage";
import { MinorModePasswordPage } from "@/features/settings/MinorModePasswordPage";

/** Minor mode: `?page=question|status|password`. */
export default function MinorMode() {
  const { page = "question" } = useLocalSearchParams<{ page?: string }>();
  if (page === "status") return <MinorModePage />;
  if (page === "password") return <MinorModePasswordPage />;
  return (
    <>
      <MinorModeEntryPage />
      <MinorModeOnboardingPrompt />
    </>
  );
}
