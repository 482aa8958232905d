import type ts from "typescript";
import { finding } from "../report";
import type { RuleInput } from "./rule";

type Role = "container" | "decoration" | "utility" | "node";

const members = (role: Role, names: string) => Object.fromEntries(names.split(" ").map((name) => [name, role]));

/** What a controlled project may import, and what each part is for. "default" is a module's default export. */
const projectModuleCapabilities: Record<string, Record<string, Role>> = {
  react: {
    ...members("container", "Fragment"),
    ...members(
      "utility",
      "default useState useReducer useMemo useCallback useRef useEffect useLayoutEffect useContext",
    ),
    ...members("utility", "createContext createElement cloneElement isValidElement memo forwardRef Children"),
  },
  "react-native": {
    ...members("container", "View Text Pressable ScrollView"),
    ...members("decoration", "Image ActivityIndicator"),
    ...members("utility", "StyleSheet Animated Easing PanResponder"),
  },
  "@ostrel/loom-ui/nodes": members("node", "UINode"),
  "react-native-svg": {
    ...members("decoration", "default Svg Path Circle Rect Ellipse Line Polyline Polygon G Defs LinearGradient"),
    ...members("decoration", "RadialGradient Stop ClipPath Mask Text TSpan"),
  },
  "expo-blur": members("container", "BlurView"),
};

const MESSAGE = "展示工程只能使用公开的 UI 能力；网络、业务模块、动态执行和环境对象不向作品开放。";
const CLOSED_NAMES =
  /^(globalThis|window|document|global|process|fetch|XMLHttpRequest|WebSocket|eval|Function|Reflect|Proxy)$/;
const CLOSED_PROPERTIES = /^(constructor|prototype|__proto__)$/;

/** Holds a controlled project to the parts of the app that are made for skins. */
export function presentationImportRule({ ts, files, diagnostics }: RuleInput): void {
  const report = (node: ts.Node) => diagnostics.push(finding(node, "UI_PRESENTATION", MESSAGE));

  const packageOf = ({ moduleSpecifier }: ts.ImportDeclaration | ts.ExportDeclaration): string | undefined =>
    moduleSpecifier && ts.isStringLiteral(moduleSpecifier) && !moduleSpecifier.text.startsWith(".")
      ? moduleSpecifier.text
      : undefined;
  const has = (module: string, name: string): boolean =>
    Object.hasOwn(projectModuleCapabilities, module) && Object.hasOwn(projectModuleCapabilities[module]!, name);
  const checkElements = (module: string, elements: readonly (ts.ImportSpecifier | ts.ExportSpecifier)[]) =>
    elements
      .filter(({ isTypeOnly, propertyName, name }) => !isTypeOnly && !has(module, (propertyName ?? name).text))
      .forEach(report);

  const checkImport = (node: ts.ImportDeclaration): void => {
    const { importClause: clause } = node;
    const module = packageOf(node);
    if (module === undefined || clause?.isTypeOnly) return;
    const bindings = clause?.namedBindings;
    const isOpen =
      clause &&
      Object.hasOwn(projectModuleCapabilities, module) &&
      (!clause.name || has(module, "default")) &&
      (!bindings || ts.isNamedImports(bindings) || module === "react");
    if (!isOpen) report(node);
    if (bindings && ts.isNamedImports(bindings)) checkElements(module, bindings.elements);
  };

  const checkExport = (node: ts.ExportDeclaration): void => {
    const module = packageOf(node);
    if (module === undefined || node.isTypeOnly) return;
    if (node.exportClause && ts.isNamedExports(node.exportClause)) checkElements(module, node.exportClause.elements);
    else report(node);
  };

  const visit = (node: ts.Node): void => {
    if (ts.isImportDeclaration(node)) checkImport(node);
    else if (ts.isExportDeclaration(node)) checkExport(node);
    else if (ts.isImportEqualsDeclaration(node) && !node.isTypeOnly) report(node);
    else if (ts.isIdentifier(node) && CLOSED_NAMES.test(node.text)) report(node);
    else if (ts.isPropertyAccessExpression(node) && CLOSED_PROPERTIES.test(node.name.text)) report(node);
    else if (ts.isElementAccessExpression(node)) {
      const { argumentExpression: index } = node;
      if (ts.isStringLiteral(index) && CLOSED_PROPERTIES.test(index.text)) report(node);
    }
    ts.forEachChild(node, visit);
  };
  files.forEach(visit);
}
