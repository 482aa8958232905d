export * from "./colors";
export { colorChannels, withAlpha } from "./color";
export { useTheme, type ThemeContextValue } from "./context";
export { OstrelLogo } from "./OstrelLogo";
export { ostrelLogoGeometry } from "./logoGeometry";
export { ThemeProvider } from "./ThemeProvider";
export { contentHeight, ThemePreview, ThemeScope } from "./ThemeScope";
