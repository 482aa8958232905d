/*
 * Tests how the compiler holds a skin to the nodes, types and modules that its host registers.
 * `diagnose` puts a JSX expression into a `Panel` component, compiles it against the shared
 * contract and returns each diagnostic as its code followed by its message. The tests compare
 * these strings or count them by their prefix. One compiler state serves all of them.
 */
import type { UINodeSpec, UIProjectContract } from "@ostrel/loom-ui";
import { inputOf } from "./compiler.testing";
import { createCompilerState } from "./createCompilerInstance";
import { loadTypeScript } from "./loadTypeScript";

const { ts, typeLibrary } = loadTypeScript();
/**
 * Calls of `diagnose` with the same contract share the caches of this state. A call with other
 * `changes` has another environment, so the state starts over for it.
 */
const { compile } = createCompilerState(ts, typeLibrary);

/**
 * Only `title` lacks `required: false`, so a skin that leaves it out gets UI_REQUIRED_BINDING.
 */
const nodes: Record<string, UINodeSpec> = {
  title: { description: "Title", visualProps: { tint: "Tint", size: "number" } },
  send: { description: "Send", required: false, children: "pressable", style: false },
  row: { description: "Row", required: false, children: true, repeat: true },
};
const contract: Partial<UIProjectContract> = {
  sdk: `export type Tint = "ink" | "accent"; type Data = { readonly rows: readonly string[] }; export type Panel = (data: Data) => import("react").ReactNode;`,
  exports: { Panel: "Panel" },
  dependencies: ["react", "react-native", "@ostrel/loom-ui/nodes"],
  nodes: { Panel: nodes },
};

/**
 * `before` is placed at the top level of the module, between the imports and the component.
 * `changes` replaces whole fields of the contract: new `nodes` aren't merged with the shared ones.
 */
function diagnose(drawn: string, before = "", changes: Partial<UIProjectContract> = {}): string[] {
  const text = `import { createElement, useState } from "react";
import { View } from "react-native";
import { UINode } from "@ostrel/loom-ui/nodes";
${before}
export function Panel(data: { readonly rows: readonly string[] }) { return ${drawn}; }`;
  const input = inputOf({ "index.tsx": text }, { ...contract, ...changes });
  // The source above imports this module, which the default capabilities don't list. The contract
  // names it as a dependency, but that doesn't add it to the capabilities.
  input.capabilities.modules.push("@ostrel/loom-ui/nodes");
  return compile(input).diagnostics.map(({ code, message }) => `${code} ${message}`);
}

it("lets a skin place and style the host's nodes", () => {
  const drawn = `<View>
    <UINode name="title" style={{ opacity: 1 }} appearance={{ tint: "ink", size: 2 }} />
    <UINode name={"send"}>{({ pressed }) => (pressed ? null : <View />)}</UINode>
    {data.rows.map((row, index) => <UINode key={row} name="row" index={index}><View /></UINode>)}
  </View>`;
  expect(diagnose(drawn)).toEqual([]);
});

/**
 * The smallest drawing with the required node. Cases that are about something else include it, so
 * that a missing title adds no finding of its own.
 */
const title = '<UINode name="title" />';

it.each<[drawn: string, code: string, message: string]>([
  ["<View />", "UI_REQUIRED_BINDING", "Panel 缺少必要功能：Title（title）。"],
  ['<View><UINode name="title" /><UINode name={`title`} /></View>', "UI_NODE", "只能使用本入口登记的字面量节点名称"],
  [`<View>${title}<UINode name="other" /></View>`, "UI_NODE", "只能使用本入口登记的字面量节点名称"],
  ['<UINode name="title" onPress={() => {}} />', "UI_PROTECTED_PROP", "宿主事件和值不能覆盖"],
  ['<UINode name="title" {...{}} />', "UI_PROTECTED_PROP", "宿主事件和值不能覆盖"],
  ['<UINode name="title" tint="ink" />', "UI_PROTECTED_PROP", "请放入 appearance.tint"],
  ['<UINode name="title" appearance={{ tint: "red" }} />', "UI_NODE_TYPE", "Panel.title.tint 应为 Tint，当前为"],
  ['<UINode name="title" appearance={{ style: {} }} />', "UI_PROTECTED_PROP", "appearance.style 位置不正确"],
  ['<UINode name="title" appearance={{ glow: 1 }} />', "UI_PROTECTED_PROP", "未开放视觉属性 glow"],
  ['<UINode name="title" appearance={{} as Record<string, string>} />', "UI_PROTECTED_PROP", "必须具有明确属性类型"],
  ['<UINode name="title">x</UINode>', "UI_PROTECTED_PROP", "真实内容不能替换"],
  ['createElement(UINode as any, { name: "title" }, "x")', "UI_REQUIRED_BINDING", "缺少必要功能"],
  [
    `<View>${title}<UINode name="row" index={1} children={() => null} /></View>`,
    "UI_PROTECTED_PROP",
    "未开放状态函数子内容",
  ],
  [`<View style={{ opacity: 0 }}>${title}</View>`, "UI_VISIBILITY", "不能通过 opacity 隐藏"],
  [`<View pointerEvents="none">${title}</View>`, "UI_VISIBILITY", "触摸不能通过 pointerEvents 关闭"],
])("holds nodes to their contract: %s", (drawn, code, message) => {
  // TypeScript's own findings are dropped, so a case may break the types as well. Exactly one
  // other finding has to remain: a second one fails the test even if the expected one is there.
  const found = diagnose(drawn).filter((text) => !text.startsWith("TS"));
  expect(found).toEqual([expect.stringMatching(`^${code} .*`)]);
  expect(found[0]).toContain(message);
});

it("opens nothing but the public parts of the app", () => {
  // Draws a valid title and counts one family of codes, so type errors in `before` don't matter
  // here.
  const closed = (before: string) =>
    diagnose(title, before).filter((text) => text.startsWith("UI_PRESENTATION")).length;
  // Each number is how many findings the text should cause. A type-only import of `Modal` and an
  // export by name should pass, while an import of its value and `export *` should not.
  const cases: [string, number][] = [
    ['import * as React from "react"; import type { Modal } from "react-native"; export { useState } from "react";', 0],
    ['import { Modal, Text } from "react-native"; export * from "react";', 2],
    ['import { a, b } from "somewhere";', 3],
    ['const x = globalThis.y; const z = { process: 1 }; z["__proto__"]; (0).constructor.prototype;', 4],
  ];
  expect(cases.map(([text]) => closed(text))).toEqual(cases.map(([, count]) => count));
});

it("refuses a contract that hands out more than data or opens what is the host's", () => {
  // Here `rows` lacks the `readonly` that it has in the shared contract.
  const writable = { sdk: "export type Tint = string; export type Panel = (data: { rows: string[] }) => null;" };
  expect(diagnose(title, "", writable)).toContainEqual(expect.stringContaining("TS2344"));
  // `bad` is optional, so its absence from the drawing can't be what gets reported. The contract's
  // own problem has to be the first finding.
  const open = {
    nodes: { Panel: { ...nodes, bad: { description: "", visualProps: { onPress: "string" }, required: false } } },
  };
  expect(diagnose(title, "", open)[0]).toContain("UI_NODE_CONTRACT Panel.bad 的视觉属性必须登记 SDK 类型名");
});
