/*
 * Brings the two ways of drawing a node, a JSX tag and a `createElement` call, into one shape, so
 * that a caller can check both alike. `nodeUseAt` looks at a single syntax node and gives
 * undefined if it draws no `UINode`; walking the tree is left to the caller, which passes the
 * attributes it gets on to `valueOf`.
 */
import type ts from "typescript";
import { NODE_LIBRARY_PATH } from "../virtualProject";
import type { Syntax } from "./syntax";

type Attribute = ts.JsxAttributeLike | ts.ObjectLiteralElementLike;

/** One place where a skin draws a node of the host. */
export type NodeUse = {
  node: ts.Node;
  attributes: readonly Attribute[];
  /** What stands between the tags. */
  content: readonly ts.Expression[];
  hasContent: boolean;
};

/** Reads uses of `UINode` out of the syntax, whether written as JSX or as a call. */
export function createNodeReader({ ts, declarationOf, isReactCall }: Syntax) {
  // The file of the declaration decides along with its name, so a project component that is also
  // called UINode doesn't match.
  const isUINode = (tag: ts.Node): boolean => {
    const declaration = declarationOf(tag) as ts.NamedDeclaration | undefined;
    return declaration?.getSourceFile().fileName === NODE_LIBRARY_PATH && declaration.name?.getText() === "UINode";
  };

  function nodeUseAt(node: ts.Node): NodeUse | undefined {
    if (ts.isJsxOpeningElement(node) || ts.isJsxSelfClosingElement(node)) {
      if (!isUINode(node.tagName)) return undefined;
      const children = ts.isJsxOpeningElement(node) ? node.parent.children : [];
      const content = children.flatMap((child) =>
        ts.isJsxExpression(child) && child.expression ? [child.expression] : [],
      );
      const hasContent = children.some((child) =>
        ts.isJsxText(child) ? !child.containsOnlyTriviaWhiteSpaces : !ts.isJsxExpression(child) || child.expression,
      );
      return { node, attributes: node.attributes.properties, content, hasContent };
    }
    if (!isReactCall(node, "createElement")) return undefined;
    const [tag, props, ...content] = node.arguments;
    if (!tag || !isUINode(tag)) return undefined;
    // Props held in a variable give no attributes, so the contract check finds no name and reports
    // the use.
    const attributes = props && ts.isObjectLiteralExpression(props) ? props.properties : [];
    return { node, attributes, content, hasContent: content.length > 0 };
  }

  function valueOf(attribute: Attribute): ts.Expression | undefined {
    // Spreads, shorthand properties and methods have no initializer to read and give undefined, as
    // does a bare JSX attribute.
    if (!ts.isJsxAttribute(attribute) && !ts.isPropertyAssignment(attribute)) return undefined;
    const { initializer } = attribute;
    return initializer && ts.isJsxExpression(initializer) ? initializer.expression : initializer;
  }

  return { nodeUseAt, valueOf };
}
