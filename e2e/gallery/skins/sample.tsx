import { createUIRuntime, type UIArtifact } from "@ostrel/loom-ui";
import { useEffect, useState } from "react";
import { useWindowDimensions, View } from "react-native";
import { changeLanguage } from "@/core/i18n";
import { clientCompiler } from "@/skins/compiler";
import { PreviewCanvas } from "@/skins/previews/PreviewCanvas";
import { previewScenes, skinPreviewPages } from "@/skins/previews/scenes";
import { chatDefinition, runtimeOptions } from "@/slots/runtime";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";

type Sample = { scene: string; state?: string; language: "zh-CN" | "en"; card?: boolean; builtinCustom?: boolean };

declare global {
  /** A compiled skin, handed over by the script that takes the pictures. */
  var skinToShow: UIArtifact | undefined;
  /** The pages that the script can ask for. `showSample` resolves once the page is on the screen. */
  var samplePages: { id: string; scene: string; state?: string }[];
  var showSample: (sample: Sample) => Promise<void>;
  /** Compiles the built-in look as if it were a user's copy. */
  var compileBuiltinLook: () => Promise<UIArtifact>;
}
globalThis.samplePages = skinPreviewPages(previewScenes);
globalThis.compileBuiltinLook = async () => {
  const capabilities = runtimeOptions.capabilities();
  const input = { definition: chatDefinition, surface: "chat", project: presentationSource, capabilities };
  const { artifact, diagnostics } = await clientCompiler.compileClientProject(input, runtimeOptions.digest);
  if (!artifact) throw new Error(JSON.stringify(diagnostics));
  return artifact;
};

const insets = { top: 0, right: 0, bottom: 0, left: 0 };

const drawn = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));

/** A sample page in a skin, as the app's previews draw it. */
export default function SampleInSkin() {
  const window = useWindowDimensions();
  const [runtime] = useState(() => createUIRuntime(runtimeOptions));
  const [sample, setSample] = useState<Sample>();
  useEffect(() => {
    globalThis.showSample = async (next) => {
      await changeLanguage(next.language);
      setSample(next);
      await drawn();
      await Promise.all(Array.from(document.images, (image) => image.decode().catch(() => undefined)));
      await drawn();
    };
    const start = async () => {
      if (globalThis.skinToShow) await runtime.receive(globalThis.skinToShow);
      await globalThis.showSample({ scene: "root", language: "en" });
    };
    void start();
  }, [runtime]);
  return (
    <View testID={sample && "sample"} style={{ flex: 1 }}>
      {sample && (
        <PreviewCanvas
          key={JSON.stringify(sample)}
          runtime={runtime}
          {...sample}
          width={window.width}
          height={window.height}
          safeArea={insets}
        />
      )}
    </View>
  );
}
