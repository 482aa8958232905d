/*
 * Feeds short skins to the binding analysis and checks how often it finds a host feature in each
 * way that the skin can draw. Every text is put behind the same imports and types, compiled to a
 * program and analysed as the export Panel. Most tests compare only the counts taken from the
 * messages, where an empty list means that nothing was reported. The rest cover groups, hidden
 * controls, components of the wrong shape, and projects whose branches multiply beyond a limit.
 */
import type { UIBindingRequirement, UIDiagnostic } from "@ostrel/loom-ui";
import { bindingAnalysis } from "./bindingAnalysis";
import { programOf, ts } from "./rules.testing";

const imports = `
import { cloneElement, createElement, memo, useCallback, type ReactNode } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
type Action = { label: string; onPress: () => void };
type Props = { send: Action; more?: Action; mode: string; busy: boolean; body: ReactNode; rows: Action[]; wrap: (node: ReactNode) => ReactNode };
`;

/**
 * A use counts only if both parts match: the value at send.onPress, given as the attribute
 * onPress.
 */
const send: UIBindingRequirement = { description: "Send", sources: [{ path: "send.onPress", prop: "onPress" }] };

function analyse(text: string, requirements = [send]): UIDiagnostic[] {
  const diagnostics: UIDiagnostic[] = [];
  const { program, entry } = programOf(imports + text);
  bindingAnalysis({ ts, program, entry, bindings: { Panel: requirements }, diagnostics });
  return diagnostics;
}

/** How often the analysis found the feature in each branch that it complains about. */
const counts = (text: string, requirements = [send]) =>
  analyse(text, requirements).map(({ message }) => /当前 (\d+) 次/.exec(message)?.[1] ?? message);

/**
 * Helpers go in `before`, on the same line as the component.
 */
const panel = (drawn: string, before = "") => `${before} export function Panel(ui: Props) { return ${drawn}; }`;

describe("what a slot draws", () => {
  // Each row binds the action exactly once in every branch, by a different route, so any report
  // means that the analysis lost track or counted twice. Some rows also need values to be known: a
  // frame that returns null when it gets a head passes only if the analysis sees that no head was
  // given.
  it.each<[rule: string, text: string]>([
    ["an element's own attribute", panel("<Pressable onPress={ui.send.onPress} />")],
    ["a function that calls the host's", panel("<Pressable onPress={() => { ui.send.onPress(); }} />")],
    [
      "a function that another one calls with the action",
      panel(
        "<Pressable onPress={() => press(ui.send, 1)} />",
        "const press = (action: Action, times: number) => { if (times) action.onPress(); };",
      ),
    ],
    ["a function that React keeps", panel("<Pressable onPress={useCallback(() => ui.send.onPress(), [])} />")],
    ["an action spread over a control", panel("<Pressable accessibilityRole='button' {...ui.send} />")],
    [
      "names for parts of the props",
      "export const Panel = (ui: Props) => { const { send: { onPress: a }, send } = ui; const press = send.onPress; return <Pressable onPress={press} />; }",
    ],
    ["children and fragments", panel("<View>{' '}<><View><Pressable onPress={ui.send.onPress} /></View></></View>")],
    [
      "a constant that holds an element",
      "export function Panel(ui: Props) { const button = <Pressable onPress={ui.send.onPress} />; return <View>{button}</View>; }",
    ],
    [
      "both outcomes of a condition",
      panel("ui.busy ? <Pressable onPress={ui.send.onPress} /> : <View><Pressable onPress={ui.send.onPress} /></View>"),
    ],
    [
      "a choice of content",
      panel(
        "<View>{ui.busy ? null : ui.body}{(ui.busy && null) ?? <Pressable onPress={ui.send.onPress} />}</View>",
      ).replace("(ui.busy && null) ??", ""),
    ],
    [
      "an early return",
      "export function Panel(ui: Props) { if (ui.busy) { return <Pressable {...ui.send} />; } else if (ui.more) return <Pressable {...ui.send} />; return <Pressable {...ui.send} />; }",
    ],
    [
      "createElement and cloneElement",
      panel("cloneElement(createElement(View, { style: {} }, createElement(Pressable, { onPress: ui.send.onPress })))"),
    ],
    [
      "a component that gets the action",
      panel(
        "<Button action={ui.send} />",
        "function Button({ action }: { action: Action }) { return <Pressable onPress={action.onPress} />; }",
      ),
    ],
    [
      "a component that gets everything",
      panel(
        "<Button {...ui} mode='x' />",
        "const Button = memo((props: Props) => <Pressable onPress={props.send.onPress} />);",
      ),
    ],
    [
      "a component that gets an object written out",
      panel(
        "<Button action={{ label: '', onPress: ui.send.onPress }} />",
        "const Button = (props: { action: Action }) => <Pressable onPress={props.action.onPress} />;",
      ),
    ],
    [
      "a component that draws what it is given",
      panel(
        "<Frame head={<Pressable {...ui.send} />}><Text>a</Text></Frame>",
        "const Frame = ({ head, children }: { head?: ReactNode; children: ReactNode }) => <View>{head}{children}</View>;",
      ),
    ],
    [
      "what is given decides what is drawn",
      panel(
        "<Frame><Pressable {...ui.send} /></Frame>",
        "const Frame = (props: { head?: ReactNode; children: ReactNode }) => { if (props.head) return null; return props.children ?? null; };",
      ),
    ],
    [
      "a function that draws",
      panel(
        "<View>{button(ui.send)}</View>",
        "const button = (action: Action, size = 4) => <Pressable onPress={action.onPress} />;",
      ),
    ],
    ["a function of the host that draws", panel("ui.wrap(<Pressable {...ui.send} />)")],
  ])("follows %s", (_rule, text) => {
    expect(counts(text)).toEqual([]);
  });

  // Only the branches that fail are listed: "ui.busy ? null : button" gives a single "0", for the
  // busy side. An attribute after a spread replaces the one from it, and the same value on
  // onLongPress is no match. A component that draws itself must end the search with nothing found,
  // and so must a function that can end without a return.
  it.each<[text: string, counts: string[]]>([
    [panel("<Pressable />"), ["0"]],
    [panel("<View><Pressable {...ui.send} /><Pressable onPress={ui.send.onPress} /></View>"), ["2"]],
    [panel("ui.busy ? null : <Pressable {...ui.send} />"), ["0"]],
    [panel("<Pressable {...ui.send} onPress={() => {}} />"), ["0"]],
    [panel("<Pressable onLongPress={ui.send.onPress} />"), ["0"]],
    [
      panel("<Frame><Pressable {...ui.send} /></Frame>", "const Frame = (props: { children: ReactNode }) => <View />;"),
      ["0"],
    ],
    [panel("<Deep ui={ui} />", "const Deep = (props: { ui: Props }): ReactNode => <Deep ui={props.ui} />;"), ["0"]],
    ["export function Panel(ui: Props) { if (ui.busy) return <Pressable {...ui.send} />; }", ["0"]],
  ])("counts what is missing or twice: %s", (text, expected) => {
    expect(counts(text)).toEqual(expected);
  });

  // A row's path has no index: onPress of any row is "rows.onPress". Mapping all of ui.rows counts
  // as one use, while slice(1) may leave rows out and therefore counts as none.
  it("counts a list once, when it is the whole one", () => {
    const open = { description: "Open", sources: [{ path: "rows.onPress", prop: "onPress" }] };
    const list = (rows: string) =>
      panel(`<View>{${rows}.map((row) => <Pressable key={row.label} onPress={row.onPress} />)}</View>`);
    expect(counts(list("ui.rows"), [open])).toEqual([]);
    expect(counts(list("ui.rows.slice(1)"), [open])).toEqual(["0"]);
  });

  // The view without a button is drawn when the mode isn't "edit" or when ui.more is absent. Under
  // the first condition both cases are ruled out, so nothing is missing. Under "ui.more" alone, a
  // skin with ui.more in another mode still draws the plain view, hence one "0". The constant
  // `editing` has to be recognised as the comparison that it holds.
  it("holds a requirement to the branches on which it applies", () => {
    const text = `export function Panel(ui: Props) {
      const editing = ui.mode === "edit";
      if (!editing || !ui.more) return <View />;
      return <Pressable {...ui.send} />;
    }`;
    expect(counts(text, [{ ...send, when: 'ui.mode === "edit" && ui.more' }])).toEqual([]);
    expect(counts(text, [{ ...send, when: "ui.more" }])).toEqual(["0"]);
  });

  // Both features are bound once in either drawing, so only the shared control makes the
  // difference. The finding names "Hold" because it is checked second, against the control already
  // noted for "Send".
  it("holds a group on one control", () => {
    const hold = { description: "Hold", sources: [{ path: "more.onPress", prop: "onLongPress" }], group: "send" };
    const both = [{ ...send, group: "send" }, hold];
    expect(counts(panel("<Pressable {...ui.send} onLongPress={ui.more?.onPress} />"), both)).toEqual([]);
    expect(
      counts(panel("<View><Pressable {...ui.send} /><Pressable onLongPress={ui.more?.onPress} /></View>"), both),
    ).toEqual([expect.stringContaining("必须在同一个控件上绑定「Hold」")]);
  });
});

// The three texts fail for different reasons: the export is a call to memo and not a function, its
// parameter is destructured, or there is no Panel at all.
it.each([
  "export const Panel = memo((ui: Props) => <Pressable {...ui.send} />);",
  "export function Panel({ send }: Props) { return <Pressable {...send} />; }",
  "export const other = 1;",
])("asks for a plain component: %s", (text) => {
  expect(counts(text)).toEqual([expect.stringContaining("必须使用具名 props 参数的函数组件")]);
});

it("says where a body can't be followed", () => {
  const text =
    "export function Panel(ui: Props) { for (const row of ui.rows) return null; return <Pressable {...ui.send} />; }";
  // This is the only finding expected: no complaint about a missing binding may come with it.
  // Column 36 is the "for" after the opening of the function.
  expect(analyse(text)).toEqual([
    expect.objectContaining({ code: "UI_BINDING_STRUCTURE", file: "index.tsx", line: 6, column: 36 }),
  ]);
});

describe("a feature stays in reach", () => {
  // An ancestor's opacity hides the button while a sibling's doesn't, and one possible outcome of
  // "none" in a style function is enough to report. The last row expects two findings in this
  // order: the control's own attribute, then that of its ancestor.
  it.each<[drawn: string, hidden: string[]]>([
    ["<View style={{ opacity: 0 }}><Pressable {...ui.send} /></View>", ["opacity"]],
    ["<Pressable {...ui.send} style={({ pressed }) => [{ display: pressed ? 'none' : 'flex' }]} />", ["display"]],
    ["<View><View style={{ opacity: 0 }} /><Pressable {...ui.send} /></View>", []],
    [
      "<View pointerEvents='none'><Pressable {...ui.send} disabled /></View>",
      ["触摸不能通过 disabled", "触摸不能通过 pointerEvents"],
    ],
  ])("%s", (drawn, hidden) => {
    expect(analyse(panel(drawn)).map(({ message }) => message)).toEqual(
      hidden.map((name) => expect.stringContaining(name)),
    );
  });
});

// The props are `any` here because the generated names, such as ui.a0 and ui.a59, aren't part of
// Props.
describe("projects that branch without end", () => {
  const many = (count: number, line: (index: number) => string) =>
    Array.from({ length: count }, (_, index) => line(index)).join("\n");
  const button = "<Pressable {...ui.send} />";

  // Sixty independent conditions give 2^60 combinations, too many to list. These pass only because
  // branches that draw the same features are merged as the analysis goes, which keeps the list
  // short.
  it.each<[name: string, text: string]>([
    [
      "ifs that fall through",
      `export function Panel(ui: any) { ${many(60, (i) => `if (ui.a${i}) { ui.b(); }`)} return ${button}; }`,
    ],
    [
      "constants that choose",
      `export function Panel(ui: any) { const v0 = ${button}; ${many(60, (i) => `const v${i + 1} = ui.a${i} ? v${i} : v${i};`)} return v60; }`,
    ],
    [
      "conditions of conditions",
      `export function Panel(ui: any) { const c0 = ui.a; ${many(60, (i) => `const c${i + 1} = c${i} && c${i} || !c${i};`)} return c60 ? ${button} : ${button}; }`,
    ],
    [
      "decorations",
      `export function Panel(ui: any) { return <View>${many(60, (i) => `{ui.a${i} ? <Text>a</Text> : null}`)}${button}</View>; }`,
    ],
  ])("are no matter where nothing is lost: %s", (_name, text) => {
    expect(counts(text)).toEqual([]);
  });

  // With conditional buttons no two combinations draw the same set, so nothing merges: seven give
  // 2^7 = 128 branches and an eighth gives 256. The components draw one button either way, but
  // each of 40 levels follows the next one twice, which would take 2^40 visits.
  it.each<[name: string, text: string]>([
    [
      "conditions that all count",
      `export function Panel(ui: any) { return <View>${many(30, (i) => `{ui.a${i} ? ${button} : null}`)}</View>; }`,
    ],
    [
      "components that double",
      `${many(40, (i) => `const C${i + 1} = ({ ui }: any) => ui.a${i} ? <C${i} ui={ui} /> : <C${i} ui={ui} />;`)} const C0 = ({ ui }: any) => ${button}; export function Panel(ui: any) { return <C40 ui={ui} />; }`,
    ],
  ])("are refused where they can't be counted: %s", (_name, text) => {
    // Other findings may accompany the refusal, so the list only has to contain it.
    expect(counts(text)).toContainEqual(expect.stringContaining("的功能分支超过 128 条"));
  });
});
