import type * as Blur from "expo-blur";
import { createContext, useContext, type ReactNode, type RefObject } from "react";
import { View, type HostInstance } from "react-native";
import { device } from "@/platform/device";
import { useTheme } from "@/slots/theme";

/**
 * The installed app contains the native blur from this version on. Older ones may still run this code after an update
 * over the air.
 */
const BLURS_FROM = [1, 0, 8];

function canBlur(version: string): boolean {
  const parts = version.split(".").map((part) => Number.parseInt(part, 10) || 0);
  const differing = BLURS_FROM.findIndex((part, index) => part !== (parts[index] ?? 0));
  return differing < 0 || (parts[differing] ?? 0) > BLURS_FROM[differing]!;
}

function loadBlur(): typeof Blur | undefined {
  try {
    // eslint-disable-next-line @typescript-eslint/no-require-imports
    return canBlur(device.appVersion ?? "") ? (require("expo-blur") as typeof Blur) : undefined;
  } catch {
    return undefined;
  }
}
const blur = loadBlur();

/** The view that lies behind the frosted glass. On Android, only a view passed to the blur explicitly is blurred. */
export const BlurTargetContext = createContext<RefObject<HostInstance | null> | undefined>(undefined);

/** Wraps the content that frosted glass above it can blur. */
export const BlurTarget: typeof View = (blur?.BlurTargetView ?? View) as typeof View;

type FrostedBackdropProps = { children?: ReactNode; className?: string; intensity?: number };

export function FrostedBackdrop({ children, className, intensity = 32 }: FrostedBackdropProps) {
  const { colors, resolvedTheme } = useTheme();
  const target = useContext(BlurTargetContext);
  if (!blur) {
    return (
      <View className={className} style={{ backgroundColor: colors.overlay }}>
        {children}
      </View>
    );
  }
  return (
    <blur.BlurView
      intensity={intensity}
      tint={resolvedTheme}
      blurMethod="dimezisBlurView"
      blurTarget={target as Blur.BlurViewProps["blurTarget"]}
      className={className}
    >
      {children}
    </blur.BlurView>
  );
}
