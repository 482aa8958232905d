import type { UIAssetEntry, UIDiagnostic } from "@ostrel/loom-ui";
import type ts from "typescript";
import { resolveFrom } from "./paths";
import { finding, projectPath } from "./report";
import { ENDINGS } from "./rules/importedFiles";
import type { TypeScript } from "./types";
import type { ValidProject } from "./validateProject";

/** The packages and images that the project's files need. */
export type ModuleNeeds = {
  packages: Set<string>;
  assetPaths: Set<string>;
  assets: Map<string, UIAssetEntry>;
};

type Input = {
  ts: TypeScript;
  project: ValidProject;
  /** The packages that this device has. */
  modules: string[];
  needs: ModuleNeeds;
  diagnostics: UIDiagnostic[];
};

const TYPE_DIRECTIVE = /\/\/[ \t]*@ts-(ignore|nocheck|expect-error)\b/;

/** Checks what one file of a skin imports, which images it requires, and that it doesn't switch off the type check. */
export function checkModule(file: ts.SourceFile, { ts, project, modules, needs, diagnostics }: Input): void {
  const path = projectPath(file);
  const report = (code: string, message: string) => diagnostics.push({ code, message, file: path });

  const isTypeOnly = (node: ts.ImportDeclaration | ts.ExportDeclaration): boolean => {
    const clause = ts.isImportDeclaration(node) ? node.importClause : node;
    if (!clause) return false;
    if (clause.isTypeOnly) return true;
    const named = ts.isExportDeclaration(clause) ? clause.exportClause : !clause.name && clause.namedBindings;
    if (!named || !(ts.isNamedImports(named) || ts.isNamedExports(named))) return false;
    const elements: readonly (ts.ImportSpecifier | ts.ExportSpecifier)[] = named.elements;
    return elements.length > 0 && elements.every((element) => element.isTypeOnly);
  };

  const checkImport = (node: ts.ImportDeclaration | ts.ExportDeclaration, name: string) => {
    if (name.startsWith(".")) {
      const target = resolveFrom(path, name);
      if (!ENDINGS.some((ending) => Object.hasOwn(project.files, target + ending))) {
        report("UI_IMPORT", `工程缺少本地模块 ${name}`);
      }
    } else if (!isTypeOnly(node)) {
      if (!project.contract.dependencies.includes(name) || !modules.includes(name)) {
        report("UI_IMPORT", `设备未开放依赖 ${name}`);
      }
      needs.packages.add(name);
    }
  };

  const checkRequire = (node: ts.CallExpression) => {
    const [argument] = node.arguments;
    const name = node.arguments.length === 1 && argument && ts.isStringLiteral(argument) ? argument.text : "";
    const asset = name.startsWith(".") ? resolveFrom(path, name) : "";
    if (!/^assets\/.*\.png$/.test(asset)) {
      diagnostics.push(finding(node, "UI_IMPORT", "require 仅支持当前工程 assets 目录中的静态 PNG 路径"));
      return;
    }
    needs.assetPaths.add(asset);
    const { files, discarded } = project.assets;
    if (Object.hasOwn(files, asset)) {
      needs.assets.set(asset, files[asset]!);
      return;
    }
    const advice = discarded.includes(asset) ? "已被目录清理，请选择现有素材或重新生成。" : "不存在，请先生成图片。";
    diagnostics.push(finding(node, "UI_ASSET", `素材“${asset}”${advice}`));
  };

  const visit = (node: ts.Node): void => {
    if (ts.isImportDeclaration(node) || ts.isExportDeclaration(node)) {
      const { moduleSpecifier } = node;
      if (moduleSpecifier && ts.isStringLiteral(moduleSpecifier)) checkImport(node, moduleSpecifier.text);
    } else if (ts.isImportEqualsDeclaration(node)) {
      if (!node.isTypeOnly && ts.isExternalModuleReference(node.moduleReference)) {
        report("UI_IMPORT", "不支持值形式的 import = require，请使用静态 ES import 声明运行时依赖");
      }
    } else if (ts.isCallExpression(node)) {
      const { expression } = node;
      if (ts.isIdentifier(expression) && expression.text === "require") checkRequire(node);
      if (expression.kind === ts.SyntaxKind.ImportKeyword) {
        report("UI_IMPORT", "使用静态 import，工程不能在运行时加载依赖");
      }
    }
    ts.forEachChild(node, visit);
  };

  // TypeScript also obeys directives in other kinds of comments, which the pattern doesn't find.
  const { commentDirectives, checkJsDirective } = file as { commentDirectives?: unknown[]; checkJsDirective?: unknown };
  if (TYPE_DIRECTIVE.test(file.text) || commentDirectives?.length || checkJsDirective)
    report("UI_TYPE_DIRECTIVE", "不能关闭展示工程的类型检查");
  visit(file);
}
