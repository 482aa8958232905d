import type { UIRuntime } from "@ostrel/loom-ui";
import { createContext } from "react";
import type {
  ChatLayout,
  PageCapabilities,
  PresentationAppearance,
  PresentationEnvironment,
  PresentationPageKind,
  PresentationTheme,
  SlotComponent,
  PresentationSlotName,
} from "../builtin/types";
import type { ThemeContextValue } from "../theme";
import { uiRuntime } from "./runtimes";

type PresentationScopeValue = {
  runtime: UIRuntime;
  width?: number;
  height?: number;
  pageKind?: PresentationPageKind;
  /** The theme before any skin changed it: nested scopes restyle the same base, so that skins never stack. */
  baseTheme?: ThemeContextValue;
  appearance?: PresentationAppearance;
  active?: boolean;
};

export const PresentationScopeContext = createContext<PresentationScopeValue>({ runtime: uiRuntime });

export const PageCapabilitiesContext = createContext<PageCapabilities>({});

/** A presentation that a preview draws without compiling it. */
export type PreviewPresetModule = { [Name in PresentationSlotName]?: SlotComponent<Name> } & {
  theme?: (environment: PresentationEnvironment) => PresentationTheme;
  layout?: (environment: PresentationEnvironment) => ChatLayout;
};

export const BundledPreviewContext = createContext<PreviewPresetModule | undefined>(undefined);

/** Set while a preview shows a skin other than the system's, so that screens leave out what suits only the built-in look. */
export const BuiltinPreviewContext = createContext(false);

export type Insets = { top: number; right: number; bottom: number; left: number };

/** The insets of the device that a preview imitates. */
export const PreviewSafeAreaInsetsContext = createContext<Insets | null>(null);

/** True while the layout around has already made room for the keyboard, which then covers the bottom inset. */
export const KeyboardAvoidanceContext = createContext(false);
