/*
 * Builds the scope in which the body of a component, a list callback or a called function is read.
 * Each of the three entry methods chooses a path for every parameter it fills and hands them to
 * `enter`, which ties parameters and destructured names to paths and known values. What was passed
 * is recorded in the resolver's `passed` and `spreads`, which outlive a single scope, so paths
 * must never repeat.
 */
import type ts from "typescript";
import type { Element } from "./elements";
import type { PropsMap } from "./foldValue";
import { createScope, type Resolver, type Scope } from "./scope";
import type { LocalFunction, Syntax } from "./syntax";

type Given = [parameter: ts.ParameterDeclaration, path: string, values: PropsMap | ts.Expression | undefined];

/** Follows the host's values into the project's own functions: each gets a scope in which its parameters are known. */
export function createEntrance(
  { ts, checker, nameOf }: Syntax,
  { memberPath, pass, passed, spreads, propsPathOf }: Resolver,
) {
  // Shared by both kinds of path, so that two uses of one component, say `$1` and `$2`, keep their
  // attributes apart.
  let count = 0;
  /** A path that isn't used yet. */
  const newPath = (kind: "$" | "%") => `${kind}${++count}`;

  /** Creates the scope inside a function whose parameters stand for these paths. */
  function enter(scope: Scope, entered: LocalFunction, given: readonly Given[]): Scope {
    // Copies, so that what is known inside the function doesn't leak into the caller's scope.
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
        // A rest element keeps the path of the whole object, so `rest.title` leads to the same
        // path as `props.title`.
        const member = element.dotDotDotToken ? path : memberPath(path, name);
        // A default applies only if the attributes are fully known and lack the name. For `<Card
        // />` and `({ size = 4 })`, the map has no `size`, so `4` is passed as `$1.size` and
        // becomes the known value. `passed` is asked too because children are recorded there and
        // not in the map.
        const isMissing = value instanceof Map && !value.has(name) && !passed.has(member);
        if (element.initializer && isMissing) pass(member, element.initializer, inner);
        paths.set(element, element.dotDotDotToken ? path : memberPath(path, name));
        if (element.initializer && isMissing) values.set(element, element.initializer);
      }
    }
    return inner;
  }

  return {
    /** Enters a component with the attributes and children of its element. */
    enterComponent(component: LocalFunction, { attributes, children }: Element, scope: Scope): Scope {
      const instance = newPath("$");
      const values = new Map<string, ts.Expression>();
      let isComplete = true;
      for (const { name, value = ts.factory.createTrue(), spread } of attributes) {
        if (name !== undefined) {
          values.set(name, value);
          pass(`${instance}.${name}`, value, scope);
        } else if (spread) {
          // A spread may bring any name, so the map is withheld below. Otherwise a missing name
          // would wrongly count as not given.
          isComplete = false;
          const path = propsPathOf(spread, scope) ?? newPath("%");
          const type = checker.getTypeAtLocation(spread);
          spreads.set(instance, [...(spreads.get(instance) ?? []), { path, type }]);
        }
      }
      // Comes after the attributes, so that nested children replace an attribute named `children`,
      // as in React.
      if (children.length > 0) passed.set(`${instance}.children`, { nodes: children, scope });
      const [parameter] = component.parameters;
      return enter(scope, component, parameter ? [[parameter, instance, isComplete ? values : undefined]] : []);
    },

    /** Enters the function that `list.map` calls for each item. All items share the list's path. */
    enterItem(draw: LocalFunction, list: ts.Expression, scope: Scope): Scope {
      // A list that doesn't come from the props gets a path of its own.
      const path = propsPathOf(list, scope) ?? newPath("%");
      const [item] = draw.parameters;
      return enter(scope, draw, item ? [[item, path, undefined]] : []);
    },

    enterCall(callable: LocalFunction, call: ts.CallExpression, scope: Scope): Scope {
      const given = callable.parameters.map((parameter, index): Given => {
        // An argument that is left out falls back to the parameter's default. With neither, the
        // parameter gets a fresh path and no value.
        const value = call.arguments[index] ?? parameter.initializer;
        const own = newPath("%");
        return [parameter, value ? pass(own, value, scope) : own, value];
      });
      return enter(scope, callable, given);
    },
  };
}

export type Entrance = ReturnType<typeof createEntrance>;
