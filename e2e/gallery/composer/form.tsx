/*
 * Shows a page whose text field sits at the lower end, with a button that mounts and unmounts a
 * chat keyboard layout in the middle. The field stays mounted through both changes, so one can see
 * how the page treats the keyboard before, during and after the chat.
 */
import { useState } from "react";
import { View } from "react-native";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { ProductPresentationScope } from "@/slots/seam";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";
import { ProductButton, ProductPage, ProductText, ProductTextField } from "@/ui/kit";
import { DrawnKeyboard } from "../../fixtures-data/composer";

/** An ordinary page with a field at its end. A conversation on it can take over the keyboard, and give it back. */
export default function Form() {
  const [inChat, setInChat] = useState(false);
  // The drawn keyboard is a sibling of the avoiding layout, not its child, so nothing the layout
  // does to its content moves the keyboard.
  return (
    <View style={{ flex: 1 }}>
      <KeyboardAvoidingLayout>
        <ProductPresentationScope>
          <ProductPage>
            <View testID="page" className="flex-1 justify-between px-5 py-6">
              <View className="gap-3">
                <ProductText role="title">What should Mira know?</ProductText>
                <ProductButton
                  variant="secondary"
                  label={inChat ? "Leave the chat" : "Enter a chat"}
                  action={{ onPress: () => setInChat(!inChat) }}
                />
              </View>
              {inChat && <ChatKeyboardLayout composer={null} />}
              <ProductTextField label="Your answer" placeholder="Anything at all" />
            </View>
          </ProductPage>
        </ProductPresentationScope>
      </KeyboardAvoidingLayout>
      <DrawnKeyboard />
    </View>
  );
}
