import type { ViewStyle } from "react-native";
import { usePresentationActive, usePresentationAppearance } from "@/slots/seam/environment";
import { Presentation, usePresentationInteractionLock } from "@/slots/seam/Presentation";
import { KeyboardAwareBottomSheet, type BottomSheetProps } from "./KeyboardAwareBottomSheet";

/** The look of a sheet's panel. */
export const sheetPanel = "rounded-t-3xl border-t border-ostrel-border bg-ostrel-surface-raised shadow-xl";

/** The bottom sheet of product screens: inside a presentation scope, the skin's surface draws its panel. */
export function ProductBottomSheet({ panelClassName = sheetPanel, ...props }: BottomSheetProps) {
  const skinned = usePresentationActive();
  const { radius } = usePresentationAppearance();
  usePresentationInteractionLock(props.visible);
  if (!skinned) return <KeyboardAwareBottomSheet {...props} panelClassName={panelClassName} />;
  return (
    <KeyboardAwareBottomSheet
      {...props}
      panelClassName={withoutLook(panelClassName)}
      topCornerRadius={radius.sheet}
      panelDecoration={<Presentation name="Surface" data={{ variant: "sheet", style: panelBackground }} />}
    />
  );
}

/** Leaves spacing, borders and sizes, and drops what the skin's surface draws itself. */
function withoutLook(classNames: string): string {
  return classNames
    .split(/\s+/)
    .filter((name) => !/^(rounded-|bg-ostrel-|shadow)/.test(name))
    .join(" ");
}

// The panel stands on the screen's lower edge, where round corners would let the backdrop through.
const panelBackground: ViewStyle = {
  position: "absolute",
  top: 0,
  right: 0,
  bottom: 0,
  left: 0,
  borderBottomLeftRadius: 0,
  borderBottomRightRadius: 0,
};
