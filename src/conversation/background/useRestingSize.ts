import { useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import { isKeyboardTransitioning, useKeyboardVisible } from "@/platform/keyboard";
import type { Size } from "@/ui/media/placement";

/** The size of a view. While `frozen`, it ignores that the keyboard makes the view smaller. */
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
