import { useLocalSearchParams, useRouter } from "expo-router";
import { View } from "react-native";
import { Presentation } from "@/slots/seam";
import { StickerGrid } from "./StickerGrid";

export const phoneStickerPanelHeight = 300;

type PhoneStickerPanelProps = {
  visible: boolean;
  stickers: readonly { id: string }[];
  disabled: boolean;
  onSend: (stickerId: string) => void;
  /** Opens the page that manages the stickers. By default, the one of the current phone conversation. */
  onManage?: () => void;
};

/** The user's own stickers under a phone's composer. */
export function PhoneStickerPanel({ visible, stickers, disabled, onSend, onManage }: PhoneStickerPanelProps) {
  const router = useRouter();
  const { being_id } = useLocalSearchParams<{ being_id?: string }>();
  if (!visible) return null;
  const manage = () => router.navigate({ pathname: "/phone/chat/stickers", params: { being_id } });
  const content = (
    <StickerGrid uiEditable stickers={stickers} disabled={disabled} onSelect={onSend} onAdd={onManage ?? manage} />
  );
  return (
    <View style={{ height: phoneStickerPanelHeight }}>
      <Presentation name="PhonePanel" data={{ kind: "stickers", pagination: [], pageLabel: "", content }} />
    </View>
  );
}
