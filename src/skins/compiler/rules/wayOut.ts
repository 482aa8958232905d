import type { UIBindingRequirement } from "@ostrel/loom-ui";
import type ts from "typescript";
import { PROJECT_FOLDER } from "../paths";
import { finding } from "../report";
import { reachableFrom } from "./reachable";
import type { RuleInput } from "./rule";
import { syntaxOf, type Syntax } from "./syntax";

type Input = { entry: ts.SourceFile; demands: Record<string, UIBindingRequirement[]> };

/**
 * Finds slots from which users can't get back to the skins, because the slot never uses the action or content that
 * leads there. This check lets doubtful cases pass, so that no skin is taken off without need. `bindingAnalysis` is
 * strict: designers have to prove that a feature is kept.
 */
export function wayOut({ ts, program, diagnostics }: RuleInput, { entry, demands }: Input): void {
  const syntax = syntaxOf(ts, program);
  const exports = syntax.exportsOf(entry);
  for (const [slot, requirements] of Object.entries(demands)) {
    const ways = requirements.filter(({ isWay }) => isWay);
    const declaration = syntax.target(exports.find(({ name }) => name === slot))?.valueDeclaration;
    if (ways.length === 0 || !declaration) continue;
    const nodes = reachableFrom(syntax, declaration);
    const names = new Set(nodes.filter(ts.isIdentifier).map(({ text }) => text));
    for (const { description, sources } of ways) {
      const isTaken = sources.some(({ path }) => {
        const members = path.split(".");
        return names.has(members[0]!) && nodes.some((node) => mayTake(syntax, node, members.at(-1)!));
      });
      if (isTaken) continue;
      const message = `${slot} 缺少「${description}」，用户将无法回到皮肤页面。使用 ui.${sources[0]!.path}。`;
      diagnostics.push(finding(declaration, "UI_WAY_OUT", message));
    }
  }
}

/**
 * Whether a node reads the member, or passes a value that has it to code that can't be followed. An attribute with the
 * member's name doesn't count: it sets a value and reads none.
 */
function mayTake({ ts, checker, declarationOf, nameOf }: Syntax, node: ts.Node, member: string): boolean {
  const { Any, Unknown, NonPrimitive, Instantiable } = ts.TypeFlags;
  const has = (type: ts.Type): boolean =>
    type.isUnion()
      ? type.types.some(has)
      : Boolean(type.flags & (Any | Unknown | NonPrimitive | Instantiable) || checker.getPropertyOfType(type, member));
  const mayHave = (value: ts.Node): boolean => has(checker.getTypeAtLocation(value));
  if (ts.isPropertyAccessExpression(node)) return node.name.text === member;
  if (ts.isElementAccessExpression(node)) {
    const { argumentExpression: key, expression } = node;
    return ts.isStringLiteralLike(key) ? key.text === member : mayHave(expression);
  }
  if (ts.isBindingElement(node)) {
    if (node.dotDotDotToken) return mayHave(node.name);
    return ts.isObjectBindingPattern(node.parent) && nameOf(node.propertyName ?? node.name) === member;
  }
  if (ts.isJsxSpreadAttribute(node) || ts.isSpreadAssignment(node)) return mayHave(node.expression);
  if (!ts.isCallExpression(node)) return false;
  const callee = declarationOf(ts.isPropertyAccessExpression(node.expression) ? node.expression.name : node.expression);
  const isOwn = callee?.getSourceFile().fileName.startsWith(PROJECT_FOLDER);
  return !isOwn && node.arguments.some(mayHave);
}
