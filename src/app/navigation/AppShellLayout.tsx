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
  // Nothing is left to ask, and this address shows only the brand.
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
      {/* Banners and notices must not delay the start. */}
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

/** The progress of a sync that brings most of the account. Null for smaller syncs, which the user doesn't see. */
function useFirstFill(): number | null {
  return useCompanionSyncProgressStore(({ visible, startRevision, currentRevision, targetRevision }) =>
    visible && startRevision < targetRevision / 2
      ? companionSyncProgressRatio(startRevision, currentRevision, targetRevision)
      : null,
  );
}

type PageLookProps = { route: { name: string }; children: ReactElement };

/**
 * The navigator calls this function for all screens within one component, so hooks must be in a component of their own.
 */
const drawPage = (page: PageLookProps) => <PageLook {...page} />;

/**
 * Whether start-up has taken the user to their place. A chat's page that is drawn before would find no chat open, and
 * forget the user's place.
 */
const RoutedContext = createContext(false);

const OWN_SCENE = /^(chat\/(index|private)|phone\/(index|me|friends|plaza)|theater\/.*|skins\/\[skinId\]\/index)$/;

/**
 * Gives ordinary pages the user's skin; conversations and the studio do that themselves. Until start-up has chosen the
 * page, the brand covers them all: drawing them before would only delay the start.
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

/** If the user hasn't chosen a starting mode yet, chooses the phone for them: no page asks for it. */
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
