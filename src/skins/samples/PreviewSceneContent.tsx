/*
 * Turns a scene and a state into the sample to draw, and attaches the capture's ref and layout
 * callback to the view that is to be pictured. A scene that is a key of slotSamples shows that
 * slot alone on a themed page; any other scene shows a whole page, which the state selects.
 */
import type { Ref } from "react";
import { StyleSheet, View, type HostInstance, type LayoutChangeEvent } from "react-native";
import { Presentation, useInsets, type PresentationSlotName } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import type { PreviewConversation } from "../previews/previewConversation";
import { ChatPage } from "./ChatPage";
import { PhoneConversationPage } from "./PhoneConversation";
import { PhoneListPage, PhoneMePage } from "./PhonePages";
import { ProductSamplePage } from "./ProductPages";
import { slotSamples, tallSlots, wideSlots } from "./SlotSamples";

/** Given to the view of which a picture is taken. */
export type PreviewCapture = {
  ref?: Ref<HostInstance>;
  onLayout?: (event: LayoutChangeEvent) => void;
  /** Called when a conversation has scrolled to its final position. */
  onPositioned?: () => void;
};

type PreviewSceneContentProps = {
  scene: string;
  state?: string;
  capture?: PreviewCapture;
  conversation?: PreviewConversation;
};

/** The sample page of a scene: a whole page of the app, or one slot on a page of its kind. */
export function PreviewSceneContent({ scene, state, capture, conversation }: PreviewSceneContentProps) {
  // Android may drop a plain layout view from the native tree; collapsable false keeps it there,
  // so the ref has a real view to point at.
  const target = { ref: capture?.ref, onLayout: capture?.onLayout, collapsable: false };
  // Checks own keys only, so a scene named like an inherited member, "toString" for one, is not
  // mistaken for a slot. This check is what backs the cast on the next line.
  const isSlot = Object.hasOwn(slotSamples, scene);
  if (isSlot) return <SlotPage slot={scene as PresentationSlotName} state={state} target={target} />;
  return (
    <View {...target} style={styles.page}>
      <WholePage state={state} conversation={conversation} onPositioned={capture?.onPositioned} />
    </View>
  );
}

type WholePageProps = { state?: string; conversation?: PreviewConversation; onPositioned?: () => void };

function WholePage({ state, conversation, onPositioned }: WholePageProps) {
  // An unknown or absent state ends at the chat page, the only one that receives the conversation
  // and onPositioned.
  switch (state) {
    case "phone-list":
      return <PhoneListPage />;
    case "phone-notification":
      return <PhoneListPage withBanner />;
    case "phone-conversation":
      return <PhoneConversationPage />;
    case "phone-stickers":
      return <PhoneConversationPage stickers />;
    case "phone-me":
      return <PhoneMePage />;
    case "product":
      return <ProductSamplePage />;
    case "product-overlay":
      return <ProductSamplePage withDialog />;
    default:
      return <ChatPage state={state} conversation={conversation} onPositioned={onPositioned} />;
  }
}

type SlotPageProps = { slot: PresentationSlotName; state?: string; target: object };

/**
 * The target goes on the inner view, so a picture of it leaves out the margin and the backdrop's
 * full extent.
 */
function SlotPage({ slot, state, target }: SlotPageProps) {
  const { colors } = useTheme();
  const insets = useInsets();
  const Sample = slotSamples[slot];
  const isTall = tallSlots.includes(slot);
  // Button gets 20 on the sides and on top, while PhoneList and Drawer get 0 because they reach
  // the edges. Background also drops the top inset and the backdrop, which would otherwise be
  // drawn twice.
  const margin = isTall || wideSlots.includes(slot) ? 0 : 20;
  return (
    <View
      style={[styles.page, { backgroundColor: colors.surface, paddingTop: slot === "Background" ? 0 : insets.top }]}
    >
      {slot !== "Background" && (
        <View style={StyleSheet.absoluteFill}>
          <Presentation name="Background" data={{}} />
        </View>
      )}
      <View {...target} style={[isTall && styles.page, { marginHorizontal: margin, marginTop: margin }]}>
        <Sample state={state} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, overflow: "hidden" } });
