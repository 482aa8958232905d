/*
 * Checks how each export of the entry file uses the nodes that the contract gives it. A walk
 * starts at the declaration of the export, follows identifiers into other declarations of the
 * project, and checks each node use on the way: its name, attributes, appearance and content.
 * Accepted names are gathered for each export, so required nodes that are missing can be reported
 * once its walk has ended. The binding analysis then runs over the same contract, and a part of
 * its visibility findings is added to the same `diagnostics`.
 */
import type { UIDiagnostic, UINodeSpec, UIProjectContract } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import { finding } from "../report";
import type { TypeScript } from "../types";
import { NODE_TYPES_PATH } from "../virtualProject";
import { bindingAnalysis } from "./bindingAnalysis";
import { createNodeReader, type NodeUse } from "./nodeUses";
import { syntaxOf, type Syntax } from "./syntax";

type NodeContractInput = Pick<UIProjectContract, "styleExports"> & {
  ts: TypeScript;
  program: ts.Program;
  entry: ts.SourceFile;
  nodes: NonNullable<UIProjectContract["nodes"]>;
  diagnostics: UIDiagnostic[];
};

/**
 * Only an explicit `false` closes `style`; leaving it out keeps it open. A spec with just `repeat:
 * true` gives name, key, appearance, style and index, while an `itemKey` in the spec puts
 * "itemKey" in the place of "index".
 */
function allowedAttributes({ style, children, repeat, itemKey }: UINodeSpec): string[] {
  const allowed = ["name", "key", "appearance"];
  if (style !== false) allowed.push("style");
  if (children) allowed.push("children");
  if (repeat) allowed.push(itemKey ? "itemKey" : "index");
  return allowed;
}

type Report = (node: ts.Node, code: string, message: string) => void;

/** Checks the visual properties that a skin gives a node against the types that the host registered for them. */
function createAppearanceCheck({ ts, checker, exportsOf }: Syntax, types: ts.SourceFile | undefined, report: Report) {
  const visuals = exportsOf(types).find(({ name }) => name === "NodeVisuals");

  /** The registered type of a visual property. */
  function visualType(...names: string[]): ts.Type | undefined {
    let type = visuals && checker.getDeclaredTypeOfSymbol(visuals);
    // For export A, node b and property c this reads `NodeVisuals.A.b.c`. Once a step is missing,
    // `type` is undefined and stays so for the remaining names.
    for (const name of names) {
      const property = type && checker.getPropertyOfType(type, name);
      // An optional property has undefined in its type, which would get in the way of looking up
      // the next name.
      type = property && checker.getNonNullableType(checker.getTypeOfSymbol(property));
    }
    return type;
  }

  // The properties are taken from the type of the value, not from its syntax, so an object held in
  // a constant is checked like a literal written in place.
  return (attribute: ts.Node, value: ts.Expression, owner: [string, string], spec: UINodeSpec): void => {
    const path = owner.join(".");
    const type = checker.getNonNullableType(checker.getTypeAtLocation(value));
    // Such types don't list their properties by name, so the loop below could pass over what they
    // really hold.
    if (
      type.flags & (ts.TypeFlags.Any | ts.TypeFlags.Unknown) ||
      checker.getIndexInfoOfType(type, ts.IndexKind.String)
    ) {
      return void report(attribute, "UI_PROTECTED_PROP", `${path} 的 appearance 必须具有明确属性类型。`);
    }
    for (const property of checker.getPropertiesOfType(type)) {
      const { name } = property;
      // An own-property test, so that a name like "toString" doesn't count as registered through
      // the prototype.
      if (Object.hasOwn(spec.visualProps ?? {}, name)) {
        const expected = visualType(...owner, name);
        const actual = checker.getNonNullableType(checker.getTypeOfSymbolAtLocation(property, attribute));
        // A property without a registered type is accepted as it is. Null and undefined were taken
        // out of the actual type, so `string | undefined` is compared as `string`.
        if (!expected || checker.isTypeAssignableTo(actual, expected)) continue;
        const message = `${path}.${name} 应为 ${checker.typeToString(expected)}，当前为 ${checker.typeToString(actual)}。`;
        report(attribute, "UI_NODE_TYPE", message);
      } else if (name === "style") {
        const message = `${path} 的 appearance.style 位置不正确。请将该样式移到 UINode 顶层 style，保留 appearance 中其他已登记属性；字体、字号、行高、颜色与布局可以通过顶层 style 修改，不要删除这些设计。`;
        report(attribute, "UI_PROTECTED_PROP", message);
      } else {
        const message = `${path} 未开放视觉属性 ${name}；appearance 仅接受节点 visualProps 登记项，RN 样式请使用顶层 style。`;
        report(attribute, "UI_PROTECTED_PROP", message);
      }
    }
  };
}

/** Checks that an export uses each node of the host only as the contract allows. */
export function nodeContractRule({ ts, program, entry, nodes, styleExports, diagnostics }: NodeContractInput): void {
  const syntax = syntaxOf(ts, program);
  const { checker, target, declarationOf, exportsOf, attributeName } = syntax;
  const report: Report = (node, code, message) => void diagnostics.push(finding(node, code, message));
  const { nodeUseAt, valueOf } = createNodeReader(syntax);
  const checkAppearance = createAppearanceCheck(syntax, program.getSourceFile(NODE_TYPES_PATH), report);

  /** Gives the name of the node, if the contract has this node for the export. */
  function checkUse({ node, attributes, content, hasContent }: NodeUse, exportName: string): string | undefined {
    const nameAttribute = attributes.find((attribute) => attributeName(attribute) === "name");
    const name = nameAttribute && valueOf(nameAttribute);
    // `exportName` comes from the keys of `nodes`, so the entry exists.
    const specs = nodes[exportName]!;
    // The name must be a string literal at the place of use: `name="a"` and `name={"a"}` pass, a
    // constant that holds "a" doesn't. Without a known name there is no spec to check the rest
    // against, so the check ends here.
    if (!name || !ts.isStringLiteral(name) || !Object.hasOwn(specs, name.text)) {
      report(node, "UI_NODE", `${exportName} 只能使用本入口登记的字面量节点名称。`);
      return undefined;
    }
    const spec = specs[name.text]!;
    const path = `${exportName}.${name.text}`;
    const allowed = allowedAttributes(spec);
    for (const attribute of attributes) {
      const prop = attributeName(attribute);
      const value = valueOf(attribute);
      // An attribute whose name can't be told is refused too, since nothing shows what it would
      // set.
      if (prop === undefined || !allowed.includes(prop)) {
        const message =
          prop !== undefined && Object.hasOwn(spec.visualProps ?? {}, prop)
            ? `${path}.${prop} 是特殊视觉属性，请放入 appearance.${prop}；RN 布局和字体样式仍放在顶层 style。`
            : `${path} 只能设置登记的身份和视觉属性；样式使用顶层 style，特殊视觉属性使用 appearance，宿主事件和值不能覆盖。`;
        report(attribute, "UI_PROTECTED_PROP", message);
      } else if (prop === "appearance" && value) checkAppearance(attribute, value, [exportName, name.text], spec);
    }
    // Only "pressable" children may be functions. For other nodes, expressions between the tags
    // and values of a `children` attribute are both searched for something callable.
    if (spec.children !== "pressable") {
      const given = attributes
        .filter((attribute) => attributeName(attribute) === "children")
        .flatMap((one) => valueOf(one) ?? []);
      for (const part of [...content, ...given]) {
        const type = checker.getNonNullableType(checker.getTypeAtLocation(part));
        if (type.getCallSignatures().length === 0) continue;
        report(part, "UI_PROTECTED_PROP", `${path} 未开放状态函数子内容，请使用普通 ReactNode。`);
      }
    }
    // Concerns content between the tags or after the props of a call. A `children` attribute on
    // such a node was already refused by the list of allowed attributes.
    if (!spec.children && hasContent) report(node, "UI_PROTECTED_PROP", `${path} 的真实内容不能替换。`);
    // The name counts as used even if its attributes were refused, so a required node with a wrong
    // attribute isn't reported as missing as well.
    return name.text;
  }

  const entryExports = exportsOf(entry);
  for (const [exportName, specs] of Object.entries(nodes)) {
    const declaration = target(entryExports.find(({ name }) => name === exportName))?.valueDeclaration;
    if (!declaration) continue;

    const used = new Set<string>();
    // Both sets are new for each export: a component shared by two exports has to be checked
    // against the nodes of each.
    const visited = new Set<ts.Node>();
    /** Visits everything that the export uses, each part once. */
    const visit = (node: ts.Node): void => {
      // Marking a node before going into it ends the walk for components that refer to themselves
      // or to each other.
      if (visited.has(node) || ts.isTypeNode(node)) return;
      visited.add(node);
      const use = nodeUseAt(node);
      const name = use && checkUse(use, exportName);
      if (name !== undefined) used.add(name);
      if (ts.isIdentifier(node)) {
        const led = declarationOf(node);
        // A name can stand for a whole module. Entering that file would count all nodes in it as
        // used, even those that the export never reaches.
        if (led && !ts.isSourceFile(led) && led.getSourceFile().fileName.startsWith(PROJECT_FOLDER)) visit(led);
      }
      ts.forEachChild(node, visit);
    };
    visit(declaration);

    // A node is required unless its spec says `required: false`.
    for (const [name, { required = true, description }] of Object.entries(specs)) {
      if (!required || used.has(name)) continue;
      report(declaration, "UI_REQUIRED_BINDING", `${exportName} 缺少必要功能：${description}（${name}）。`);
    }
  }

  // A list of its own keeps the other findings of the analysis out of `diagnostics`. The filter
  // reads the message text, so rewording those messages changes which findings get through.
  const found: UIDiagnostic[] = [];
  bindingAnalysis({ ts, program, entry, nodes, styleExports, diagnostics: found });
  diagnostics.push(
    ...found.filter(({ code, message }) => code === "UI_VISIBILITY" && /不能通过|触摸不能/.test(message)),
  );
}
