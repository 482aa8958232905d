import { useLocalSearchParams } from "expo-router";
import { MinorModeOnboardingPrompt } from "@/account/MinorModeOnboardingPrompt";
import { MinorModeEntryPage } from "@/settings/MinorModeEntryPage";
import { MinorModePage } from "@/settings/MinorModePage";
import { MinorModePasswordPage } from "@/settings/MinorModePasswordPage";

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
