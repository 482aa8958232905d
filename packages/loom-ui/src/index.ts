export { artifactContent, LOOM_UI_VERSION, UI_PROTOCOL_VERSION } from "./artifact";
export type { UIArtifact, UIAssetEntry, UIDiagnostic, UIProject } from "./artifact";
export { isClosedMember, objectCapabilities, projectModuleCapabilities } from "./capabilities";
export { guardedGlobals, guards } from "./guards";
export { createLoaderScript } from "./loaderScript";
export { createUIRuntime } from "./runtime";
export { readSkin } from "./sealed";
export { withoutHooks } from "./skinModules";
export { textOfError } from "./textOfError";
export type {
  UIApplyPhase,
  UIApplyResult,
  UIAsset,
  UIBindingRequirement,
  UICapabilities,
  UIDefinition,
  UINodeSpec,
  UIPlatform,
  UIProjectContract,
  UIRuntime,
  UIRuntimeOptions,
  UISkin,
  UISurfaceState,
} from "./types";
export { UIPresentation, type UIPresentationProps } from "./UIPresentation";
export { useUIInteractionLock } from "./useUIInteractionLock";
