/*
 * Opens a text editing sheet over an ordinary page, filled with a sample message. Each change of
 * the draft asks the scripted keyboard to appear at a height of 300, so the sheet has to make room
 * for it. Confirmed texts are shown on the page behind.
 */
import { useState } from "react";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { ProductPresentationScope } from "@/slots/seam";
import { TextEditBottomSheet } from "@/ui/input";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";
import { ProductPage, ProductText } from "@/ui/kit";
import { messages } from "../../fixtures-data/people";

/** A longer text is edited in a sheet above the keyboard. */
export default function Editor() {
  const [visible, setVisible] = useState(true);
  // Confirmations are appended rather than replaced, so a second one shows up as "first | second".
  // Confirming doesn't touch `visible`; only `onClose` hides the sheet, and nothing on this page
  // opens it again.
  const [confirmed, setConfirmed] = useState<string[]>([]);
  return (
    <KeyboardAvoidingLayout>
      <ProductPresentationScope>
        <ProductPage scroll contentClassName="px-5 py-6">
          <ProductText role="title">The page behind</ProductText>
          <ProductText testID="confirmed">{confirmed.join(" | ")}</ProductText>
        </ProductPage>
        <TextEditBottomSheet
          visible={visible}
          value={messages[1].text}
          title="Edit message"
          contentLabel="Message"
          confirmLabel="Save"
          onDraftChange={() => void scriptedKeyboard.show(300)}
          onClose={() => setVisible(false)}
          onConfirm={(text) => setConfirmed((before) => [...before, text])}
        />
      </ProductPresentationScope>
    </KeyboardAvoidingLayout>
  );
}
