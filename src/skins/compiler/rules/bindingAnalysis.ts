/*
 * Checks each export that has requirements, and appends what it finds to the caller's diagnostics.
 * Bindings and required nodes are first joined into one list per export, then the export is
 * resolved to its function. If the files it depends on are the same as in an earlier run, the
 * remembered findings are repeated. Otherwise the render analysis lists the branches that the
 * function can draw, and every requirement is compared with every branch where its condition can
 * hold.
 */
import type { UIBindingRequirement, UIDiagnostic, UIProjectContract } from "@ostrel/loom-ui";
import type ts from "typescript";
import { finding } from "../report";
import type { TypeScript } from "../types";
import { mergeGuards, NO_GUARDS, type Branch, type Guards } from "./branches";
import { createFolder } from "./foldValue";
import { importedFiles } from "./importedFiles";
import { createRenderAnalysis } from "./render";
import { createResolver, createScope } from "./scope";
import { createStyleVisibility } from "./styleVisibility";
import { CONDITION_FILE, syntaxOf } from "./syntax";

type BindingInput = Pick<UIProjectContract, "bindings" | "nodes" | "styleExports"> & {
  ts: TypeScript;
  program: ts.Program;
  /** The file whose exports are the skin. */
  entry: ts.SourceFile;
  diagnostics: UIDiagnostic[];
  /** What an earlier analysis of the same requirements found. */
  memory?: AnalysisMemory;
};

/** The findings about each export, with the files that they depend on. */
export type AnalysisMemory = Map<string, { files: Set<ts.SourceFile>; findings: UIDiagnostic[] }>;

type Requirement = UIBindingRequirement;

/**
 * A node counts as required unless it says `required: false`, and becomes a requirement with the
 * path "#node:" and its name, and no prop. An export whose nodes are all optional still gets an
 * entry, with an empty list.
 */
function requirementsOf({ bindings = {}, nodes = {} }: BindingInput): Map<string, Requirement[]> {
  const requirements = new Map<string, Requirement[]>();
  for (const [name, list] of Object.entries(bindings)) requirements.set(name, [...list]);
  for (const [name, specs] of Object.entries(nodes)) {
    const required = Object.entries(specs).filter(([, { required = true }]) => required);
    const own = required.map(([node, { description }]) => ({ description, sources: [{ path: `#node:${node}` }] }));
    requirements.set(name, [...(requirements.get(name) ?? []), ...own]);
  }
  return requirements;
}

/**
 * The 6 is the length of "#node:". Other sources read like "ui.send.onPress → onPress".
 */
const nameOfSource = ({ path, prop }: Requirement["sources"][number]): string =>
  path.startsWith("#node:") ? `<UINode name="${path.slice(6)}" />` : `ui.${path}${prop ? ` → ${prop}` : ""}`;

/** Proves from the source that every way in which an export can draw keeps the features that its host needs. */
export function bindingAnalysis(input: BindingInput): void {
  const { ts, program, entry, nodes, styleExports = [], diagnostics, memory } = input;
  const syntax = syntaxOf(ts, program);
  const folder = createFolder(syntax);
  const checkStyleVisibility = createStyleVisibility(syntax, folder);

  // Keyed by the whole diagnostic, so exports that share a component, or branches that fail alike,
  // report the same thing once.
  const reported = new Set<string>();
  let findings: UIDiagnostic[] = [];
  const addOnce = (diagnostic: UIDiagnostic) => {
    const text = JSON.stringify(diagnostic);
    if (!reported.has(text)) diagnostics.push(diagnostic);
    reported.add(text);
  };
  const reportOnce = (node: ts.Node, code: string, message: string) => {
    const diagnostic = finding(node, code, message);
    // Recorded even if the same diagnostic was already reported, so that the memory of an export
    // doesn't depend on which exports were checked before it.
    findings.push(diagnostic);
    addOnce(diagnostic);
  };

  const exports = syntax.exportsOf(entry);
  // For `const Panel = (ui) => ...` the answer is the function and not the variable. A call such
  // as memo(...) stays a call and is refused below.
  const declarationOfExport = (name: string): ts.Node | undefined => {
    const declaration = syntax.target(exports.find((symbol) => symbol.name === name))?.valueDeclaration;
    return declaration && ts.isVariableDeclaration(declaration)
      ? syntax.unwrapExpression(declaration.initializer)
      : declaration;
  };

  for (const [exportName, requirements] of requirementsOf(input)) {
    // An export with only optional nodes has no requirements, yet it is still analysed.
    if (requirements.length === 0 && !nodes?.[exportName]) continue;
    const declaration = declarationOfExport(exportName);
    const isComponent =
      syntax.isFunction(declaration) && declaration.parameters[0] && ts.isIdentifier(declaration.parameters[0].name);
    if (!isComponent) {
      const message = `${exportName} 必须使用具名 props 参数的函数组件，以验证必要功能接入。`;
      reportOnce(declaration ?? entry, "UI_BINDING_STRUCTURE", message);
      continue;
    }
    const files = importedFiles(ts, program, declaration.getSourceFile());
    const known = memory?.get(exportName);
    // Equal size and full containment make the two sets equal. Files are compared as objects, so a
    // file that was parsed again no longer matches.
    if (known && known.files.size === files.size && [...files].every((file) => known.files.has(file))) {
      known.findings.forEach(addOnce);
      continue;
    }
    findings = [];
    // Stored while still empty: the analysis below fills this same array through `reportOnce`.
    memory?.set(exportName, { files, findings });
    if (styleExports.includes(exportName)) {
      checkStyleVisibility(declaration.body, new Map(), { exportName, isStyleExport: true, reportOnce });
    }

    const resolver = createResolver(syntax);
    // Conditions in requirements call the props "ui", whatever name the component gives its
    // parameter.
    const props = createScope({ paths: new Map([["ui", ""]]), values: new Map(), visiting: new Set() });
    const casesOf = ({ when }: Requirement): readonly Guards[] => {
      if (!when) return [NO_GUARDS];
      // The parentheses make the text parse as one expression statement, and the `true` sets
      // parent links.
      const [statement] = ts.createSourceFile(CONDITION_FILE, `(${when})`, ts.ScriptTarget.Latest, true).statements;
      return resolver.conditionGuards((statement as ts.ExpressionStatement).expression, true, props);
    };
    const required = requirements.map((requirement) => ({ ...requirement, cases: casesOf(requirement) }));

    // A node has no prop on either side, so undefined has to equal undefined.
    const isBound = ({ sources }: Requirement, { occurrences }: Branch): boolean =>
      occurrences.some(({ path, prop }) => sources.some((source) => source.path === path && source.prop === prop));

    const checkBranch = ({ guards, occurrences }: Branch, _index: number, branches: readonly Branch[]): void => {
      // Kept per branch, so that different branches may put a group on different controls.
      const controls = new Map<string, ts.Node>();
      for (const requirement of required) {
        const { description, sources, group, keeps, cases } = requirement;
        // A requirement applies unless all its cases contradict the branch. A branch that says
        // nothing about ui.more must therefore satisfy a requirement for "ui.more" too.
        if (!cases.some((one) => mergeGuards(guards, one))) continue;
        // For "sometimes", a single branch that binds the feature is enough for all of them.
        if (keeps === "sometimes" && branches.some((branch) => isBound(requirement, branch))) continue;
        const matches = occurrences.filter(({ path, prop }) =>
          sources.some((source) => source.path === path && source.prop === prop),
        );
        const [match] = matches;
        // Without `keeps` the feature must occur exactly once. With it, more than once is fine,
        // but none is still reported.
        if (!match || (matches.length > 1 && !keeps)) {
          const count = `当前 ${matches.length} 次。使用 ${sources.map(nameOfSource).join(" 或 ")}。`;
          const message = `${exportName} 必须在每个适用的返回分支${keeps ? "至少" : ""}保留一次「${description}」，${count}`;
          reportOnce(declaration, "UI_REQUIRED_BINDING", message);
        } else if (group) {
          const control = controls.get(group);
          if (control && control !== match.target) {
            const message = `${exportName} 的「${group}」必须在同一个控件上绑定「${description}」及其关联功能。`;
            reportOnce(match.target, "UI_REQUIRED_BINDING", message);
          }
          controls.set(group, match.target);
        }
      }
    };
    const analyse = createRenderAnalysis({
      syntax,
      resolver,
      exportName,
      requirements,
      checkStyleVisibility,
      reportOnce,
    });
    // `forEach` also hands the whole list to `checkBranch`, which needs it for features that are
    // kept only sometimes.
    analyse(declaration, new Map()).forEach(checkBranch);
  }
}
