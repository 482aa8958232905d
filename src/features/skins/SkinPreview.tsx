import type { UIRuntime } from "@ostrel/loom-ui";
import { useEffect, useState } from "react";
import { ActivityIndicator, useWindowDimensions, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { registerPreviewRuntime } from "@/core/logs/previewErrorReporting";
import { createSkinPreviewRuntime } from "@/skins/builds/compileSkin";
import { PreviewBoundary } from "@/skins/previews/PreviewBoundary";
import { PreviewCanvas } from "@/skins/previews/PreviewCanvas";
import type { PreviewConversation } from "@/skins/previews/previewConversation";
import type { PreviewViewport } from "@/skins/previews/scenes";
import type { PreviewPresetModule } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

type SkinPreviewProps = {
  skinId: string;
  /** The stored project; without it the built-in look is shown. */
  source?: string;
  /** "root" for a whole page, or the name of a slot. */
  scene?: string;
  state?: string;
  height?: number;
  /** Height of a card until it is drawn. */
  placeholderHeight?: number;
  builtinCustom?: boolean;
  conversation?: PreviewConversation;
  /** Shows two message bubbles in the width of the box. */
  card?: boolean;
  /** The device to imitate; this one when absent. */
  viewport?: PreviewViewport;
  bundledPreset?: PreviewPresetModule;
};

type Runtime = { runtime?: UIRuntime; failure?: "incompatible" | "previewFailed" };

/** A small live preview of a skin. It has its own runtime and ignores touches. */
export function SkinPreview(props: SkinPreviewProps) {
  const { skinId, scene = "Message", state, height = 200, card = false, viewport, bundledPreset } = props;
  const { colors } = useTheme();
  const { t } = useTranslation();
  const window = useWindowDimensions();
  const [width, setWidth] = useState(0);
  const [{ runtime, failure }, fail] = usePreviewRuntime(skinId, props.source, bundledPreset);
  const isReady = runtime !== undefined && width > 0 && !failure;
  const canvas = { runtime: runtime!, bundledPreset, builtinCustom: props.builtinCustom };
  const page = viewport ?? window;
  const scale = Math.min(width / page.width, scene === "root" ? height / page.height : Infinity);

  return (
    <View
      pointerEvents="none"
      aria-hidden={isReady}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={{
        height: card && isReady ? undefined : card ? (props.placeholderHeight ?? height) : height,
        borderRadius: 12,
        overflow: "hidden",
        justifyContent: isReady ? undefined : "center",
        backgroundColor: isReady ? undefined : colors.soft,
      }}
    >
      {failure ? (
        <ProductText role="caption" tone="secondary" style={{ textAlign: "center" }}>
          {t(`skinStudio.${failure}`)}
        </ProductText>
      ) : !isReady ? (
        <ActivityIndicator color={colors.muted} />
      ) : (
        <PreviewBoundary onError={fail}>
          {card ? (
            <PreviewCanvas {...canvas} scene="root" width={width} height={height} card />
          ) : (
            <View
              style={{
                width: page.width,
                height: page.height,
                transformOrigin: "top left",
                transform: [{ translateX: (width - page.width * scale) / 2 }, { scale }],
              }}
            >
              <PreviewCanvas
                {...canvas}
                scene={scene}
                state={state}
                width={page.width}
                height={page.height}
                safeArea={viewport?.safeArea}
                conversation={props.conversation}
              />
            </View>
          )}
        </PreviewBoundary>
      )}
    </View>
  );
}

/** Creates a runtime for the shown skin, and resets it when the preview goes away. */
function usePreviewRuntime(skinId: string, source?: string, bundledPreset?: PreviewPresetModule) {
  const [state, setState] = useState<Runtime>({});
  useEffect(() => {
    setState({});
    const controller = new AbortController();
    const { signal } = controller;
    let leave = () => undefined as void;
    createSkinPreviewRuntime(skinId, bundledPreset ? undefined : source, signal).then(
      ({ runtime, artifact }) => {
        if (signal.aborted) return runtime.reset();
        registerPreviewRuntime(runtime);
        // If the skin breaks, its runtime falls back to the built-in look. Shows a failure instead, so that nobody
        // takes that look for the skin.
        const stop = runtime.subscribe(() => {
          if (runtime.getState("chat")?.result?.phase === "rolled_back") setState({ failure: "previewFailed" });
        });
        leave = () => {
          stop();
          runtime.reset();
        };
        const isIncompatible = source && !bundledPreset && !artifact;
        setState(isIncompatible ? { failure: "incompatible" } : { runtime });
      },
      () => {
        if (!signal.aborted) setState({ failure: "previewFailed" });
      },
    );
    return () => {
      controller.abort();
      leave();
    };
  }, [skinId, source, bundledPreset]);
  return [state, () => setState({ failure: "previewFailed" })] as const;
}
