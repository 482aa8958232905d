import type { UIArtifact, UICapabilities, UIDefinition, UIDiagnostic, UIProject } from "@ostrel/loom-ui";

export type UICompileInput = {
  definition: UIDefinition;
  surface: string;
  project: UIProject;
  capabilities: UICapabilities;
};

export type UICompileResult = {
  /** Empty exactly when there is an artifact. */
  diagnostics: UIDiagnostic[];
  artifact?: UIArtifact;
  assetPaths?: string[];
};

/** Until the compiler is part of the app, only skins that come compiled can be worn. */
export const clientCompiler = {
  compileClientProject: (
    _input: UICompileInput,
    _digest: (text: string) => Promise<string>,
    _options?: { owner?: AbortSignal; signal?: AbortSignal },
  ): Promise<UICompileResult> => Promise.reject(new Error("UI_COMPILER_UNAVAILABLE")),
};
