import type { UIRuntime } from "@ostrel/loom-ui";
import { useContext, useMemo, type ReactNode } from "react";
import type { StyleProp, ViewProps, ViewStyle } from "react-native";
import { useKeyboardVisible } from "@/platform/keyboard";
import { SystemBars } from "@/platform/systemBars";
import { resolveAppearance } from "../builtin/appearance";
import type { PresentationColorScheme, PresentationPageKind } from "../builtin/types";
import { ThemeScope, useTheme } from "../theme";
import { PresentationScopeContext } from "./contexts";
import { tokenColors, usePresentationEnvironment } from "./environment";
import { usePresentationInteractionLock } from "./Presentation";
import { systemUIRuntime, uiRuntime } from "./runtimes";
import { useScreenFocused } from "./screenFocus";
import { useSkinFunction } from "./skinFunction";

type PresentationScopeProps = {
  children?: ReactNode;
  runtime?: UIRuntime;
  width?: number;
  height?: number;
  /** False leaves the system's bars alone, whatever scheme the skin names. */
  systemBars?: boolean;
  pageKind?: PresentationPageKind;
  /** The scope fills its parent; `contentHeight` of the theme makes it as high as its content. */
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps["pointerEvents"];
};

/** Binds a runtime, a page kind and a size to a part of the tree, and restyles it with the skin's theme. */
export function PresentationScope({ children, systemBars = true, pageKind, style, ...own }: PresentationScopeProps) {
  const outer = useContext(PresentationScopeContext);
  const nearestTheme = useTheme();
  const enclosing = usePresentationEnvironment();
  const baseTheme = outer.baseTheme ?? nearestTheme;
  const runtime = own.runtime ?? outer.runtime;
  const width = own.width ?? outer.width;
  const height = own.height ?? outer.height;

  const environment = useMemo(
    () => ({
      ...enclosing,
      colors: tokenColors(baseTheme.colors),
      pageKind: pageKind ?? "chat",
      width: width ?? enclosing.width,
      height: height ?? enclosing.height,
    }),
    [enclosing, baseTheme, pageKind, width, height],
  );
  const theme = useSkinFunction("theme", runtime, environment);
  const appearance = useMemo(() => resolveAppearance(theme.appearance), [theme]);
  const typefaces = useMemo(() => {
    const { body, label, heading } = appearance.text;
    return { geist: body.fontFamily, "geist-medium": label.fontFamily, "geist-semibold": heading.fontFamily };
  }, [appearance]);
  const colorScheme = knownScheme(theme.colorScheme);
  const value = useMemo(
    () => ({ runtime, width, height, pageKind, baseTheme, active: true, appearance }),
    [runtime, width, height, pageKind, baseTheme, appearance],
  );

  return (
    <PresentationScopeContext.Provider value={value}>
      <ThemeScope
        base={baseTheme}
        theme={colorScheme}
        overrides={theme.colors}
        typefaces={typefaces}
        style={style}
        pointerEvents={own.pointerEvents}
      >
        {systemBars && colorScheme && <FocusedSystemBars scheme={colorScheme} />}
        {children}
      </ThemeScope>
    </PresentationScopeContext.Provider>
  );
}

/** A skin can name a scheme that doesn't exist. Without this check, the whole page would fail. */
const knownScheme = (scheme: unknown): PresentationColorScheme | undefined =>
  scheme === "light" || scheme === "dark" ? scheme : undefined;

function FocusedSystemBars({ scheme }: { scheme: PresentationColorScheme }) {
  return useScreenFocused() ? <SystemBars scheme={scheme} /> : null;
}

/** The scope of the app's ordinary pages. `system` keeps them in the built-in look. */
export function ProductPresentationScope({ children, system = false }: { children?: ReactNode; system?: boolean }) {
  return (
    <PresentationScope pageKind="product" runtime={system ? systemUIRuntime : uiRuntime}>
      <ProductInteractionGate />
      {children}
    </PresentationScope>
  );
}

/** Keeps a new skin waiting while the user types on the page. */
function ProductInteractionGate() {
  const focused = useScreenFocused();
  const typing = useKeyboardVisible();
  usePresentationInteractionLock(focused && typing);
  return null;
}
