import type { UIBindingRequirement } from "@ostrel/loom-ui";
import type ts from "typescript";
import { isPlain, PLAIN, type Branch } from "./branches";
import { createBranching } from "./branching";
import { createControls } from "./controls";
import { createElementReader, type Element } from "./elements";
import { createEntrance } from "./entering";
import type { Values } from "./foldValue";
import { createBodyReader } from "./functionBodies";
import { createScope, type Resolver, type Scope } from "./scope";
import type { CheckStyleVisibility } from "./styleVisibility";
import type { LocalFunction, Syntax } from "./syntax";

type Analysis = {
  syntax: Syntax;
  resolver: Resolver;
  exportName: string;
  requirements: readonly UIBindingRequirement[];
  checkStyleVisibility: CheckStyleVisibility;
  reportOnce: (node: ts.Node, code: string, message: string) => void;
};

/**
 * Follows one export through everything that it can draw, and finds the places that the host's values reach.
 *
 * - An element has the values of its attributes and of its children. A component of the project is followed with the
 *   attributes that its element passes. Elements among these attributes count where the component draws them.
 * - A condition splits the result: each outcome is a branch of its own.
 * - A list counts once if it is the `map` of a whole list of the host. Its items share the list's path.
 * - Code that can't be followed counts as drawing nothing of the host.
 */
export function createRenderAnalysis(analysis: Analysis) {
  const { syntax, resolver, exportName, reportOnce } = analysis;
  const { ts, unwrapExpression, functionOf, isReactCall } = syntax;
  const { propsPathOf, originOf, conditionGuards } = resolver;
  const report = (node: ts.Node, message: string) =>
    reportOnce(node, "UI_BINDING_STRUCTURE", `${exportName} ${message}`);

  const branching = createBranching({
    ts,
    conditionGuards,
    onTooMany: (node) => report(node, "的功能分支超过 128 条，请简化必要功能的返回结构。"),
  });
  const { combineAll, conditional, limited, step } = branching;
  const { isElement, childrenOf, elementOf, createdElement, nodeName } = createElementReader(syntax);
  const { enterComponent, enterItem, enterCall } = createEntrance(syntax, resolver);
  const { drawnBranches, attributeBranches, checkReach } = createControls({
    ...analysis,
    branching,
    isElement,
    enterCall,
    render,
  });
  const bodyBranches = createBodyReader({
    ts,
    conditionGuards,
    limited,
    render,
    onUnknown: (statement) =>
      report(
        statement,
        "的必要功能使用 return、if 或条件表达式；循环内容使用完整数组的 map，不能跳过未分析的返回路径。",
      ),
  });

  const renderAll = (nodes: readonly ts.Node[], scope: Scope, around: ts.Node): readonly Branch[] =>
    combineAll(
      nodes.map((node) => render(node, scope)),
      around,
    );

  function elementBranches(element: Element, scope: Scope): readonly Branch[] {
    const component = functionOf(element.tag);
    if (component) {
      if (scope.visiting.has(component)) return PLAIN;
      return bodyBranches(component.body, enterComponent(component, element, scope));
    }
    const name = nodeName(element);
    const own = name === undefined ? propsPathOf(element.tag, scope) : `#node:${name}`;
    const carried = [drawnBranches(own, element.node), attributeBranches(element, scope)];
    const around = element.children.map((child) => render(child, scope));
    const branches = combineAll([...carried, ...around], element.node);
    if (!isPlain(branches)) checkReach(element, !carried.every(isPlain), scope);
    return branches;
  }

  /** `rows.map((row) => …)`, and calls of functions that draw. */
  function callBranches(call: ts.CallExpression, scope: Scope): readonly Branch[] {
    const created = createdElement(call);
    if (created) return elementBranches(created, scope);
    const [first] = call.arguments;
    if (isReactCall(call, "cloneElement") && first) return render(first, scope);

    const callee = unwrapExpression(call.expression);
    const isMap = ts.isPropertyAccessExpression(callee) && callee.name.text === "map";
    const draw = functionOf(isMap ? first : callee);
    if (draw && scope.visiting.has(draw)) return PLAIN;
    if (isMap) return draw ? bodyBranches(draw.body, enterItem(draw, callee.expression, scope)) : PLAIN;
    if (draw) return bodyBranches(draw.body, enterCall(draw, call, scope));
    // The host's function may draw what it is given.
    const path = propsPathOf(callee, scope);
    const inside = path === undefined ? PLAIN : renderAll(call.arguments, scope, call);
    return combineAll([drawnBranches(path, call), inside], call);
  }

  function expressionBranches(expression: ts.Expression, scope: Scope): readonly Branch[] {
    const drawn = drawnBranches(propsPathOf(expression, scope), expression);
    if (!isPlain(drawn)) return drawn;
    const origin = originOf(expression, scope);
    if (origin.nodes.length !== 1) return renderAll(origin.nodes, origin.scope, expression);
    const node = origin.nodes[0]!;
    if (node !== expression) return render(node, origin.scope);
    if (ts.isCallExpression(node)) return callBranches(node, scope);
    if (ts.isArrayLiteralExpression(node)) return renderAll(node.elements, scope, node);
    return conditional(node as ts.Expression, scope, (part) => render(part, scope)) ?? PLAIN;
  }

  function render(drawn: ts.Node | undefined, scope: Scope): readonly Branch[] {
    const node = drawn && ts.isJsxExpression(drawn) ? drawn.expression : drawn;
    const inner = node && ts.isExpression(node) ? unwrapExpression(node) : node;
    if (!inner || ts.isJsxText(inner) || ts.isLiteralExpression(inner)) return PLAIN;
    const known = scope.drawn.get(inner);
    if (known) return known;
    const branches = step(inner, () => {
      if (ts.isJsxFragment(inner)) return renderAll(childrenOf(inner), scope, inner);
      if (ts.isJsxElement(inner) || ts.isJsxSelfClosingElement(inner)) return elementBranches(elementOf(inner), scope);
      return expressionBranches(inner as ts.Expression, scope);
    });
    scope.drawn.set(inner, branches);
    return branches;
  }

  return (component: LocalFunction, values: Values): readonly Branch[] => {
    const props = component.parameters[0]!;
    const scope = createScope({ paths: new Map([[props, ""]]), values, visiting: new Set([component]) });
    return bodyBranches(component.body, scope);
  };
}
