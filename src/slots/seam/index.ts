export {
  BuiltinPreviewContext,
  BundledPreviewContext,
  PageCapabilitiesContext,
  PresentationScopeContext,
  PreviewSafeAreaInsetsContext,
  type Insets,
  type PreviewPresetModule,
} from "./contexts";
export { useInsets, usePresentationActive, usePresentationAppearance, usePresentationEnvironment } from "./environment";
export { PhonePresentationIcon, PresentationIcon } from "./icons";
export { Presentation, useChatLayout, useCustomPresentation, usePresentationInteractionLock } from "./Presentation";
export { PresentationScope, ProductPresentationScope } from "./PresentationScope";
export { uiRuntime } from "./runtimes";
export { useScreenFocused } from "./screenFocus";
export { shadowStyle } from "../builtin/appearance";
export type * from "../builtin/types";
