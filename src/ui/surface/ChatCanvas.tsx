import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useInsets } from "@/slots/seam/environment";
import { Presentation, useChatLayout } from "@/slots/seam/Presentation";
import { useTheme } from "@/slots/theme";
import { useChatSurface } from "./chatSurface";
import { KeyboardSafeAreaView } from "./KeyboardSafeAreaView";

type ChatCanvasProps = {
  children?: ReactNode;
  /** Drawn behind everything: usually the being's background image. */
  background?: ReactNode;
  /** False keeps the page in the built-in look. */
  editable?: boolean;
};

/** The frame of the chat screen and of every phone page. */
export function ChatCanvas({ children, background, editable = true }: ChatCanvasProps) {
  const layout = useChatLayout(editable);
  const { colors } = useTheme();
  const surface = useChatSurface();
  const { top } = useInsets();
  const statusBarFill = surface.enabled ? surface.fill(colors.surface) : "transparent";
  return (
    <View style={[styles.canvas, { backgroundColor: colors.surface }, layout.canvas]}>
      {background}
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        <Presentation name="Background" enabled={editable} data={{ hasBackground: surface.enabled }} />
      </View>
      <View style={[styles.statusBar, { height: top, backgroundColor: statusBarFill }]} pointerEvents="none" />
      <KeyboardSafeAreaView edges={["top", "right", "bottom", "left"]} style={styles.content}>
        {children}
      </KeyboardSafeAreaView>
    </View>
  );
}

const styles = StyleSheet.create({
  canvas: { flex: 1, overflow: "hidden" },
  statusBar: { position: "absolute", top: 0, left: 0, right: 0 },
  content: { flex: 1 },
});
