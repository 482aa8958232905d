/*
 * Shows a bottom sheet in one of two layouts over a page that logs what the sheet reports. The
 * sheet's callbacks append words to the log, and the page normally answers a close request by
 * clearing the visible flag. Buttons on the page open the sheet again, or open it and close it
 * right away to exercise an interrupted entrance.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { ProductPresentationScope } from "@/slots/seam";
import { PrimaryButton, ProductButton, ProductOption, ProductPage, ProductText, ProductTextField } from "@/ui/kit";
import { ProductBottomSheet } from "@/ui/sheets";

const models = [
  "Aster 4.1",
  "青鸾 Pro",
  "Meridian Large Thinking",
  "Aster mini",
  "Lumen 2",
  "青鸾 Lite",
  "Meridian Small",
];

/** Sheets: `?sheet=content|long|workspace`. With `&stubborn=1`, the page doesn't close the sheet when it should. */
export default function Sheets() {
  // Any non-empty `stubborn` turns it on. A `sheet` value other than "workspace" gives the content
  // layout, and only "long" lengthens its list.
  const { sheet = "content", stubborn } = useLocalSearchParams<{ sheet?: string; stubborn?: string }>();
  const [visible, setVisible] = useState(true);
  const [log, setLog] = useState<string[]>([]);
  const [model, setModel] = useState("Aster 4.1");
  // Appends through the updater form, so events that arrive before the next render are all kept.
  // The log is never cleared, so it runs on across openings.
  const note = (event: string) => setLog((events) => [...events, event]);
  // Long means 14 options, the seven names and then each with " (preview)"; the suffix keeps the
  // React keys distinct. Otherwise the first four are shown.
  const shown = sheet === "long" ? [...models, ...models.map((name) => `${name} (preview)`)] : models.slice(0, 4);
  // Shared by both layouts, so they log and close alike.
  const events = {
    visible,
    panelClassName: "rounded-t-3xl bg-ostrel-surface-raised shadow-xl",
    onClose: () => {
      // Logged before the check below, so a refused request still shows up in the log.
      note("close");
      // Only the sheet's own close request is refused. The buttons inside the sheet clear the flag
      // directly and still close it.
      if (!stubborn) setVisible(false);
    },
    onEntered: () => note("entered"),
    onDismiss: () => note("dismissed"),
  };
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="gap-3 px-5 py-6">
        <ProductText role="title">The page behind</ProductText>
        <ProductText testID="log" tone="secondary">
          {log.join(" ")}
        </ProductText>
        <ProductButton label="Open" action={{ onPress: () => setVisible(true) }} />
        <ProductButton
          label="Open and close at once"
          variant="secondary"
          action={{
            onPress: () => {
              setVisible(true);
              // Put off to a microtask because React batches updates made in one handler: side by
              // side, the two calls would simply end as false and the opening would be lost.
              queueMicrotask(() => setVisible(false));
            },
          }}
        />
      </ProductPage>
      {sheet === "workspace" ? (
        <ProductBottomSheet {...events} layout="workspace" height={380}>
          <View className="flex-1 gap-4 px-5 pb-5">
            <ProductText role="title">Remember this about me</ProductText>
            <ProductTextField
              label="Memory"
              defaultValue="I drink my coffee without milk."
              // The browser focuses the field before the sheet has come in; a phone doesn't.
              onFocus={() => log.includes("entered") && void scriptedKeyboard.show(290)}
              onBlur={() => void scriptedKeyboard.hide()}
            />
            <PrimaryButton label="Keep it" onPress={() => setVisible(false)} />
          </View>
        </ProductBottomSheet>
      ) : (
        <ProductBottomSheet
          {...events}
          layout="content"
          header={
            <View className="px-5 pb-3">
              <ProductText role="title">Which model should Mira think with?</ProductText>
            </View>
          }
          contentContainerClassName="gap-2 px-5 pb-4"
          footer={
            <View className="px-5 pb-5 pt-3">
              <PrimaryButton label="Use this model" onPress={() => setVisible(false)} />
            </View>
          }
        >
          {shown.map((name) => (
            <ProductOption
              key={name}
              label={name}
              selected={model === name}
              action={{ onPress: () => setModel(name) }}
            />
          ))}
        </ProductBottomSheet>
      )}
    </ProductPresentationScope>
  );
}
