import { handMadeSkin } from "@ostrel/loom-ui/testing";
import { act, render, screen } from "@testing-library/react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { Presentation, PresentationScope, uiRuntime } from "../seam";
import { ThemeProvider } from "../theme";
import { runtimeOptions } from ".";

const insets = { top: 0, right: 0, bottom: 0, left: 0 };
const notice = { kind: "empty", text: "Nothing here yet", fill: "#eee", hasBackground: false } as const;
const back = { label: "Back", onPress: () => undefined };

const page = (
  <SafeAreaProvider initialMetrics={{ frame: { x: 0, y: 0, width: 390, height: 844 }, insets }}>
    <ThemeProvider>
      <PresentationScope>
        <Presentation name="Notice" data={notice} />
        <Presentation name="ReturnToLatest" data={{ follow: back }} />
      </PresentationScope>
    </ThemeProvider>
  </SafeAreaProvider>
);

const wear = async (source: string) => {
  const skin = await handMadeSkin(runtimeOptions, { "index.tsx": source });
  await act(() => uiRuntime.receive(skin));
  return skin.version;
};

it("recolours a page and redraws one slot of it; a theme that fails ends the skin with one report", async () => {
  await render(page);
  await wear(`
    const { jsx } = require("react/jsx-runtime");
    const { Text } = require("react-native");
    exports.theme = () => ({ colorScheme: "dark", colors: { ink: "#123456" } });
    exports.Notice = (ui) => jsx(Text, { style: { color: ui.colors.ink }, children: ui.colorScheme + ": " + ui.text });
  `);
  const shown = screen.getByText("dark: Nothing here yet");
  expect(shown).toHaveStyle({ color: "#123456" });
  expect(shown).toHaveProp("maxFontSizeMultiplier", 1.3);
  expect(screen.getByLabelText("Back")).toBeOnTheScreen();

  const results = new Set<unknown>();
  const stop = uiRuntime.subscribe(() => results.add(uiRuntime.getState("chat")?.result));
  const version = await wear(`exports.theme = () => undefined`);
  stop();
  expect(screen.getByText("dark: Nothing here yet")).toBeOnTheScreen();
  expect([...results].filter(Boolean)).toEqual([expect.objectContaining({ version, phase: "rolled_back" })]);

  await act(() => uiRuntime.reset());
  expect(screen.getByText("Nothing here yet")).toBeOnTheScreen();
});

it.each([
  ["uses a hook", `() => ({ colorScheme: require("react-native").useColorScheme() })`, "UI_HOOK"],
  ["keeps state", `() => { require("react").useState(0); return {} }`, "UI_HOOK"],
  ["fails when it is read", `() => ({ get colors() { throw new Error("late") } })`, "late"],
])("a theme that %s costs the skin, not the page", async (_, theme, error) => {
  await render(page);
  const results = new Set<unknown>();
  const stop = uiRuntime.subscribe(() => results.add(uiRuntime.getState("chat")?.result));
  await wear(`exports.theme = ${theme}`);
  stop();
  expect(screen.getByText("Nothing here yet")).toBeOnTheScreen();
  const failed = { phase: "rolled_back", error: expect.stringContaining(error) as string };
  expect([...results].filter(Boolean)).toEqual([expect.objectContaining(failed)]);
});

it("the system's colour scheme is the app's own for a skin", async () => {
  await render(page);
  await wear(`
    const { jsx } = require("react/jsx-runtime");
    const { Text, useColorScheme } = require("react-native");
    exports.theme = () => ({ colorScheme: "dark" });
    exports.Notice = () => jsx(Text, { children: "It is " + useColorScheme() });`);
  expect(screen.getByText("It is dark")).toBeOnTheScreen();
  await act(() => uiRuntime.reset());
});
