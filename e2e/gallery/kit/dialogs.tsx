/*
 * Opens a confirm dialog over a plain page, with the case picked by a query parameter. The chosen
 * entry of the table supplies the texts and variants, while the page itself owns visibility and
 * both answers. Cancelling and confirming run the same function, so the page behind shows only
 * that the dialog was answered, not how.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { ProductPresentationScope } from "@/slots/seam";
import { ProductPage, ProductText, ProductTextField } from "@/ui/kit";
import { ConfirmDialog, type ConfirmDialogProps } from "@/ui/sheets";

/**
 * The three omitted props come from the page. They are also passed after the spread there, so an
 * entry could not override them.
 */
type Dialog = Omit<ConfirmDialogProps, "visible" | "onCancel" | "onConfirm">;

const dialogs: Record<string, Dialog> = {
  plain: { title: "Regenerate this reply?", message: "The one you see now will be gone." },
  destructive: {
    title: "删除与林屿的对话？",
    message: "对话会从你的所有设备上消失，林屿仍然记得你们说过的话。",
    variant: "destructive",
    confirmLabel: "删除",
    cancelLabel: "取消",
    checkbox: { label: "同时删除图片和语音", checked: true, onChange: () => undefined },
  },
  busy: {
    title: "Delete your account?",
    message: "Your beings, your chats and everything they remember will be gone.",
    variant: "destructive",
    confirmLabel: "Deleting your account…",
    confirmDisabled: true,
    cancelDisabled: true,
  },
  choice: {
    title: "Leave without saving?",
    message: "You changed how Mira speaks.",
    confirmLabel: "Save and leave",
    secondaryLabel: "Discard changes",
    // Does nothing itself, so pressing this button leaves the page's visible state as it was.
    onSecondary: () => undefined,
    secondaryVariant: "destructive",
    cancelLabel: "Keep editing",
    showClose: true,
  },
  tall: {
    title: "A few words before you start",
    message: Array.from(
      { length: 9 },
      () => "A being remembers what you tell it, and you can read and change all of it.",
    ).join("\n\n"),
    children: (
      <View className="mt-4">
        <ProductTextField label="Your name" placeholder="What should it call you?" />
      </View>
    ),
  },
};

/** The confirm dialog: `?dialog=plain|destructive|busy|choice|tall`. */
export default function Dialogs() {
  // An unknown name falls back to a dialog with that name as its title: `?dialog=foo` asks "foo"
  // with no message.
  const { dialog = "plain" } = useLocalSearchParams<{ dialog?: string }>();
  // Starts open, and nothing sets it back to true, so seeing the dialog again takes a fresh mount.
  const [visible, setVisible] = useState(true);
  const close = () => setVisible(false);
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="px-5 py-6">
        <ProductText role="title">The page behind</ProductText>
        <ProductText tone="secondary">{visible ? "Asking" : "Answered"}</ProductText>
      </ProductPage>
      <ConfirmDialog {...(dialogs[dialog] ?? { title: dialog })} visible={visible} onCancel={close} onConfirm={close} />
    </ProductPresentationScope>
  );
}
