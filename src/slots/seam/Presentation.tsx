import { UIPresentation, useUIInteractionLock, type UIRuntime } from "@ostrel/loom-ui";
import { useContext, useMemo, type ComponentType } from "react";
import { View, type ViewStyle } from "react-native";
import * as builtin from "../builtin";
import type { ChatLayout, PresentationSlotName, PresentationSlots } from "../builtin/types";
import { BuiltinPreviewContext, BundledPreviewContext, PresentationScopeContext } from "./contexts";
import { usePresentationEnvironment } from "./environment";
import { withOpenPages } from "./frameStyle";
import { useCurrentSkin, useSkinFunction } from "./skinFunction";

type PresentationProps<Name extends PresentationSlotName> = {
  name: Name;
  data: PresentationSlots[Name];
  /** False always draws the built-in look. */
  enabled?: boolean;
  /** Set while a menu or dialog opened from the slot is showing: the skin stays in place for that time. */
  locked?: boolean;
};

/** Draws a slot through the skin in use, or through the built-in look where the skin has none. */
export function Presentation<Name extends PresentationSlotName>(props: PresentationProps<Name>) {
  const { name, data, enabled = true, locked = false } = props;
  const environment = usePresentationEnvironment();
  const { runtime } = useContext(PresentationScopeContext);
  const preset = useContext(BundledPreviewContext);
  const slotProps = { ...data, ...environment };
  const Preset = enabled ? (preset?.[name] as ComponentType<object> | undefined) : undefined;
  const slot = Preset ? (
    <Preset {...slotProps} />
  ) : (
    <HostPresentation
      runtime={runtime}
      surface="chat"
      component={name}
      data={slotProps}
      enabled={enabled}
      locked={locked}
    />
  );
  return name === "Background" ? <View style={behindThePage}>{slot}</View> : slot;
}

/** Whatever a skin draws there, the page lies above it and takes the touches. */
const behindThePage: ViewStyle = {
  position: "absolute",
  top: 0,
  right: 0,
  bottom: 0,
  left: 0,
  overflow: "hidden",
  pointerEvents: "none",
};

type HostPresentationProps = {
  runtime: UIRuntime;
  surface: string;
  component: PresentationSlotName;
  data: object;
  enabled: boolean;
  locked: boolean;
};

function HostPresentation({ component, data, ...host }: HostPresentationProps) {
  const Builtin = builtin[component] as ComponentType<object>;
  return <UIPresentation {...host} component={component} props={data} builtin={Builtin} />;
}

/** The styles that the skin in use lays over the fixed parts of a page. */
export function useChatLayout(enabled = true): ChatLayout {
  const { runtime } = useContext(PresentationScopeContext);
  const layout = useSkinFunction("layout", runtime, usePresentationEnvironment(), enabled);
  return useMemo(() => withOpenPages(layout), [layout]);
}

/** Whether something other than the built-in look draws here, so that decorations made for that look stay out. */
export function useCustomPresentation(requested: boolean): boolean {
  const previewing = useContext(BuiltinPreviewContext);
  const preset = useContext(BundledPreviewContext);
  const skin = useCurrentSkin(useContext(PresentationScopeContext).runtime);
  return requested && (previewing || Boolean(preset) || Boolean(skin));
}

/** While `locked`, a skin that arrives for the enclosing scope waits instead of replacing what the user is touching. */
export function usePresentationInteractionLock(locked: boolean): void {
  const { runtime, active } = useContext(PresentationScopeContext);
  useUIInteractionLock(runtime, locked && Boolean(active));
}
