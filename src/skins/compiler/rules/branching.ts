import type ts from "typescript";
import type { TypeScript } from "../types";
import { guardBranches, isPlain, PLAIN, simplifyBranches, type Branch } from "./branches";
import type { Resolver, Scope } from "./scope";

export const MOST_BRANCHES = 128;
/** Far more than a slot needs, and still quick on a phone. */
const MOST_STEPS = 5_000;
const DEEPEST = 150;

type Input = { ts: TypeScript; conditionGuards: Resolver["conditionGuards"]; onTooMany: (node: ts.Node) => void };

/** Combines the branches of parts into the branches of the whole. Reports a project with more than `MOST_BRANCHES`. */
export function createBranching({ ts, conditionGuards, onTooMany }: Input) {
  let steps = 0;
  let depth = 0;

  const tooMany = (node: ts.Node): readonly Branch[] => {
    onTooMany(node);
    return PLAIN;
  };

  const limited = (branches: readonly Branch[], node: ts.Node): readonly Branch[] =>
    branches.length > MOST_BRANCHES ? tooMany(node) : branches;

  function combine(a: readonly Branch[], b: readonly Branch[], node: ts.Node): readonly Branch[] {
    if (isPlain(a)) return isPlain(b) ? PLAIN : b;
    if (isPlain(b)) return a;
    const both = a.flatMap((one) =>
      guardBranches(b, [one.guards]).map(({ guards, occurrences }) => ({
        guards,
        occurrences: [...one.occurrences, ...occurrences],
      })),
    );
    return limited(simplifyBranches(both), node);
  }

  /** For parts that are all drawn. */
  const combineAll = (parts: readonly (readonly Branch[])[], node: ts.Node): readonly Branch[] =>
    parts.reduce((all, part) => combine(all, part, node), PLAIN);

  /** For two parts of which only one is drawn, depending on a condition. */
  function alternatives(condition: ts.Expression, scope: Scope, yes: readonly Branch[], no: readonly Branch[]) {
    if (isPlain(yes) && isPlain(no)) return PLAIN;
    const branches = simplifyBranches([
      ...guardBranches(yes, conditionGuards(condition, true, scope)),
      ...guardBranches(no, conditionGuards(condition, false, scope)),
    ]);
    return limited(branches, condition);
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

  /** Runs a step of the analysis, unless the project is nested too deeply or needs too many steps. */
  function step(node: ts.Node, job: () => readonly Branch[]): readonly Branch[] {
    if (depth >= DEEPEST || ++steps > MOST_STEPS) return tooMany(node);
    depth += 1;
    try {
      return job();
    } finally {
      depth -= 1;
    }
  }

  return { limited, combineAll, conditional, step };
}

export type Branching = ReturnType<typeof createBranching>;
