/*
 * Renders the built-in slots with fixture data and checks what users and screen readers get from
 * them. `draw` is the shared path: it looks a slot up by name and renders it with its data plus
 * one common light environment. A sweep covers every fixture state, and the tests after it pin
 * single behaviours such as disabled presses, grouping and spoken values. The last few also call
 * the appearance helpers directly, without rendering.
 */
import { fireEvent, render, screen, within } from "@testing-library/react-native";
import type { ComponentType } from "react";
import { Text } from "react-native";
import { slotStates } from "../../../e2e/fixtures-data/slotStates";
import { themeColors } from "../theme/colors";
import { defaultAppearance, resolveAppearance, shadowStyle } from "./appearance";
import type {
  PresentationColorScheme,
  PresentationEnvironment,
  PresentationSlotName,
  PresentationSlots,
} from "./types";
import * as builtin from "./index";

/**
 * Theme colours follow the scheme passed in, so `colors` and `colorScheme` can't disagree.
 */
const environment = (colorScheme: PresentationColorScheme = "light"): PresentationEnvironment => ({
  appearance: defaultAppearance,
  BrandLogo: () => null,
  colorScheme,
  colors: themeColors[colorScheme],
  width: 390,
  height: 844,
  safeArea: { top: 0, right: 0, bottom: 0, left: 0 },
  pageKind: "chat",
  page: {},
});
const ui = environment();
const states = slotStates(ui);

/**
 * `ui` is spread after `data`, so the environment wins wherever both define a prop. The cast is
 * needed because the props type differs from slot to slot.
 */
const draw = <Name extends PresentationSlotName>(name: Name, data: PresentationSlots[Name]) => {
  const Slot = builtin[name] as ComponentType<object>;
  return render(<Slot {...data} {...ui} />);
};

/**
 * Each call makes a new mock, so calls aren't shared between actions.
 */
const action = (label: string) => ({ label, onPress: jest.fn() });

// The cases come from the fixture's keys, so a slot added there is covered without touching this
// test.
test.each(Object.keys(states) as PresentationSlotName[])(
  "%s draws every state, and each control has a name",
  async (name) => {
    for (const data of Object.values(states[name]) as PresentationSlots[typeof name][]) {
      const { unmount } = await draw(name, data);
      for (const role of ["button", "radio", "checkbox", "switch", "tab"] as const) {
        for (const control of screen.queryAllByRole(role)) {
          // A control passes with either a label or some text of at least one character inside it.
          expect(control.props.accessibilityLabel || within(control).queryAllByText(/./).length).toBeTruthy();
        }
      }
      // Without this the next state would be queried together with the controls of the one before.
      await unmount();
    }
  },
);

// The radio reports itself as disabled but must still pass the press on, so the item can't simply
// be given a blocking `disabled`.
test("a choice that can't be made says so, and its press still explains why", async () => {
  const onPress = jest.fn();
  const Icon = states.Menu.memory!.Icon;
  await draw("Menu", { title: "Memory", items: [{ label: "Off", icon: "circle", unavailable: true, onPress }], Icon });
  await fireEvent.press(screen.getByRole("radio", { name: /Off/, disabled: true }));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test("a busy button takes no presses and says that it is busy", async () => {
  const onPress = jest.fn();
  await draw("Button", { label: "Save", busy: true, action: { onPress } });
  await fireEvent.press(screen.getByRole("button", { name: "Save", busy: true, disabled: true }));
  expect(onPress).not.toHaveBeenCalled();
});

// The slot is controlled: it asks for `false`, but stays checked because no new `value` is passed
// in.
test("a switch asks for the other value and keeps showing its own", async () => {
  const onValueChange = jest.fn();
  await draw("Switch", { label: "Sounds", value: true, onValueChange });
  await fireEvent.press(screen.getByRole("switch", { name: "Sounds", checked: true }));
  expect(onValueChange).toHaveBeenCalledWith(false);
  screen.getByRole("switch", { checked: true });
});

test("a field shows its error in place of the hint", async () => {
  await draw("Field", { label: "Name", error: "Taken", hint: "Choose one", control: () => null });
  expect(screen.getByRole("alert")).toHaveTextContent("Taken");
  expect(screen.queryByText("Choose one")).toBeNull();
});

test("a static header takes no presses on the identity, whatever actions it is given", async () => {
  await draw("Header", { ...states.Header.full!, staticIdentity: true, modelAction: action("Change model") });
  screen.getByText("Mira");
  expect(screen.queryByRole("button", { name: "Change model" })).toBeNull();
});

// Missing and empty fields differ: without `timeText` and `actionItems` the ready-made nodes
// appear, while "" and [] suppress them.
test.each([
  ["ready-made parts where no fields are given", {}, ["ready time", "ready actions"]],
  ["nothing for empty fields", { timeText: "", actionItems: [] }, []],
  ["the time as text", { timeText: "09:41", actionItems: [] }, ["09:41"]],
])("a message shows %s", async (_, fields, texts) => {
  const body = <Text>Hello</Text>;
  const time = <Text>ready time</Text>;
  const actions = <Text>ready actions</Text>;
  const { Icon } = states.Menu.memory!;
  const shape = { text: "Hello", compact: false, showAvatar: false, customBubble: false };
  // `fields` is spread last so that each case can add to or override the shared props.
  await draw("Message", { role: "assistant", ...shape, body, time, actions, Icon, ...fields });
  const shown = ["ready time", "ready actions", "09:41"].filter((text) => screen.queryByText(text));
  expect(shown).toEqual(texts);
});

// Only C is flagged, so the groups must start at A, by position, and at C, by its flag.
test("the page me opens a group at its first entry and wherever one begins", async () => {
  const items = ["A", "B", "C", "D"].map((id, index) => ({
    ...{ id, label: id, icon: "x", badge: "", last: false, onPress: jest.fn() },
    first: id === "C",
    group: `group ${index}`,
  }));
  await draw("PhoneProfile", { items, switchMode: action("Switch"), Icon: states.Menu.memory!.Icon });
  expect(screen.getAllByText(/group/).map((caption) => caption.props.children)).toEqual(["group 0", "group 2"]);
  // Four entries plus the button that switches modes.
  expect(screen.getAllByRole("button")).toHaveLength(5);
});

test("a contact's row tells its latest message and how many wait, not the name alone", async () => {
  const mira = { id: "1", name: "Mira", preview: "Tofu pushed it", time: "08:22", unread: "3", avatar: null };
  await draw("PhoneList", { title: "Chats", count: "1", items: [{ ...mira, open: action("Mira") }] });
  // The item has no `muted`, so nothing stands for it between the time and the count.
  screen.getByRole("button", { name: "Mira", value: { text: "Tofu pushed it, 08:22, 3" } });
});

// Merging goes one level into each text role: `title` changes its size but keeps its font and line
// height.
test("a partial appearance keeps the defaults it doesn't speak of", () => {
  const { text, radius } = resolveAppearance({ text: { title: { fontSize: 20 } }, radius: { sheet: 8 } });
  expect(text).toEqual({ ...defaultAppearance.text, title: { ...defaultAppearance.text.title, fontSize: 20 } });
  expect(radius).toEqual({ ...defaultAppearance.radius, sheet: 8 });
});

test("shadows fade plain colours and leave others as they are", () => {
  // An opacity of 0.18 gives 0.18 * 255 = 45.9, rounded to 46, which is "2e" in hex.
  expect(shadowStyle(ui, "knob")).toEqual([{ offsetX: 0, offsetY: 1, blurRadius: 3, color: "#2A23212e" }]);
  const colors = { ...ui.colors, shadow: "rgb(0 0 0 / 20%)" };
  // A colour that isn't six-digit hex can't take the two extra digits, so both shadow layers keep
  // it unchanged.
  expect(shadowStyle({ ...ui, colors }, "float").map(({ color }) => color)).toEqual([colors.shadow, colors.shadow]);
});

test.each([true, false])("an account card points on only where it leads (disabled: %s)", async (disabled) => {
  // Printing the icon's name as text lets the test find the chevron by its name.
  const Icon = ({ name }: { name: string }) => <Text>{name}</Text>;
  const open = { ...action("Lin"), disabled };
  await draw("PhoneAccount", { name: "Lin", identifier: "lin@ostrel.local", avatar: null, badge: "", open, Icon });
  expect(screen.queryAllByText("chevron-right")).toHaveLength(disabled ? 0 : 1);
});
