import { createUIRuntime, type UIArtifact } from "@ostrel/loom-ui";
import { useLocalSearchParams } from "expo-router";
import { useEffect, useState } from "react";
import { useWindowDimensions, View } from "react-native";
import { changeLanguage } from "@/core/i18n";
import { PreviewCanvas } from "@/features/skins/previews/PreviewCanvas";
import { previewScenes, skinPreviewPages } from "@/features/skins/previews/scenes";
import { runtimeOptions } from "@/presentation/runtime";

declare global {
  /** A compiled skin, handed over by the script that takes the pictures. */
  var skinToShow: UIArtifact | undefined;
  /** What that script can ask for. */
  var samplePages: { id: string; scene: string; state?: string }[];
}
globalThis.samplePages = skinPreviewPages(previewScenes);

const insets = { top: 0, right: 0, bottom: 0, left: 0 };

/** One sample page in a skin, as the app's previews draw it: "?scene=root&state=drawer&language=zh-CN". */
export default function SampleInSkin() {
  const { scene, state, language, card } = useLocalSearchParams<Record<string, string>>();
  const window = useWindowDimensions();
  const [runtime] = useState(() => createUIRuntime(runtimeOptions));
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const prepare = async () => {
      await changeLanguage(language === "zh-CN" ? language : "en");
      if (globalThis.skinToShow) await runtime.receive(globalThis.skinToShow);
      setReady(true);
    };
    void prepare();
  }, [runtime, language]);
  return (
    <View testID={isReady ? "sample" : undefined} style={{ flex: 1 }}>
      {isReady && (
        <PreviewCanvas
          runtime={runtime}
          scene={scene}
          state={state}
          card={card !== undefined}
          width={window.width}
          height={window.height}
          safeArea={insets}
        />
      )}
    </View>
  );
}
