import { useLocalSearchParams } from "expo-router";
import { useWindowDimensions, View } from "react-native";
import { PreviewCanvas } from "@/skins/previews/PreviewCanvas";
import { previewScenes } from "@/skins/previews/scenes";
import { uiRuntime } from "@/slots/seam";

/** One scene of the app in the look that it wears, as large as the screen. */
export function UIStudioPreviewPage() {
  const parameters = useLocalSearchParams<{ scene?: string; state?: string }>();
  const { width, height } = useWindowDimensions();
  const scene = previewScenes.find(({ id }) => id === parameters.scene) ?? previewScenes[0]!;
  const state = scene.states?.find(({ id }) => id === parameters.state)?.id;
  return (
    <View style={{ flex: 1, pointerEvents: "none" }}>
      <PreviewCanvas runtime={uiRuntime} scene={scene.id} state={state} width={width} height={height} />
    </View>
  );
}
