/*
 * Traces which required host values reach the attributes of an element, and reports attributes
 * that hide it or stop its touches. `attributeBranches` hands each attribute to `valueBranches`,
 * which tries a direct path into the props first, then the place the value came from, read as a
 * function, a conditional or a nested element. Functions are followed by `calledBy` through the
 * skin's own calls. Matches against the required sources become occurrences, and `combineAll`
 * merges the branches of all attributes. `checkReach` works apart from this and produces only
 * findings.
 */
import type { UIBindingRequirement } from "@ostrel/loom-ui";
import type ts from "typescript";
import { NO_GUARDS, PLAIN, type Branch, type Occurrence } from "./branches";
import type { Branching } from "./branching";
import type { Element, ElementReader } from "./elements";
import type { Entrance } from "./entering";
import type { Resolver, Scope } from "./scope";
import type { CheckStyleVisibility } from "./styleVisibility";
import type { LocalFunction, Syntax } from "./syntax";

type Input = {
  syntax: Syntax;
  resolver: Resolver;
  branching: Branching;
  isElement: ElementReader["isElement"];
  exportName: string;
  requirements: readonly UIBindingRequirement[];
  checkStyleVisibility: CheckStyleVisibility;
  reportOnce: (node: ts.Node, code: string, message: string) => void;
  enterCall: Entrance["enterCall"];
  /** Finds the branches of an element that is given as an attribute. */
  render: (node: ts.Node, scope: Scope) => readonly Branch[];
};

/** Finds the host's values in the attributes of controls, and checks that users can see and touch these controls. */
export function createControls(input: Input) {
  const { exportName, requirements, checkStyleVisibility, reportOnce } = input;
  const { ts, unwrapExpression, functionOf } = input.syntax;
  const { memberPath, propsPathOf, originOf } = input.resolver;
  const { combineAll, conditional, step } = input.branching;
  const sources = requirements.flatMap((requirement) => requirement.sources);

  // Path and prop must both match one source. `drawnBranches` passes no prop, so it matches only
  // sources that have none, and a value required as `onPress` doesn't count when it is merely
  // drawn.
  function bindingOccurrences(path: string | undefined, prop: string | undefined, target: ts.Node): Occurrence[] {
    const isRequired = path !== undefined && sources.some((source) => source.path === path && source.prop === prop);
    return isRequired ? [{ path, prop, target }] : [];
  }

  const branchOf = (occurrences: readonly Occurrence[]): readonly Branch[] =>
    occurrences.length > 0 ? [{ guards: NO_GUARDS, occurrences }] : PLAIN;

  /** For a value of the host that the skin draws directly, or uses as a component. */
  const drawnBranches = (path: string | undefined, target: ts.Node): readonly Branch[] =>
    branchOf(bindingOccurrences(path, undefined, target));

  /** The host's functions that a function of the skin calls, directly or through other functions of the skin. */
  function calledBy(callback: LocalFunction, name: string, callbackScope: Scope, target: ts.Node): Occurrence[] {
    // Keyed by path, so a host function that is called twice in the callback gives one occurrence.
    const found = new Map<string, Occurrence>();
    // Holds the callback from the start. Without this set, a function that calls itself, or two
    // that call each other, would be followed without end.
    const entered = new Set([callback]);
    const follow = (body: ts.Node, scope: Scope): void => {
      const visit = (node: ts.Node): void => {
        if (ts.isCallExpression(node)) {
          for (const occurrence of bindingOccurrences(propsPathOf(node.expression, scope), name, target)) {
            found.set(occurrence.path, occurrence);
          }
          const called = functionOf(node.expression);
          if (called && !entered.has(called)) {
            entered.add(called);
            // The new scope ties the parameters to the arguments of this call, so a host function
            // that is handed on as an argument is still recognised inside.
            follow(called.body, input.enterCall(called, node, scope));
          }
        }
        ts.forEachChild(node, visit);
      };
      visit(body);
    };
    follow(callback.body, callbackScope);
    return [...found.values()];
  }

  function valueBranches(name: string, value: ts.Expression, scope: Scope, target: ts.Node): readonly Branch[] {
    return step(value, () => {
      const path = propsPathOf(value, scope);
      const found = bindingOccurrences(path, name, target);
      // A direct match ends the search, before the origin of the value is looked up.
      if (found.length > 0) return branchOf(found);
      const origin = originOf(value, scope);
      const node = origin.nodes[0] as ts.Expression;
      const callback = functionOf(node);
      if (callback) return branchOf(calledBy(callback, name, origin.scope, target));
      // Each part of a conditional comes back through this function with the same name and target,
      // so `a ? onSave : onClose` can yield branches for both functions.
      const split = conditional(node, origin.scope, (part) => valueBranches(name, part, origin.scope, target));
      return split ?? (input.isElement(node) ? input.render(node, origin.scope) : PLAIN);
    });
  }

  /** A later attribute takes the place of an earlier one of its name. */
  function attributeBranches({ node, attributes }: Element, scope: Scope): readonly Branch[] {
    const given = new Map<string, readonly Branch[]>();
    for (const { name, value, spread } of attributes) {
      if (name !== undefined) given.set(name, value ? valueBranches(name, value, scope, node) : PLAIN);
      const path = spread && propsPathOf(spread, scope);
      if (path === undefined) continue;
      // A spread of a host object doesn't list its names, so each required prop is looked up as a
      // member of the spread's path. Only matches are set: an earlier attribute stays in place if
      // the spread has no required value for it.
      for (const { prop } of sources) {
        const found = prop === undefined ? [] : bindingOccurrences(memberPath(path, prop), prop, node);
        if (prop !== undefined && found.length > 0) given.set(prop, branchOf(found));
      }
    }
    return combineAll([...given.values()], node);
  }

  /** Reports attributes that hide a control with a required feature, or a view around it, or that block its touches. */
  function checkReach({ node, attributes }: Element, carriesFeature: boolean, scope: Scope): void {
    for (const { name, value } of attributes) {
      if (name === "style" && value) checkStyleVisibility(value, scope.values, { exportName, reportOnce });
      // `<Button disabled />` has no value and counts as switched off, like `disabled={true}`.
      // `disabled={busy}` passes, because it isn't constantly true. `disabled` matters only where
      // `carriesFeature` is true, while `pointerEvents` is checked on every element given here,
      // since a view also blocks the controls inside it: both `none` and `box-only` keep touches
      // from children.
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

  return { drawnBranches, attributeBranches, checkReach };
}
