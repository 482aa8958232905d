export {
  BuiltinPreviewContext,
  BundledPreviewContext,
  KeyboardAvoidanceContext,
  PageCapabilitiesContext,
  PresentationScopeContext,
  PreviewSafeAreaInsetsContext,
  type Insets,
  type PresentationScopeValue,
  type PreviewPresetModule,
} from "./contexts";
export { useInsets, usePresentationActive, usePresentationAppearance, usePresentationEnvironment } from "./environment";
export { PhonePresentationIcon, PresentationIcon } from "./icons";
export {
  HostPresentation,
  Presentation,
  useChatLayout,
  useCustomPresentation,
  usePresentationInteractionLock,
} from "./Presentation";
export { PresentationScope, ProductPresentationScope } from "./PresentationScope";
export { systemUIRuntime, uiRuntime } from "./runtimes";
export { useScreenFocused } from "./screenFocus";
export { defaultAppearance, resolveAppearance, shadowStyle } from "../builtin/appearance";
export type * from "../builtin/types";
