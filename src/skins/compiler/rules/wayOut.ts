import type { UIBindingRequirement } from "@ostrel/loom-ui";
import type ts from "typescript";
import { finding } from "../report";
import { reachableFrom } from "./reachable";
import type { RuleInput } from "./rule";
import { syntaxOf } from "./syntax";

type Input = { entry: ts.SourceFile; demands: Record<string, UIBindingRequirement[]> };

/**
 * Finds slots that can't lead to the skins any more, because nothing in them mentions what leads there. Unlike the proof
 * that a designer owes, it gives skins that are worn already the benefit of the doubt.
 */
export function wayOut({ ts, program, diagnostics }: RuleInput, { entry, demands }: Input): void {
  const syntax = syntaxOf(ts, program);
  const exports = syntax.exportsOf(entry);
  for (const [slot, requirements] of Object.entries(demands)) {
    const ways = requirements.filter(({ isWay }) => isWay);
    const declaration = syntax.target(exports.find(({ name }) => name === slot))?.valueDeclaration;
    if (ways.length === 0 || !declaration) continue;
    const names = new Set<string>();
    for (const node of reachableFrom(syntax, declaration)) if (ts.isIdentifier(node)) names.add(node.text);
    for (const { description, sources } of ways) {
      if (sources.some(({ path }) => names.has(path.split(".")[0]!))) continue;
      const message = `${slot} 缺少「${description}」，用户将无法回到皮肤页面。使用 ui.${sources[0]!.path}。`;
      diagnostics.push(finding(declaration, "UI_WAY_OUT", message));
    }
  }
}
