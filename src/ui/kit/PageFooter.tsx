import { useContext, useLayoutEffect, useState, type ReactNode } from "react";
import { View } from "react-native";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import { KeyboardLayoutOwnership } from "../keyboard/ownership";

type PageFooterProps = {
  /** Belongs to the page above it: no line, and no room of its own. */
  plain?: boolean;
  className?: string;
  children: ReactNode;
};

/**
 * Buttons at the lower end of a page. Toasts don't cover them, so that the user can try again at once after a failure.
 */
export function PageFooter({ plain, className = "", children }: PageFooterProps) {
  const covered = useContext(KeyboardLayoutOwnership)?.covered;
  const isInFront = useScreenFocused();
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    if (!covered || !isInFront) return;
    // The page below may have a footer, too, as when the first steps cover it: its height is restored afterwards.
    const below = covered.value;
    covered.value = height;
    return () => void (covered.value = below);
  }, [covered, isInFront, height]);
  return (
    <View
      className={`${plain ? "" : "border-t border-ostrel-border px-5 py-3"} ${className}`}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
    >
      {children}
    </View>
  );
}
