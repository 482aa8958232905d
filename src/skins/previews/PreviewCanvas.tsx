import type { UIRuntime } from "@ostrel/loom-ui";
import { useWindowDimensions, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext, useSafeAreaInsets } from "react-native-safe-area-context";
import { MessagePresentation, useChatFontSize } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import {
  BuiltinPreviewContext,
  BundledPreviewContext,
  Presentation,
  PresentationIcon,
  PresentationScope,
  PreviewSafeAreaInsetsContext,
  type Insets,
  type PresentationPageKind,
  type PreviewPresetModule,
} from "@/slots/seam";
import { contentHeight, useTheme } from "@/slots/theme";
import { PreviewSceneContent, type PreviewCapture } from "../samples/PreviewSceneContent";
import type { PreviewConversation } from "./previewConversation";
import { previewViewports } from "./scenes";

type PreviewCanvasProps = {
  runtime: UIRuntime;
  scene?: string;
  state?: string;
  width: number;
  height: number;
  capture?: PreviewCapture;
  /** Draws the built-in look, for a skin that is an unchanged copy of it. */
  builtinCustom?: boolean;
  conversation?: PreviewConversation;
  /** Two bubbles in place of a page. */
  card?: boolean;
  safeArea?: Insets;
  bundledPreset?: PreviewPresetModule;
};

const noInsets: Insets = { top: 0, right: 0, bottom: 0, left: 0 };

/** Draws one sample page as a device of the given size would show it in the runtime's skin. Nothing in it can be touched. */
export function PreviewCanvas(props: PreviewCanvasProps) {
  const { runtime, scene = "root", state, width, height, capture, conversation } = props;
  const insets = useCanvasInsets(props);
  const isCard = props.card || (scene === "root" && state === "overview");
  const size = isCard ? contentHeight : undefined;
  return (
    <BundledPreviewContext.Provider value={props.bundledPreset}>
      <PreviewSafeAreaInsetsContext.Provider value={isCard ? noInsets : insets}>
        <SafeAreaInsetsContext.Provider value={isCard ? noInsets : insets}>
          <View pointerEvents="none" style={size ?? styles.fill}>
            <BuiltinPreviewContext.Provider value={props.builtinCustom ?? false}>
              <PresentationScope
                runtime={runtime}
                pageKind={pageKindOf(scene, state)}
                width={width}
                height={height}
                systemBars={false}
                style={size}
              >
                {isCard ? (
                  <PreviewBubblePair capture={capture} />
                ) : (
                  <PreviewSceneContent
                    scene={scene}
                    state={state}
                    capture={capture}
                    conversation={scene === "root" && !state ? conversation : undefined}
                  />
                )}
              </PresentationScope>
            </BuiltinPreviewContext.Provider>
          </View>
        </SafeAreaInsetsContext.Provider>
      </PreviewSafeAreaInsetsContext.Provider>
    </BundledPreviewContext.Provider>
  );
}

/** The requested insets or, without any, those of a known device with this size. Otherwise this device's own. */
function useCanvasInsets({ width, height, safeArea }: PreviewCanvasProps): Insets {
  const window = useWindowDimensions();
  const device = useSafeAreaInsets();
  if (safeArea) return safeArea;
  const isOwnSize = width === Math.round(window.width) && height === Math.round(window.height);
  const known = Object.values(previewViewports).find((one) => one.width === width && one.height === height);
  return (!isOwnSize && known?.safeArea) || device;
}

const productSlots = ["NavigationBar", "Surface", "ListRow", "Button", "Field", "Option", "Switch"];

function pageKindOf(scene: string, state = ""): PresentationPageKind {
  if (state === "product" || state === "product-overlay" || productSlots.includes(scene)) return "product";
  if (scene === "MessageBanner") return "notification";
  if (["PhoneProfile", "PhoneAccount", "PhoneModeSwitch"].includes(scene) || state === "phone-me") return "phone-me";
  if (["PhoneList", "PhoneHeader", "PhoneTabBar"].includes(scene)) return "phone-list";
  if (state === "phone-list" || state === "phone-notification") return "phone-list";
  if (scene.startsWith("Phone") || state === "phone-conversation" || state === "phone-stickers") {
    return "phone-conversation";
  }
  return "chat";
}

/** The look in small: one bubble of the user's and one of a being's. */
function PreviewBubblePair({ capture }: { capture?: PreviewCapture }) {
  const { t } = useTranslation();
  const { level } = useChatFontSize();
  const { colors } = useTheme();
  const texts = { user: t("bubbleAppearance.previewUser"), assistant: t("bubbleAppearance.previewBeing") };
  return (
    <View
      ref={capture?.ref}
      onLayout={capture?.onLayout}
      collapsable={false}
      testID="ui-studio-preview-capture"
      style={{ overflow: "hidden", backgroundColor: colors.surface }}
    >
      <View style={StyleSheet.absoluteFill}>
        <Presentation name="Background" data={{}} />
      </View>
      <View style={{ gap: 12, padding: 16 }}>
        {(["user", "assistant"] as const).map((role) => (
          <MessagePresentation
            key={role}
            spacing={0}
            fontSizeLevel={level}
            data={{
              role,
              text: texts[role],
              compact: false,
              showAvatar: false,
              sender: { name: "", modelName: "" },
              actionItems: [],
              Icon: PresentationIcon,
              timeText: "",
            }}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
