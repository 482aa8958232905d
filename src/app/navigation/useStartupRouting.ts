import { useGlobalSearchParams, useNavigation, usePathname, useRouter } from "expo-router";
import { useCallback, useEffect, useRef, useState } from "react";
import { resetShellStack, shellState, type RootNavigation, type StackRoute } from "@/core/navigation/shellStack";
import { keptForSession } from "@/core/sessionGuard";
import {
  loadBeingImagePickerRecoveryDraft,
  loadUserAvatarPickerRecoveryDraft,
  takeChatImportPickerRecoveryDraft,
} from "@/data/pickerRecovery";
import { useAppNavigation } from "@/session/appNavigation";
import { isMinorModePromptDue } from "@/session/firstSteps/onboardingStep";
import { isRestoreBegun } from "@/session/signIn/restore";
import type { ChatTarget } from "@/session/state";
import { useAppStore } from "@/session/store";

/**
 * The pages that were open when the shell was removed from the screen. That happens when an update covers the app, and
 * when Android creates a new window: after a change of the display size, or when a link opens the app after it was left
 * with the back button.
 */
const closedStack = keptForSession((): { routes?: StackRoute[] } => ({}));

/** Takes the user to where the app starts, once per restored session, or back to where they were before it was closed. */
export function useStartupRouting() {
  const authPhase = useAppStore((state) => state.authPhase);
  const router = useRouter();
  const navigation = useNavigation<RootNavigation>("/");
  const { goTo } = useAppNavigation();
  const toolPage = useOpenedToolPage();
  const hasRun = useRef(false);
  // After a sign-in, the sign-in itself takes the user to their place.
  const isRestoring = authPhase === "checking_session" || isRestoreBegun();
  const [stackToReopen] = useState(() => closedStack().routes);
  const hasToRoute = isRestoring || stackToReopen !== undefined;
  const [isRouting, setRouting] = useState(hasToRoute);
  /** Where the user goes once the minor-mode question is answered. */
  const heldTarget = useRef<ChatTarget | null>(null);

  useEffect(() => {
    if (isRouting) return;
    const stack = closedStack();
    // Undefined if the user has left the shell for another page: then there is nothing to reopen.
    return () => void (stack.routes = shellState(navigation)?.routes);
  }, [isRouting, navigation]);

  useEffect(() => {
    // If a retry restores the session, the user has to be taken to their place again.
    if (authPhase === "restore_failed") hasRun.current = false;
    else if (!hasRun.current) {
      hasRun.current = true;
      setRouting(hasToRoute);
      void route().finally(() => setRouting(false));
    }

    async function route(): Promise<void> {
      const target = await useAppStore.getState().bootstrapAuth();
      if (!target) return void (stackToReopen && resetShellStack(navigation, stackToReopen));
      const { me, userId, requiresOnboarding } = useAppStore.getState();
      if (isMinorModePromptDue(me)) {
        heldTarget.current = target;
        router.replace("/minor-mode-entry");
        return;
      }
      const mayReopen = target.kind !== "legacy_onboarding" && !requiresOnboarding && userId && !me?.minorModeEnabled;
      if (mayReopen && (await reopenInterruptedFlow(userId).catch(() => false))) return;
      goTo(target);
      if (toolPage) router.navigate(toolPage);
    }

    /** The image or file picker may have ended the app while it was in front. */
    async function reopenInterruptedFlow(userId: string): Promise<boolean> {
      const [chatImport, image, avatar] = await Promise.all([
        takeChatImportPickerRecoveryDraft(userId),
        loadBeingImagePickerRecoveryDraft(userId),
        loadUserAvatarPickerRecoveryDraft(userId),
      ]);
      if (chatImport) {
        router.replace({ pathname: "/beings/import/chat", params: { source: chatImport.source } });
        return true;
      }
      if (image && (image.mode === "new" || image.beingId)) return resetShellStack(navigation, beingImageStack(image));
      if (avatar?.page !== "personalization") return false;
      const source = sourceOf(avatar);
      return resetShellStack(navigation, [
        { name: startScreen(source) },
        { name: "settings/personalization", params: { source } },
      ]);
    }
  }, [authPhase, hasToRoute, stackToReopen, goTo, navigation, router, toolPage]);

  const goToHeldTarget = useCallback(() => {
    goTo(heldTarget.current ?? { kind: "chat_list" });
    heldTarget.current = null;
  }, [goTo]);

  return { isRouting, goToHeldTarget };
}

/** Developers open the pages of the UI studio by their address. These pages then open on top of the app's own. */
function useOpenedToolPage() {
  const pathname = usePathname();
  const params = useGlobalSearchParams();
  const [opened] = useState(() => (pathname.startsWith("/settings/ui-studio") ? { pathname, params } : undefined));
  return opened;
}

const sourceOf = (draft: { source: string }) => (draft.source === "phone" ? "phone" : "chat");
const startScreen = (source: string) => (source === "phone" ? "phone/me" : "chat/index");

function beingImageStack(draft: { mode: string; beingId: string; source: string }): StackRoute[] {
  const source = sourceOf(draft);
  const list = [{ name: startScreen(source) }, { name: "beings/index", params: { source } }];
  if (draft.mode === "new") return [...list, { name: "beings/new", params: { source } }];
  const params = { beingId: draft.beingId, source };
  const state = draft.mode === "current" ? { routes: [{ name: "index", params }] } : undefined;
  return [...list, { name: "beings/[beingId]", params, state }];
}
