/*
 * Reports two kinds of syntax: async arrow functions that destructure a rest parameter, and
 * functions created in the head of a `for` loop.
 */
import type ts from "typescript";
import { finding } from "../report";
import type { RuleInput } from "./rule";

/** Refuses syntax that the phone's engine can't read, or would understand differently. */
export function engineRule({ ts, files, diagnostics }: RuleInput): void {
  const report = (node: ts.Node, message: string) => diagnostics.push(finding(node, "UI_ENGINE", message));

  // Searches the whole subtree; `forEachChild` stops at the first child that gives true.
  const holdsFunction = (node: ts.Node | undefined): boolean =>
    node !== undefined && (ts.isFunctionLike(node) || Boolean(ts.forEachChild(node, holdsFunction)));

  const visit = (node: ts.Node): void => {
    if (ts.isArrowFunction(node) && node.modifiers?.some(({ kind }) => kind === ts.SyntaxKind.AsyncKeyword)) {
      // `async (...[a, b]) => a` is reported, `async (...args) => args` is not.
      const rest = node.parameters.find(({ dotDotDotToken, name }) => dotDotDotToken && !ts.isIdentifier(name));
      if (rest) report(rest, "手机的引擎不支持 async 箭头函数解构剩余参数；请先命名参数，再在函数内解构。");
    }
    if (ts.isForStatement(node)) {
      const { initializer, condition, incrementor } = node;
      // Gives one finding per loop, at the first part of the head that holds a function.
      const head = [initializer, condition, incrementor].find(holdsFunction);
      if (head) report(head, "手机的引擎中，for 循环头部创建的函数只能看到最后一次的值；请在循环体内创建函数。");
    }
    ts.forEachChild(node, visit);
  };
  files.forEach(visit);
}
