/*
 * Lays a validated project out as virtual files for the type check: its own sources, the host's
 * declarations, a declaration for images and a generated file that holds the exports against the
 * contract. If the contract has nodes, the general UINode in the library gives way to an exact
 * one, and the visual properties of the nodes get a type file. The rules are written as TypeScript
 * text, so a breach shows up as a type error. Problems in the node contract itself go into the
 * caller's diagnostics array.
 */
import type { UIDiagnostic, UINodeSpec, UIProjectContract } from "@ostrel/loom-ui";
import { PROJECT_FOLDER } from "./paths";
import type { HostModule } from "./programCache";
import type { VirtualFiles } from "./types";
import type { ValidProject } from "./validateProject";

export const NODE_TYPES_PATH = `${PROJECT_FOLDER}__node_types__.ts`;
export const NODE_LIBRARY_PATH = "/node_modules/@ostrel/loom-ui/nodes/index.d.ts";
const HOST_PATH = `${PROJECT_FOLDER}__host__.ts`;
/**
 * Must match the library's declaration character for character, because createVirtualProject finds
 * it by plain text. Without a match the general component would stay in place.
 */
const GENERAL_NODE = "export declare const UINode: UINodeComponent;";

/** `require` gives an image of the project, and nothing else. */
const ASSETS = `interface NodeRequire { (path: string): { uri: string; width: number; height: number } }
declare var require: NodeRequire;
`;

/** True for plain data: texts, numbers, and read-only lists and records of them. */
const PLAIN_DATA = `
type Same<A, B> = (<T>() => T extends A ? 1 : 2) extends <T>() => T extends B ? 1 : 2 ? true : false;
type Every<T> = false extends T ? false : true;
type IsPlain<T> = 0 extends 1 & T ? false : unknown extends T ? false : Every<T extends unknown ? IsPlainMember<T> : never>;
type IsPlainMember<T> = T extends string | number | boolean | null | undefined ? true
  : T extends (...args: never) => unknown ? false
  : T extends abstract new (...args: never) => unknown ? false
  : T extends readonly unknown[] ? T extends unknown[] ? false : Every<{ [K in keyof T]: IsPlain<T[K]> }[number]>
  : T extends object ? Every<{ [K in keyof T]-?: Same<Pick<T, K>, Readonly<Pick<T, K>>> extends true ? IsPlain<T[K]> : false }[keyof T]>
  : false;
type FirstParameter<F> = F extends (...args: infer A) => unknown ? A extends [] ? undefined : A[0] : any;
type MustBePlain<T extends true> = T;
`;

/** Writes a file that fails the type check if the entry doesn't export what the contract asks for. */
function checkFile(entry: string, contract: UIProjectContract, module: string): string {
  // An export Card of type CardView gives const Card: Host.CardView = candidate.Card, so a missing
  // or ill-typed export fails the check. With nodes, a second line for Card also fails unless the
  // first parameter of CardView is plain data.
  const exports = Object.entries(contract.exports);
  return [
    `import * as candidate from ${JSON.stringify(`./${entry.replace(/\.tsx?$/, "")}`)};`,
    `import type * as Host from ${JSON.stringify(module)};`,
    ...exports.map(([name, type]) => `const ${name}: Host.${type} = candidate.${name};`),
    ...(contract.nodes
      ? [
          PLAIN_DATA,
          ...exports.map(([n, type]) => `type data_${n} = MustBePlain<IsPlain<FirstParameter<Host.${type}>>>;`),
        ]
      : []),
    "",
  ].join("\n");
}

const record = (members: string[]): string => (members.length > 0 ? `{ ${members.join("; ")} }` : "{}");

function visualType({ visualProps = {} }: UINodeSpec): string {
  // The three primitive names stand as they are, and other names come from the host module: tint
  // with type Color becomes "tint"?: Host.Color.
  const typeOf = (name: string) => (/^(string|number|boolean)$/.test(name) ? name : `Host.${name}`);
  return record(Object.entries(visualProps).map(([prop, type]) => `${JSON.stringify(prop)}?: ${typeOf(type)}`));
}

function nodePropsType(name: string, spec: UINodeSpec): string {
  // Taken out of UINodeProps before the exact members are added. A node without repeat therefore
  // has neither index nor itemKey, and one without children accepts none. The style goes when the
  // spec sets it to false.
  const own = ["name", "appearance", "children", "index", "itemKey", ...(spec.style === false ? ["style"] : [])];
  const members = [`name: ${JSON.stringify(name)}`, `appearance?: ${visualType(spec)}`];
  if (spec.children)
    members.push(`children?: ${spec.children === "pressable" ? 'UINodeProps["children"]' : "ReactNode"}`);
  // A repeated node must say which repetition it is, by itemKey if the spec asks for it and
  // otherwise by index.
  if (spec.repeat) members.push(spec.itemKey ? "itemKey: string | number" : "index: number");
  return `(Omit<UINodeProps, ${own.map((key) => `"${key}"`).join(" | ")}> & ${record(members)})`;
}

/**
 * Handlers such as onPress and properties that carry content or behaviour are refused. The type
 * must be a single identifier because visualType pastes it behind Host: Color passes, Color[]
 * doesn't.
 */
const isVisual = ([prop, type]: [string, unknown]): boolean =>
  !/^(on[A-Z].*|ref|key|children|value|disabled)$/.test(prop) &&
  typeof type === "string" &&
  /^[A-Za-z_$][\w$]*$/.test(type);

type NodeTypes = { props: string[]; visuals: string };

/**
 * The types of a controlled contract's nodes. A node for which the contract opens a property that no skin may set is
 * reported and left out.
 */
function nodeTypes(nodes: NonNullable<UIProjectContract["nodes"]>, diagnostics: UIDiagnostic[]): NodeTypes {
  const report = (message: string) => diagnostics.push({ code: "UI_NODE_CONTRACT", message });
  const props: string[] = [];
  const visuals: string[] = [];
  for (const [exportName, specs] of Object.entries(nodes)) {
    const members: string[] = [];
    for (const [name, spec] of Object.entries(specs)) {
      const { visualProps = {}, repeat, itemKey } = spec;
      // A bare list of names needs its own test: the entries of ["tint"] are "0" and "tint", which
      // isVisual would accept.
      if (Array.isArray(visualProps) || !Object.entries(visualProps).every(isVisual)) {
        report(`${exportName}.${name} 的视觉属性必须登记 SDK 类型名，不能只提供名称或开放业务属性。`);
        continue;
      }
      // Unlike the case above, the node is kept after this report.
      if (itemKey && !repeat) report(`${exportName}.${name} 的 itemKey 必须同时声明 repeat。`);
      props.push(nodePropsType(name, spec));
      members.push(`${JSON.stringify(name)}: ${visualType(spec)}`);
    }
    if (members.length > 0) visuals.push(`${JSON.stringify(exportName)}: ${record(members)}`);
  }
  return { props, visuals: record(visuals) };
}

type VirtualProject = { sources: VirtualFiles; library: VirtualFiles; hostModule: HostModule };

/** The project with the files that tie it to its host, and the declarations that it is checked with. */
export function createVirtualProject(
  { contract, entry, files }: ValidProject,
  module: string,
  typeLibrary: VirtualFiles,
  diagnostics: UIDiagnostic[],
): VirtualProject {
  const sources: Record<string, string> = {};
  for (const [path, text] of Object.entries(files)) sources[PROJECT_FOLDER + path] = text;
  sources[HOST_PATH] = contract.sdk;
  sources[`${PROJECT_FOLDER}__assets__.ts`] = ASSETS;

  // The contract's files win over library files at the same path. Spreading makes a new object, so
  // the caller's library stays as it was.
  let library = contract.typeFiles ? { ...typeLibrary, ...contract.typeFiles } : typeLibrary;
  if (contract.nodes) {
    const { props, visuals } = nodeTypes(contract.nodes, diagnostics);
    const importHost = `import type * as Host from ${JSON.stringify(module)};`;
    const general = library[NODE_LIBRARY_PATH];
    // Thrown, not reported as a diagnostic, because no change to the project's sources could mend
    // it.
    if (general === undefined) throw new Error(`The type library lacks ${NODE_LIBRARY_PATH}`);
    // The union accepts the props of one declared node at a time. With no nodes the parameter is
    // never, so any use of UINode fails the check.
    const exact = `${importHost}\nexport declare function UINode(props: ${props.join(" | ") || "never"}): ReactNode;`;
    // The replacement is a function because a string would have its $ sequences interpreted, and
    // type names may contain $.
    library = { ...library, [NODE_LIBRARY_PATH]: general.replace(GENERAL_NODE, () => exact) };
    sources[NODE_TYPES_PATH] = `${importHost}\nexport type NodeVisuals = ${visuals};\n`;
  }
  sources[`${PROJECT_FOLDER}__check__.tsx`] = checkFile(entry, contract, module);
  return { sources, library, hostModule: { name: module, path: HOST_PATH } };
}
