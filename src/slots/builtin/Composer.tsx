/*
 * Fills the shared composer frame with an attach button before the input and the page's accessory
 * after it.
 */
import { ComposerFrame, IconButton } from "./Foundation";
import type { SlotProps } from "./types";

export function Composer(ui: SlotProps<"Composer">) {
  // Without `ui.attach`, `before` must be null: the frame tests it to choose its start padding.
  return (
    <ComposerFrame
      ui={ui}
      before={
        ui.attach ? (
          <IconButton
            ui={ui}
            action={ui.attach}
            Icon={ui.Icon}
            icon="paperclip"
            size={40}
            iconSize={20}
            color={ui.attach.disabled ? ui.colors.muted : ui.colors.secondary}
            fill={ui.attach.open ? ui.colors.hover : undefined}
            hitSlop={{ top: 6, bottom: 6, left: 6 }}
          />
        ) : null
      }
      after={ui.inputAccessory}
    />
  );
}
