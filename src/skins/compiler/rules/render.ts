import type { UIBindingRequirement } from "@ostrel/loom-ui";
import type ts from "typescript";
import { NODE_LIBRARY_PATH } from "../virtualProject";
import {
  guardBranches,
  isPlain,
  mergeLists,
  NO_GUARDS,
  PLAIN,
  simplifyBranches,
  simplifyGuards,
  type Branch,
  type Guards,
  type Occurrence,
} from "./branches";
import type { PropsMap, Values } from "./foldValue";
import { createScope, type Resolver, type Scope } from "./scope";
import type { CheckStyleVisibility } from "./styleVisibility";
import type { LocalFunction, Syntax } from "./syntax";

/** What one control or component is given. */
type Attribute = { name?: string; value?: ts.Expression; spread?: ts.Expression };

type Element = {
  /** Where findings about the element stand. */
  node: ts.Node;
  tag: ts.Expression;
  attributes: readonly Attribute[];
  children: readonly ts.Node[];
};

type Analysis = {
  syntax: Syntax;
  resolver: Resolver;
  exportName: string;
  requirements: readonly UIBindingRequirement[];
  checkStyleVisibility: CheckStyleVisibility;
  reportOnce: (node: ts.Node, code: string, message: string) => void;
};

const MOST_BRANCHES = 128;
/** Far above what a slot needs, and soon worked through on a phone. */
const MOST_STEPS = 5_000;
const DEEPEST = 150;

/**
 * Follows one export through everything that it can draw, and answers where the host's values arrive.
 *
 * - An element adds up what its attributes and its children hold; a component of the project is entered with what it is
 *   given, and what it is given to draw counts where it draws it.
 * - A condition splits: each outcome is a branch of its own.
 * - A list counts once when it is the `map` of a whole list of the host; its items share the list's path.
 * - What can't be followed draws nothing of the host's.
 */
export function createRenderAnalysis({
  syntax,
  resolver,
  exportName,
  requirements,
  checkStyleVisibility,
  reportOnce,
}: Analysis) {
  const { ts, unwrapExpression, declarationOf, functionOf, isFunction, isReactCall, attributeName, nameOf } = syntax;
  const { memberPath, pass, passed, spreads, propsPathOf, originOf, conditionGuards } = resolver;
  const sources = requirements.flatMap((requirement) => requirement.sources);
  let instances = 0;
  let steps = 0;
  let depth = 0;

  const tooMany = (node: ts.Node): readonly Branch[] => {
    reportOnce(node, "UI_BINDING_STRUCTURE", `${exportName} 的功能分支超过 128 条，请简化必要功能的返回结构。`);
    return PLAIN;
  };

  function combineBranches(a: readonly Branch[], b: readonly Branch[], node: ts.Node): readonly Branch[] {
    if (isPlain(a)) return isPlain(b) ? PLAIN : b;
    if (isPlain(b)) return a;
    const both = a.flatMap((one) =>
      guardBranches(b, [one.guards]).map(({ guards, occurrences }) => ({
        guards,
        occurrences: [...one.occurrences, ...occurrences],
      })),
    );
    const branches = simplifyBranches(both);
    return branches.length > MOST_BRANCHES ? tooMany(node) : branches;
  }

  const combineAll = (parts: readonly (readonly Branch[])[], node: ts.Node): readonly Branch[] =>
    parts.reduce((all, part) => combineBranches(all, part, node), PLAIN);

  function alternatives(condition: ts.Expression, scope: Scope, yes: readonly Branch[], no: readonly Branch[]) {
    if (isPlain(yes) && isPlain(no)) return PLAIN;
    const branches = simplifyBranches([
      ...guardBranches(yes, conditionGuards(condition, true, scope)),
      ...guardBranches(no, conditionGuards(condition, false, scope)),
    ]);
    return branches.length > MOST_BRANCHES ? tooMany(condition) : branches;
  }

  /** The branches of "a ? b : c", "a && b", "a || b" and "a ?? b", where `follow` answers for the parts. */
  function conditional(node: ts.Expression, scope: Scope, follow: (part: ts.Expression) => readonly Branch[]) {
    if (ts.isConditionalExpression(node)) {
      return alternatives(node.condition, scope, follow(node.whenTrue), follow(node.whenFalse));
    }
    if (!ts.isBinaryExpression(node)) return undefined;
    const { left, right, operatorToken } = node;
    if (operatorToken.kind === ts.SyntaxKind.AmpersandAmpersandToken)
      return alternatives(left, scope, follow(right), PLAIN);
    const isChoice =
      operatorToken.kind === ts.SyntaxKind.BarBarToken || operatorToken.kind === ts.SyntaxKind.QuestionQuestionToken;
    return isChoice ? alternatives(left, scope, follow(left), follow(right)) : undefined;
  }

  function bindingOccurrences(path: string | undefined, prop: string | undefined, target: ts.Node): Occurrence[] {
    const isRequired = path !== undefined && sources.some((source) => source.path === path && source.prop === prop);
    return isRequired ? [{ path, prop, target }] : [];
  }

  const branchOf = (occurrences: readonly Occurrence[]): readonly Branch[] =>
    occurrences.length > 0 ? [{ guards: NO_GUARDS, occurrences }] : PLAIN;

  /** Runs a step of the analysis unless the project leads too deep or in too many circles. */
  function step(node: ts.Node, job: () => readonly Branch[]): readonly Branch[] {
    if (depth >= DEEPEST || ++steps > MOST_STEPS) return tooMany(node);
    depth += 1;
    try {
      return job();
    } finally {
      depth -= 1;
    }
  }

  // What controls are given

  /** The host's functions that a function of the skin calls. */
  function calledBy(callback: LocalFunction, name: string, scope: Scope, target: ts.Node): Occurrence[] {
    const found = new Map<string, Occurrence>();
    const visit = (node: ts.Node): void => {
      if (ts.isCallExpression(node)) {
        for (const occurrence of bindingOccurrences(propsPathOf(node.expression, scope), name, target)) {
          found.set(occurrence.path, occurrence);
        }
      }
      ts.forEachChild(node, visit);
    };
    visit(callback.body);
    return [...found.values()];
  }

  function valueBranches(name: string, value: ts.Expression, scope: Scope, target: ts.Node): readonly Branch[] {
    return step(value, () => {
      const path = propsPathOf(value, scope);
      const found = bindingOccurrences(path, name, target);
      if (found.length > 0) return branchOf(found);
      const origin = originOf(value, scope);
      const node = origin.nodes[0] as ts.Expression;
      const callback = functionOf(node);
      if (callback) return branchOf(calledBy(callback, name, origin.scope, target));
      const split = conditional(node, origin.scope, (part) => valueBranches(name, part, origin.scope, target));
      return split ?? (isElement(node) ? renderBranches(node, origin.scope) : PLAIN);
    });
  }

  /** A later attribute takes the place of an earlier one of its name. */
  function attributeBranches({ node, attributes }: Element, scope: Scope): readonly Branch[] {
    const given = new Map<string, readonly Branch[]>();
    for (const { name, value, spread } of attributes) {
      if (name !== undefined) given.set(name, value ? valueBranches(name, value, scope, node) : PLAIN);
      const path = spread && propsPathOf(spread, scope);
      if (path === undefined) continue;
      for (const { prop } of sources) {
        const found = prop === undefined ? [] : bindingOccurrences(memberPath(path, prop), prop, node);
        if (prop !== undefined && found.length > 0) given.set(prop, branchOf(found));
      }
    }
    return combineAll([...given.values()], node);
  }

  /** A control that carries a feature, or stands around one, must be seen and touched. */
  function checkReach({ node, attributes }: Element, carriesFeature: boolean, scope: Scope): void {
    for (const { name, value } of attributes) {
      if (name === "style" && value) checkStyleVisibility(value, scope.values, { exportName, reportOnce });
      const constant = unwrapExpression(value);
      const isOff =
        name === "disabled"
          ? carriesFeature && (!constant || constant.kind === ts.SyntaxKind.TrueKeyword)
          : name === "pointerEvents" &&
            constant &&
            ts.isStringLiteralLike(constant) &&
            /^(none|box-only)$/.test(constant.text);
      if (!isOff) continue;
      reportOnce(value ?? node, "UI_VISIBILITY", `${exportName} 的必要功能及其祖先的触摸不能通过 ${name} 关闭。`);
    }
  }

  // Elements

  const isElement = (node: ts.Node): node is ts.JsxElement | ts.JsxSelfClosingElement | ts.JsxFragment =>
    ts.isJsxElement(node) || ts.isJsxSelfClosingElement(node) || ts.isJsxFragment(node);

  const attributesOf = (properties: readonly (ts.JsxAttributeLike | ts.ObjectLiteralElementLike)[]): Attribute[] =>
    properties.flatMap((property): Attribute[] => {
      if (ts.isJsxSpreadAttribute(property) || ts.isSpreadAssignment(property)) {
        const literal = unwrapExpression(property.expression);
        return ts.isObjectLiteralExpression(literal) ? attributesOf(literal.properties) : [{ spread: literal }];
      }
      const name = attributeName(property);
      if (name === undefined) return [];
      if (ts.isShorthandPropertyAssignment(property)) return [{ name, value: property.name }];
      const value = ts.isJsxAttribute(property) || ts.isPropertyAssignment(property) ? property.initializer : undefined;
      return [{ name, value: value && ts.isJsxExpression(value) ? value.expression : value }];
    });

  const isDrawn = (child: ts.JsxChild): boolean =>
    ts.isJsxText(child)
      ? !child.containsOnlyTriviaWhiteSpaces
      : !ts.isJsxExpression(child) || child.expression !== undefined;

  function elementOf(node: ts.JsxElement | ts.JsxSelfClosingElement): Element {
    const opening = ts.isJsxElement(node) ? node.openingElement : node;
    return {
      node: opening,
      tag: opening.tagName as ts.Expression,
      attributes: attributesOf(opening.attributes.properties),
      children: ts.isJsxElement(node) ? node.children.filter(isDrawn) : [],
    };
  }

  function nodeName({ tag, attributes }: Element): string | undefined {
    const declaration = declarationOf(tag);
    if (declaration?.getSourceFile().fileName !== NODE_LIBRARY_PATH) return undefined;
    const value = attributes.find(({ name }) => name === "name")?.value;
    return value && ts.isStringLiteral(value) ? value.text : undefined;
  }

  function elementBranches(element: Element, scope: Scope): readonly Branch[] {
    const component = functionOf(element.tag);
    if (component) return componentBranches(component, element, scope);
    const name = nodeName(element);
    const own = name === undefined ? propsPathOf(element.tag, scope) : `#node:${name}`;
    const carried = [branchOf(bindingOccurrences(own, undefined, element.node)), attributeBranches(element, scope)];
    const around = element.children.map((child) => renderBranches(child, scope));
    const branches = combineAll([...carried, ...around], element.node);
    if (!isPlain(branches)) checkReach(element, !carried.every(isPlain), scope);
    return branches;
  }

  /** Enters a component of the project with what this element gives it. */
  function componentBranches(component: LocalFunction, element: Element, scope: Scope): readonly Branch[] {
    if (scope.visiting.has(component)) return PLAIN;
    const instance = `$${++instances}`;
    const values = new Map<string, ts.Expression>();
    let isComplete = true;
    for (const { name, value = ts.factory.createTrue(), spread } of element.attributes) {
      if (name !== undefined) {
        values.set(name, value);
        pass(`${instance}.${name}`, value, scope);
      } else if (spread) {
        isComplete = false;
        const path = propsPathOf(spread, scope) ?? `%${++instances}`;
        spreads.set(instance, [
          ...(spreads.get(instance) ?? []),
          { path, type: syntax.checker.getTypeAtLocation(spread) },
        ]);
      }
    }
    if (element.children.length > 0) passed.set(`${instance}.children`, { nodes: element.children, scope });

    const known = isComplete ? values : undefined;
    const [parameter] = component.parameters;
    const inner = enter(scope, component, parameter ? [[parameter, instance, known]] : []);
    return bodyBranches(component.body, inner);
  }

  type Given = [parameter: ts.ParameterDeclaration, path: string, values: PropsMap | ts.Expression | undefined];

  /** The scope inside a function whose parameters stand for these paths. */
  function enter(scope: Scope, entered: LocalFunction, given: readonly Given[]): Scope {
    const paths = new Map(scope.paths);
    const values = new Map(scope.values) as Map<ts.Node, ts.Expression | PropsMap>;
    const inner = createScope({ paths, values, visiting: new Set(scope.visiting).add(entered) });
    for (const [parameter, path, value] of given) {
      if (value) values.set(parameter, value);
      else values.delete(parameter);
      if (ts.isIdentifier(parameter.name)) paths.set(parameter, path);
      if (!ts.isObjectBindingPattern(parameter.name)) continue;
      for (const element of parameter.name.elements) {
        const name = nameOf(element.propertyName ?? element.name);
        if (name === undefined) continue;
        const member = element.dotDotDotToken ? path : memberPath(path, name);
        const isMissing = value instanceof Map && !value.has(name) && !passed.has(member);
        if (element.initializer && isMissing) pass(member, element.initializer, inner);
        paths.set(element, element.dotDotDotToken ? path : memberPath(path, name));
        if (element.initializer && isMissing) values.set(element, element.initializer);
      }
    }
    return inner;
  }

  // What is drawn

  /** `rows.map((row) => …)`, and calls of the project's own functions that draw. */
  function callBranches(call: ts.CallExpression, scope: Scope): readonly Branch[] {
    const [first, ...others] = call.arguments;
    if (isReactCall(call, "createElement") && first) {
      const [props, ...children] = others;
      const literal = unwrapExpression(props);
      const attributes = literal && ts.isObjectLiteralExpression(literal) ? attributesOf(literal.properties) : [];
      return elementBranches({ node: call, tag: first, attributes, children }, scope);
    }
    if (isReactCall(call, "cloneElement") && first) return renderBranches(first, scope);

    const callee = unwrapExpression(call.expression);
    if (ts.isPropertyAccessExpression(callee) && callee.name.text === "map") {
      const draw = functionOf(first);
      const list = propsPathOf(callee.expression, scope) ?? `%${++instances}`;
      if (!draw || scope.visiting.has(draw)) return PLAIN;
      const [item] = draw.parameters;
      return bodyBranches(draw.body, enter(scope, draw, item ? [[item, list, undefined]] : []));
    }
    const callable = functionOf(callee);
    if (callable) {
      if (scope.visiting.has(callable)) return PLAIN;
      const given = callable.parameters.map((parameter, index): Given => {
        const value = call.arguments[index] ?? parameter.initializer;
        const own = `%${++instances}`;
        return [parameter, value ? pass(own, value, scope) : own, value];
      });
      return bodyBranches(callable.body, enter(scope, callable, given));
    }
    // A function of the host that draws: what it is given may be drawn inside.
    const path = propsPathOf(callee, scope);
    const inside = path === undefined ? [] : call.arguments.map((argument) => renderBranches(argument, scope));
    return combineAll([branchOf(bindingOccurrences(path, undefined, call)), ...inside], call);
  }

  function expressionBranches(expression: ts.Expression, scope: Scope): readonly Branch[] {
    const drawn = bindingOccurrences(propsPathOf(expression, scope), undefined, expression);
    if (drawn.length > 0) return branchOf(drawn);
    const origin = originOf(expression, scope);
    if (origin.nodes.length !== 1) {
      return combineAll(
        origin.nodes.map((node) => renderBranches(node, origin.scope)),
        expression,
      );
    }
    const node = origin.nodes[0]!;
    if (node !== expression) return renderBranches(node, origin.scope);
    if (ts.isCallExpression(node)) return callBranches(node, scope);
    if (ts.isArrayLiteralExpression(node)) {
      return combineAll(
        node.elements.map((element) => renderBranches(element, scope)),
        node,
      );
    }
    return conditional(node as ts.Expression, scope, (part) => renderBranches(part, scope)) ?? PLAIN;
  }

  function renderBranches(drawn: ts.Node | undefined, scope: Scope): readonly Branch[] {
    const node = drawn && ts.isJsxExpression(drawn) ? drawn.expression : drawn;
    const inner = node && ts.isExpression(node) ? unwrapExpression(node) : node;
    if (!inner || ts.isJsxText(inner) || ts.isLiteralExpression(inner)) return PLAIN;
    const known = scope.drawn.get(inner);
    if (known) return known;
    const branches = step(inner, () => {
      if (ts.isJsxFragment(inner)) {
        return combineAll(
          inner.children.filter(isDrawn).map((child) => renderBranches(child, scope)),
          inner,
        );
      }
      if (ts.isJsxElement(inner) || ts.isJsxSelfClosingElement(inner)) return elementBranches(elementOf(inner), scope);
      return expressionBranches(inner as ts.Expression, scope);
    });
    scope.drawn.set(inner, branches);
    return branches;
  }

  // Function bodies

  const isPassive = (statement: ts.Statement): boolean =>
    ts.isVariableStatement(statement) ||
    ts.isExpressionStatement(statement) ||
    ts.isFunctionDeclaration(statement) ||
    ts.isClassDeclaration(statement) ||
    ts.isTypeAliasDeclaration(statement) ||
    ts.isInterfaceDeclaration(statement) ||
    ts.isEmptyStatement(statement);

  /** Collects the branches that return, and answers the conditions under which the list runs to its end. */
  function walk(statements: readonly ts.Statement[], start: readonly Guards[], scope: Scope, found: Branch[]) {
    let guards = start;
    for (const statement of statements) {
      if (ts.isReturnStatement(statement)) {
        found.push(...guardBranches(renderBranches(statement.expression, scope), guards));
        return [];
      }
      if (ts.isBlock(statement)) guards = walk(statement.statements, guards, scope, found);
      else if (ts.isIfStatement(statement)) {
        const { expression, thenStatement, elseStatement } = statement;
        const yes = mergeLists(guards, conditionGuards(expression, true, scope));
        const no = mergeLists(guards, conditionGuards(expression, false, scope));
        guards = simplifyGuards([
          ...walk([thenStatement], yes, scope, found),
          ...(elseStatement ? walk([elseStatement], no, scope, found) : no),
        ]);
        if (guards.length > MOST_BRANCHES) {
          tooMany(statement);
          guards = [NO_GUARDS];
        }
      } else if (!isPassive(statement)) {
        reportOnce(
          statement,
          "UI_BINDING_STRUCTURE",
          `${exportName} 的必要功能使用 return、if 或条件表达式；循环内容使用完整数组的 map，不能跳过未分析的返回路径。`,
        );
      }
    }
    return guards;
  }

  function bodyBranches(body: ts.ConciseBody, scope: Scope): readonly Branch[] {
    if (!ts.isBlock(body)) return renderBranches(body, scope);
    const found: Branch[] = [];
    const rest = walk(body.statements, [NO_GUARDS], scope, found);
    const branches = simplifyBranches([...found, ...rest.map((guards) => ({ guards, occurrences: [] }))]);
    return branches.length > MOST_BRANCHES ? tooMany(body) : branches;
  }

  return (component: LocalFunction, values: Values): readonly Branch[] => {
    const props = component.parameters[0]!;
    const scope = createScope({ paths: new Map([[props, ""]]), values, visiting: new Set([component]) });
    return isFunction(component) ? bodyBranches(component.body, scope) : PLAIN;
  };
}
