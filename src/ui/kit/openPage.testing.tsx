import { Stack } from "expo-router";
import { renderRouter } from "expo-router/testing-library";
import type { ComponentType } from "react";
import { ThemeProvider } from "@/slots/theme";

const Layout = () => (
  <ThemeProvider>
    <Stack screenOptions={{ headerShown: false }} />
  </ThemeProvider>
);

/** Opens an address among these pages, with the real router and a clock that stands still until the test moves it. */
export const openPage = (initialUrl: string, pages: Record<string, ComponentType>) =>
  renderRouter({ _layout: Layout, ...pages }, { initialUrl });

export const Nothing = () => null;
