import { UI_PROTOCOL_VERSION, type UICapabilities, type UIRuntimeOptions } from "@ostrel/loom-ui";
import * as blur from "expo-blur";
import { isLoaded } from "expo-font";
import * as svg from "react-native-svg";
import { sha256 } from "@/platform/crypto";
import { device } from "@/platform/device";
import { updates } from "@/platform/updates";
import { useTheme } from "../theme";
import { Text } from "../theme/Text";
import { canCaptureScreen, canRenderPreview, captureScreen } from "./capture";
import { chatDefinition } from "./chatDefinition";
import { presentationFonts } from "./fonts";
import { PresentationImage } from "./PresentationImage";
import { resolveSkinAsset } from "./skinAssets";
import { styleProperties } from "./styleProperties";

/** The scheme that the user has chosen for the app, which can differ from the system's. */
const useAppColorScheme = () => useTheme().resolvedTheme;

// This object inherits React Native's members. Copying them, or importing them all, would load hundreds of files.
// eslint-disable-next-line @typescript-eslint/no-require-imports
const reactNative: object = Object.create(require("react-native") as object, {
  Image: { value: PresentationImage, enumerable: true },
  // The app's own `Text` limits the system's font size. Without that, the largest sizes wouldn't fit a skin's fixed
  // shapes.
  Text: { value: Text, enumerable: true },
  useColorScheme: { value: useAppColorScheme, enumerable: true },
});

const modules = { "react-native": reactNative, "react-native-svg": svg, "expo-blur": blur };

const capabilities = (): UICapabilities => ({
  protocolVersion: UI_PROTOCOL_VERSION,
  definitionId: chatDefinition.id,
  definitionVersion: chatDefinition.version,
  platform: device.platform,
  runtimeVersion: updates.runtimeVersion ?? "",
  nativeVersion: device.appVersion ?? "",
  components: ["View", "Text", ...Object.keys(chatDefinition.components)],
  fonts: Object.keys(presentationFonts).filter(isLoaded),
  styles: styleProperties,
  modules: ["react", ...Object.keys(modules)],
  screenshot: canCaptureScreen(),
  preview: canRenderPreview(),
});

/** What every runtime of the app is made from. */
export const runtimeOptions: UIRuntimeOptions = {
  definition: chatDefinition,
  modules,
  capabilities,
  digest: (text) => sha256(new TextEncoder().encode(text)),
  resolveAsset: resolveSkinAsset,
  captureScreen,
};
