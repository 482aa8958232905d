/*
 * Checks how stored choice, device scheme and nested scopes add up to the theme that components
 * read, and how colour texts are converted. The theme tests write to secure storage first, then
 * render a probe that shows its context as text.
 */
import { render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { platformFaults } from "@/platform/faults";
import { secureStorage } from "@/platform/secureStorage";
import { colorVariables } from "./ThemeScope";
import { colorChannels, ThemeProvider, ThemeScope, useTheme, withAlpha } from ".";

/**
 * Joins everything into one string, so that a single comparison covers mode, readiness, scheme and
 * two colours.
 */
function Probe({ name = "theme" }) {
  const { mode, ready, resolvedTheme, colors } = useTheme();
  return (
    <Text testID={name}>{[mode, ready ? "ready" : "waiting", resolvedTheme, colors.ink, colors.accent].join(" ")}</Text>
  );
}
const themeAt = (name = "theme") => screen.getByTestId(name).props.children;

const store = (mode: string) => secureStorage.set("ostrel_app_theme_mode", mode);

// A fault planned in one test must not reach the next.
afterEach(() => platformFaults.reset());

test("the stored choice rules once a session exists, the device before", async () => {
  await store("dark");
  const tree = (followSystem: boolean | null) => (
    <ThemeProvider followSystem={followSystem}>
      <Probe />
    </ThemeProvider>
  );
  await render(tree(null));
  // Null leaves the effective mode open: the choice is already loaded, but the device's light
  // scheme is drawn.
  expect(themeAt()).toBe("dark waiting light #2A2321 #BD4632");
  await screen.rerender(tree(true));
  expect(themeAt()).toBe("dark ready light #2A2321 #BD4632");
  await screen.rerender(tree(false));
  expect(themeAt()).toBe("dark ready dark #F5ECE8 #F4937D");
});

test("an unknown or unreadable choice follows the device", async () => {
  // `loadThemeMode` accepts only "light" and "dark", so this ends as "system".
  await store("sepia");
  await render(<ThemeProvider children={<Probe />} />);
  expect(themeAt()).toBe("system ready light #2A2321 #BD4632");
  // The choice is read again only by a newly mounted provider.
  await screen.unmount();

  const warning = jest.spyOn(console, "warn").mockImplementation(() => {});
  platformFaults.next("secureStorage.get", new Error("locked"));
  await render(<ThemeProvider children={<Probe />} />);
  expect(themeAt()).toBe("system ready light #2A2321 #BD4632");
  expect(warning).toHaveBeenCalledWith("[OstrelStartup] theme-restore-failed", new Error("locked"));
  warning.mockRestore();
});

test("a scope changes scheme and colours inside it, and leaves the user's choice alone", async () => {
  await store("light");
  const Group = () => <Text testID="group">{useTheme().colors.memoryLevels.low.icon}</Text>;
  await render(
    <ThemeProvider>
      <Probe name="outside" />
      <ThemeScope theme="dark" overrides={{ accent: "teal", ink: undefined, memoryLevels: "red" }}>
        <Probe name="inside" />
        <Group />
      </ThemeScope>
    </ThemeProvider>,
  );
  expect(themeAt("outside")).toBe("light ready light #2A2321 #BD4632");
  // The mode stays "light", since a scope passes on the enclosing one. Of the overrides only
  // `accent` counts: undefined isn't a colour text, and "red" would replace the whole
  // `memoryLevels` group.
  expect(themeAt("inside")).toBe("light ready dark #F5ECE8 teal");
  expect(themeAt("group")).toBe("#39D0E6");
});

test("colours become channels for the utility classes, and only the overlay keeps its alpha", () => {
  const colors = {
    surfaceRaised: "#2A2321",
    mediaScrim: "#FAF7F5BD",
    overlay: "#18181666",
    own: "teal",
    bad: "?",
    group: {},
  };
  // "#2A2321" is 2A, 23, 21 in hex, hence 42 35 33. "?" can't be read and `group` isn't a text, so
  // neither gets a variable.
  expect(colorVariables(colors)).toEqual({
    "--color-ostrel-surface-raised": "42 35 33",
    "--color-ostrel-media-scrim": "250 247 245",
    "--color-ostrel-overlay": "#18181666",
    "--color-ostrel-own": "0 128 128",
  });
});

test("an alpha replaces the one that a colour has; what can't be read stays", () => {
  // 0.65 * 255 is 165.75, rounded to 166, which is a6 in hex. "teal" and "#abc" don't have six
  // digits and take the way through `colorChannels`.
  expect(["#FAF7F5", "#FAF7F5BD", "teal", "#abc", "?"].map((color) => withAlpha(color, 0.65))).toEqual([
    "#FAF7F5a6",
    "#FAF7F5a6",
    "#008080a6",
    "#aabbcca6",
    "?",
  ]);
  expect(colorChannels("?")).toBeUndefined();
});
