/*
 * Wraps the router's stack so that its layouts share one look and one way of opening pages. It
 * replaces the navigation theme's background with the surface colour, puts each screen inside
 * OpenedPage, and declares the given identities as screens. A caller's options may override the
 * hidden header, but not the back gesture, which is set last.
 */
import {
  Stack,
  ThemeProvider as NavigationThemeProvider,
  useRootNavigationState,
  useTheme as useNavigationTheme,
} from "expo-router";
import { useMemo, type ComponentProps, type ReactNode } from "react";
import type { RouteIdentity } from "@/core/navigation/routeIdentities";
import { routesWithInnerHistory } from "@/core/navigation/stackState";
import { useTheme } from "@/slots/theme";
import { useGuardedChange } from "@/ui/touch/TouchGuard";

type AppStackProps = Omit<ComponentProps<typeof Stack>, "children"> & { identities?: Record<string, RouteIdentity> };

/** The stack of every layout: no headers, the theme's surface behind the screens. */
export function AppStack({ screenOptions, screenLayout, identities = {}, ...stack }: AppStackProps) {
  const { colors } = useTheme();
  const theme = useNavigationTheme();
  const state = useRootNavigationState();
  // Holds route keys. A screen whose key is in it gets no swipe back, and this is worked out anew
  // whenever the root navigation state changes.
  const withInnerHistory = useMemo(() => routesWithInnerHistory(state), [state]);
  const surfaceTheme = useMemo(
    () => ({ ...theme, colors: { ...theme.colors, background: colors.surface } }),
    [theme, colors.surface],
  );
  return (
    <NavigationThemeProvider value={surfaceTheme}>
      <Stack
        {...stack}
        screenLayout={(screen) => <OpenedPage>{screenLayout?.(screen) ?? screen.children}</OpenedPage>}
        screenOptions={(screen) => ({
          headerShown: false,
          ...(typeof screenOptions === "function" ? screenOptions(screen) : screenOptions),
          gestureEnabled: !withInnerHistory.has(screen.route.key ?? ""),
        })}
      >
        {Object.entries(identities).map(([name, identity]) => (
          <Stack.Screen key={name} name={name} dangerouslySingular={identity} />
        ))}
      </Stack>
    </NavigationThemeProvider>
  );
}

/**
 * A component of its own because screenLayout is a plain function that the navigator calls, where
 * a hook would not belong to the single page.
 */
function OpenedPage({ children }: { children: ReactNode }) {
  useGuardedChange();
  return children;
}
