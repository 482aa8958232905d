/*
 * Brings JSX elements and `createElement` calls into one shape, `Element`, so that rules needn't
 * care how an element was written. `attributesOf` serves both forms: it takes JSX attributes as
 * well as object properties, and keeps their order, on which the overriding of earlier attributes
 * depends. Children are filtered only for JSX, where the syntax holds blanks and empty braces that
 * draw nothing.
 */
import type ts from "typescript";
import { NODE_LIBRARY_PATH } from "../virtualProject";
import type { Syntax } from "./syntax";

/** What one control or component is given. */
type Attribute = { name?: string; value?: ts.Expression; spread?: ts.Expression };

/** One element, whether written as JSX or as a call. */
export type Element = {
  /** The node that findings about the element point to. */
  node: ts.Node;
  tag: ts.Expression;
  attributes: readonly Attribute[];
  children: readonly ts.Node[];
};

/** Reads elements out of the syntax. */
export function createElementReader({ ts, unwrapExpression, declarationOf, isReactCall, attributeName }: Syntax) {
  const isElement = (node: ts.Node): node is ts.JsxElement | ts.JsxSelfClosingElement | ts.JsxFragment =>
    ts.isJsxElement(node) || ts.isJsxSelfClosingElement(node) || ts.isJsxFragment(node);

  // A spread of an object literal is opened in place: `{...{ a: 1, ...rest }}` gives the attribute
  // `a` and then a spread of `rest`. Other spreads stay whole, with `spread` set and no name.
  const attributesOf = (properties: readonly (ts.JsxAttributeLike | ts.ObjectLiteralElementLike)[]): Attribute[] =>
    properties.flatMap((property): Attribute[] => {
      if (ts.isJsxSpreadAttribute(property) || ts.isSpreadAssignment(property)) {
        const literal = unwrapExpression(property.expression);
        return ts.isObjectLiteralExpression(literal) ? attributesOf(literal.properties) : [{ spread: literal }];
      }
      const name = attributeName(property);
      // A property whose name can't be told is left out.
      if (name === undefined) return [];
      if (ts.isShorthandPropertyAssignment(property)) return [{ name, value: property.name }];
      const value = ts.isJsxAttribute(property) || ts.isPropertyAssignment(property) ? property.initializer : undefined;
      // Braces are removed, so `size={4}` and `{ size: 4 }` both give the expression `4`. An
      // attribute without a value, as in `<X disabled />`, keeps an undefined `value`, which
      // readers must take as true.
      return [{ name, value: value && ts.isJsxExpression(value) ? value.expression : value }];
    });

  // Leaves out the line breaks and indentation between tags, and braces that hold nothing but a
  // comment.
  const isDrawn = (child: ts.JsxChild): boolean =>
    ts.isJsxText(child)
      ? !child.containsOnlyTriviaWhiteSpaces
      : !ts.isJsxExpression(child) || child.expression !== undefined;

  const childrenOf = (node: ts.JsxElement | ts.JsxFragment): ts.JsxChild[] => node.children.filter(isDrawn);

  function elementOf(node: ts.JsxElement | ts.JsxSelfClosingElement): Element {
    const opening = ts.isJsxElement(node) ? node.openingElement : node;
    return {
      node: opening,
      tag: opening.tagName as ts.Expression,
      attributes: attributesOf(opening.attributes.properties),
      children: ts.isJsxElement(node) ? childrenOf(node) : [],
    };
  }

  /** What `createElement` makes. */
  function createdElement(call: ts.CallExpression): Element | undefined {
    // The arguments after the second are the children, taken as they are.
    const [tag, props, ...children] = call.arguments;
    if (!tag || !isReactCall(call, "createElement")) return undefined;
    const literal = unwrapExpression(props);
    const attributes = literal && ts.isObjectLiteralExpression(literal) ? attributesOf(literal.properties) : [];
    return { node: call, tag, attributes, children };
  }

  /** The name of a node that the host draws. */
  function nodeName({ tag, attributes }: Element): string | undefined {
    // The tag is judged by the file that declares it, so a skin's own component of the same name
    // isn't taken for a host node. The `name` must be a string literal; otherwise the result is
    // undefined.
    const declaration = declarationOf(tag);
    if (declaration?.getSourceFile().fileName !== NODE_LIBRARY_PATH) return undefined;
    const value = attributes.find(({ name }) => name === "name")?.value;
    return value && ts.isStringLiteral(value) ? value.text : undefined;
  }

  return { isElement, childrenOf, elementOf, createdElement, nodeName };
}

export type ElementReader = ReturnType<typeof createElementReader>;
