import { Redirect, unstable_useIsNavigating as useIsNavigating, usePathname } from "expo-router";
import { createContext, useContext, useEffect, useRef, useState, type ReactElement } from "react";
import { StyleSheet, View } from "react-native";
import { useShallow } from "zustand/react/shallow";
import { shellRouteIdentities } from "@/core/navigation/routeIdentities";
import { BusinessRevealContext } from "@/core/revealContext";
import { useMarkStartupReady } from "@/core/startupReady";
import { useLocalChatsProjection } from "@/data/projections/chats";
import { companionSyncProgressRatio, useCompanionSyncProgressStore } from "@/data/sync/progress";
import { MinorModeOnboardingPrompt } from "@/features/account/MinorModeOnboardingPrompt";
import { UsernameInitPanel } from "@/features/account/UsernameInitPanel";
import { MessageBanners } from "@/features/banners/MessageBanners";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import { ProductPresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BrandPrelude } from "@/ui/brand/BrandPrelude";
import { AppStack } from "./AppStack";
import { Notices } from "./Notices";
import { selectSessionEntry } from "./sessionEntry";
import { useStartupRouting } from "./useStartupRouting";

const MINOR_MODE_ENTRY = "/minor-mode-entry";
const MINOR_MODE_PASSWORD = "/settings/minor-mode/password";

/** Everything that a signed-in user sees, with the questions that come before it. */
export function AppShellLayout() {
  const { colors } = useTheme();
  const pathname = usePathname();
  const isRevealed = useContext(BusinessRevealContext);
  const { isRouting, goToHeldTarget } = useStartupRouting();
  const isNavigating = useIsNavigating();
  const entry = useAppStore(useShallow(selectSessionEntry));
  const isAskedAfterSignIn = useAppStore((state) => state.minorModeLoginPromptPending);
  const inMinorMode = useAppStore((state) => state.me?.minorModeEnabled ?? false);
  const onboarding = entry.kind === "online" ? entry.onboarding : null;
  const isSignedIn = entry.kind === "online" || entry.kind === "offline";
  useMarkStartupReady(isSignedIn && !isRouting);
  useChosenStartMode(onboarding === "mode");

  const asksMinorMode = entry.kind === "online" && (onboarding === "minor" || (isAskedAfterSignIn && !onboarding));
  // Answered, in either way: the brand alone has nothing more to show.
  const isEntryDone = pathname === MINOR_MODE_ENTRY && isSignedIn && !isRouting && !asksMinorMode && !onboarding;
  useEffect(() => {
    if (isEntryDone) goToHeldTarget();
  }, [isEntryDone, goToHeldTarget]);

  const promptsMinorMode = asksMinorMode && pathname !== MINOR_MODE_PASSWORD;
  const fill = useFirstFill();
  const isCovered = onboarding === "profile" || promptsMinorMode || isRouting || fill !== null;

  if (entry.kind === "login") return <Redirect href="/auth" />;
  // The phone is closed in minor mode, whichever way leads there.
  if (inMinorMode && /^\/phone(\/|$)/.test(pathname)) return <Redirect href="/chat" />;
  return (
    <View style={[styles.fill, { backgroundColor: colors.surface }]}>
      <View
        style={styles.fill}
        aria-hidden={isCovered}
        importantForAccessibility={isCovered ? "no-hide-descendants" : "auto"}
      >
        <RoutedContext value={!isRouting && !isNavigating}>
          <AppStack identities={shellRouteIdentities} screenLayout={drawPage} />
        </RoutedContext>
      </View>
      {onboarding === "profile" && <FirstRunProfile />}
      {promptsMinorMode && <MinorModeOnboardingPrompt />}
      {/* What comes by itself holds up no start. */}
      {isRevealed && (
        <>
          <MessageBanners enabled={entry.kind === "online" && !onboarding && !isCovered && !inMinorMode} />
          <Notices enabled={entry.kind === "online" && !isCovered} />
        </>
      )}
      {isRevealed && (isRouting || fill !== null) && (
        <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.surface }]}>
          {fill === null ? <BrandPrelude mode="loading" /> : <BrandPrelude mode="syncing" progress={fill} />}
        </View>
      )}
    </View>
  );
}

/** How much has come, while the device still lacks most of the account. One that only lags behind catches up unseen. */
function useFirstFill(): number | null {
  return useCompanionSyncProgressStore(({ visible, startRevision, currentRevision, targetRevision }) =>
    visible && startRevision < targetRevision / 2
      ? companionSyncProgressRatio(startRevision, currentRevision, targetRevision)
      : null,
  );
}

type PageLookProps = { route: { name: string }; children: ReactElement };

/** The navigator calls this as a function, for all screens within one component of its own: hooks need another. */
const drawPage = (page: PageLookProps) => <PageLook {...page} />;

/** Whether the user is at their place. Earlier, an open chat's page would find no chat open and forget that place. */
const RoutedContext = createContext(false);

const OWN_SCENE = /^(chat\/(index|private)|phone\/(index|me|friends|plaza)|theater\/.*|skins\/\[skinId\]\/index)$/;

/**
 * Ordinary pages wear the user's skin as such; conversations and the studio set their own scene. Until start-up has led
 * to one of them the brand covers them all: drawn before, they would only hold it up.
 */
function PageLook({ route, children }: PageLookProps) {
  const isRouted = useContext(RoutedContext);
  const [isDrawn, setDrawn] = useState(isRouted);
  if (isRouted && !isDrawn) setDrawn(true);
  if (!isDrawn) return null;
  if (OWN_SCENE.test(route.name)) return children;
  return <ProductPresentationScope>{children}</ProductPresentationScope>;
}

function FirstRunProfile() {
  const { goTo } = useAppNavigation();
  const { userId, onboardingSubmitting, legacyNoDataNotice, completeNewUserOnboarding } = useAppStore(
    useShallow((state) => ({
      userId: state.userId,
      onboardingSubmitting: state.onboardingSubmitting,
      legacyNoDataNotice: state.legacyNoDataNotice,
      completeNewUserOnboarding: state.completeNewUserOnboarding,
    })),
  );
  return (
    <View style={StyleSheet.absoluteFill}>
      <UsernameInitPanel
        userId={userId ?? ""}
        loading={onboardingSubmitting}
        legacyNoDataNotice={legacyNoDataNotice}
        onSubmit={async (profile) => {
          const target = await completeNewUserOnboarding(profile);
          goTo(target);
          return target !== null;
        }}
      />
    </View>
  );
}

/** An open choice of the starting mode is settled as the phone: the app asks for it nowhere. */
function useChosenStartMode(isOpen: boolean): void {
  const asked = useRef(false);
  useEffect(() => {
    if (!isOpen || asked.current) return;
    asked.current = true;
    const { onboardingModeProgress, activeBeingId, completeOnboardingModeSelection } = useAppStore.getState();
    const { beings } = useLocalChatsProjection.getState();
    const beingId = onboardingModeProgress?.beingId || activeBeingId || beings[0]?.beingId;
    if (beingId) void completeOnboardingModeSelection("phone", beingId);
  }, [isOpen]);
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
