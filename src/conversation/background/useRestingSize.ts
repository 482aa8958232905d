import { useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import { isKeyboardTransitioning, useKeyboardVisible } from "@/platform/keyboard";
import type { Size } from "@/ui/media/placement";

/** The size of a view; while `frozen`, the one that it has without a keyboard. */
export function useRestingSize(frozen: boolean) {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  const keyboardVisible = useKeyboardVisible();
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    setSize((resting) => {
      const shrunkByKeyboard =
        frozen && (keyboardVisible || isKeyboardTransitioning()) && width === resting.width && height < resting.height;
      return shrunkByKeyboard ? resting : { width, height };
    });
  };
  return { size, onLayout };
}
