import type { UIDiagnostic } from "@ostrel/loom-ui";
import type ts from "typescript";
import type { TypeScript } from "../types";

export type RuleInput = {
  ts: TypeScript;
  /** The project's TypeScript files, in the order of their paths. */
  files: ts.SourceFile[];
  /** Rules add what they find. */
  diagnostics: UIDiagnostic[];
};
