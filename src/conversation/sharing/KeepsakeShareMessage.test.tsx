/*
 * Renders one user message inside the theme, font size and chat surface providers, with the
 * surface enabled at the ready-made transparency, and checks that the bubble's fill is the plain
 * user colour at an alpha of 0.65.
 */
import { create } from "@bufbuild/protobuf";
import { render, screen } from "@testing-library/react-native";
import { StyleSheet, type ViewStyle } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { ChatFontSizeProvider } from "@/conversation/messages";
import { KeepsakeMaterialSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import { themeColors, ThemeProvider, withAlpha } from "@/slots/theme";
import { ChatSurfaceProvider, readyMadeSurfaceTransparency } from "@/ui/surface";
import { KeepsakeShareMessage } from "./KeepsakeShareMessage";

const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

test("on a shared picture, too, bubbles stand out from a ready-made character's background", async () => {
  // With no reference set, the message is treated as one from a phone conversation, not from a
  // chat.
  const material = create(KeepsakeMaterialSchema, { role: "user", text: "hello", actorName: "Ada" });
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider>
        <ChatFontSizeProvider>
          <ChatSurfaceProvider enabled transparency={readyMadeSurfaceTransparency}>
            <KeepsakeShareMessage material={material} skin="" avatar={null} images={null} />
          </ChatSurfaceProvider>
        </ChatFontSizeProvider>
      </ThemeProvider>
    </SafeAreaProvider>,
  );
  // The fill sits on a view around the text, so the walk collects the background of each ancestor
  // up to the root. Ancestors without one add undefined, which toContain passes over.
  const fills: unknown[] = [];
  for (let view = screen.getByText("hello").parent; view; view = view.parent) {
    fills.push(StyleSheet.flatten<ViewStyle>(view.props.style)?.backgroundColor);
  }
  expect(fills).toContain(withAlpha(themeColors.light.plainBubble.user, 0.65));
});
