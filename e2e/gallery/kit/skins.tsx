/*
 * Feeds handwritten skin sources to the UI runtime and shows one notice drawn under them. A button
 * builds a skin and hands it over, the runtime's state for "chat" appears as text, and versions
 * that were rolled back are counted.
 */
import { handMadeSkin } from "@ostrel/loom-ui/testing";
import { useRef, useState, useSyncExternalStore } from "react";
import { Pressable, Text, View } from "react-native";
import { runtimeOptions } from "@/slots/runtime";
import { Presentation, PresentationScope, uiRuntime } from "@/slots/seam";

/**
 * Sources are CommonJS modules in strings. With the working one, the notice below reads "Skinned:
 * Nothing here yet" in the theme's ink.
 */
const SKINS = {
  good: `
    const { jsx } = require("react/jsx-runtime");
    const { Text } = require("react-native");
    exports.theme = () => ({ colors: { ink: "#0050c8" } });
    exports.Notice = (ui) => jsx(Text, { style: { color: ui.colors.ink }, children: "Skinned: " + ui.text });
  `,
  failing: `exports.Notice = () => { throw new Error("no paint"); }`,
};

/** A page that wears handwritten skins: one that works and one that fails while it draws. A lock holds both off. */
export default function Skins() {
  // The lock is set and released with this same object, so it has to survive renders.
  const owner = useRef({});
  const [locked, setLocked] = useState(false);
  const [reports, setReports] = useState<string[]>([]);
  // Its result is unused; the subscription is what rerenders the page so that the state read next
  // is current.
  useSyncExternalStore(uiRuntime.subscribe, uiRuntime.getSnapshot);
  const state = uiRuntime.getState("chat");

  async function wear(source: string) {
    const skin = await handMadeSkin(runtimeOptions, { "index.tsx": source });
    // Subscribed before the skin is handed over, so a quick rollback isn't missed. The set keeps a
    // version from counting twice when the listener runs repeatedly.
    const stop = uiRuntime.subscribe(() => {
      const result = uiRuntime.getState("chat")?.result;
      if (result?.phase === "rolled_back") setReports((known) => [...new Set([...known, result.version])]);
    });
    await uiRuntime.receive(skin);
    // Listens for one more second after delivery; later rollbacks are not counted.
    setTimeout(stop, 1_000);
  }
  function toggleLock() {
    uiRuntime.setInteractionLock(owner.current, !locked);
    setLocked(!locked);
  }

  const buttons = { Good: () => wear(SKINS.good), Failing: () => wear(SKINS.failing), Lock: toggleLock };
  return (
    <View style={{ flex: 1, gap: 16, padding: 24 }}>
      {Object.entries(buttons).map(([name, onPress]) => (
        <Pressable key={name} accessibilityRole="button" onPress={() => void onPress()}>
          <Text>{name}</Text>
        </Pressable>
      ))}
      <Text testID="state">{`${state?.result?.phase ?? "built-in"}, ${reports.length} reports`}</Text>
      <View testID="page" style={{ flex: 1 }}>
        <PresentationScope>
          <Presentation
            name="Notice"
            data={{ kind: "empty", text: "Nothing here yet", fill: "#eeeeee", hasBackground: false }}
          />
        </PresentationScope>
      </View>
    </View>
  );
}
