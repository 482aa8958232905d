import type { UIArtifact, UICapabilities, UIDefinition, UIDiagnostic, UIProject } from "@ostrel/loom-ui";
import type ts from "typescript";

/** The TypeScript library. It is handed around because loading it costs memory that most sessions never need to pay. */
export type TypeScript = typeof ts;

export type UICompileInput = {
  definition: UIDefinition;
  /** The surface whose contract the project is held against. */
  surface: string;
  project: UIProject;
  capabilities: UICapabilities;
};

export type UICompileResult = {
  /** Empty exactly when there is an artifact. */
  diagnostics: UIDiagnostic[];
  /** What the designer has to mend with the next change; until then the skin can be worn. */
  demands?: UIDiagnostic[];
  artifact?: UIArtifact;
  /** The images that the project requires. Absent when the project was refused before its images were looked up. */
  assetPaths?: string[];
};

/** Texts by their path in the compiler's own file system. */
export type VirtualFiles = Readonly<Record<string, string>>;

/** Where something stands in a project: the first line, counted from 1, and the number of lines. */
export type SourceLocation = { path: string; offset: number; limit: number };

export type ProjectExports = Record<string, { source?: SourceLocation; references?: SourceLocation[] }>;

export type ModuleTypes = {
  /** The file that the package's types start from. */
  entry: string;
  /** Declarations by file; both paths are relative to the package. */
  files: Record<string, string>;
  /** What the declarations mention and `files` doesn't hold. */
  references?: { name: string; path: string }[];
};

/** The result for somebody who changes the skin: every demand counts as an error. */
export const forDesigner = (result: UICompileResult): UICompileResult =>
  result.demands?.length ? { diagnostics: result.demands, assetPaths: result.assetPaths } : result;
