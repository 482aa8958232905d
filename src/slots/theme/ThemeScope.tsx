import { useMemo, type ReactNode } from "react";
import { View, type StyleProp, type ViewProps, type ViewStyle } from "react-native";
import type { PresentationColorScheme } from "../builtin/types";
import { colorChannels } from "./color";
import { themeColors, type ThemeColors } from "./colors";
import { ThemeContext, useTheme, type ThemeContextValue, type Typefaces } from "./context";
import { ScopedVariables } from "./styling";

type ColorOverrides = Record<string, string | undefined>;

type ThemeScopeProps = {
  children?: ReactNode;
  /** Forces this scheme's palette. */
  theme?: PresentationColorScheme;
  overrides?: ColorOverrides;
  /** The enclosing scope's when absent. */
  typefaces?: Typefaces;
  /** The theme to start from, in place of the enclosing one. */
  base?: ThemeContextValue;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps["pointerEvents"];
};

/** For the `style` of a scope that is as high as its content; a scope fills its parent otherwise. */
export const contentHeight: ViewStyle = { flexGrow: 0, flexShrink: 1, flexBasis: "auto" };
const fill: ViewStyle = { flexGrow: 1, flexShrink: 1, flexBasis: 0 };

/**
 * Gives everything inside the colours of another scheme or of a presentation, to code and to utility classes alike; the
 * presentation's typefaces to classes alone.
 */
export function ThemeScope({ children, theme, overrides, base, style, pointerEvents, ...own }: ThemeScopeProps) {
  const enclosing = useTheme();
  const start = base ?? enclosing;
  const resolvedTheme = theme ?? start.resolvedTheme;
  const palette = theme ? themeColors[theme] : start.colors;
  const colors = useMemo(() => withOverrides(palette, overrides), [palette, overrides]);
  const { mode, ready, setMode } = enclosing;
  const typefaces = own.typefaces ?? enclosing.typefaces;
  const variables = useMemo(() => ({ ...colorVariables(colors), ...fontVariables(typefaces) }), [colors, typefaces]);
  const value = useMemo(
    () => ({ mode, ready, setMode, resolvedTheme, colors, typefaces }),
    [mode, ready, setMode, resolvedTheme, colors, typefaces],
  );
  return (
    <ThemeContext.Provider value={value}>
      <ScopedVariables variables={variables}>
        <View style={[fill, style]} pointerEvents={pointerEvents}>
          {children}
        </View>
      </ScopedVariables>
    </ThemeContext.Provider>
  );
}

function withOverrides(palette: ThemeColors, overrides?: ColorOverrides): ThemeColors {
  if (!overrides) return palette;
  const known: Record<string, unknown> = palette;
  // A skin can pass anything here. Values that aren't colours, and those that would replace a whole group, are ignored.
  const colors = Object.entries(overrides).filter(
    ([token, color]) => typeof color === "string" && typeof known[token] !== "object",
  );
  return { ...palette, ...Object.fromEntries(colors) };
}

/** Shows its children in one scheme, whatever the user chose. */
export function ThemePreview({ theme, children }: { theme: PresentationColorScheme; children?: ReactNode }) {
  return <ThemeScope theme={theme}>{children}</ThemeScope>;
}

const fontVariables = (typefaces: Partial<Typefaces> = {}) =>
  Object.fromEntries(
    Object.entries(typefaces).flatMap(([name, family]) =>
      typeof family === "string" ? [[`--font-${name}`, family]] : [],
    ),
  ) as Record<`--${string}`, string>;

/** The colours as the utility classes read them: bare channels, so that a class can add an opacity of its own. */
export function colorVariables(colors: object): Record<`--${string}`, string> {
  const variables: Record<`--${string}`, string> = {};
  for (const [token, color] of Object.entries(colors)) {
    if (typeof color !== "string") continue;
    const name = `--color-ostrel-${token.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}` as const;
    const channels = colorChannels(color);
    if (token === "overlay") variables[name] = color;
    else if (channels) variables[name] = `${channels.red} ${channels.green} ${channels.blue}`;
  }
  return variables;
}
