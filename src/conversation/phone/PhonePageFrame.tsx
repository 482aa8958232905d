import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useChatLayout } from "@/slots/seam";
import { ChatCanvas } from "@/ui/surface";

type PhonePageFrameProps = {
  children: ReactNode;
  header?: ReactNode;
  tabs?: ReactNode;
  background?: ReactNode;
  /** Above everything else of the page. */
  overlay?: ReactNode;
};

/** How the pages of the phone are laid out: a header, the content and the tabs, on the chat's canvas. */
export function PhonePageFrame({ children, header, tabs, background, overlay }: PhonePageFrameProps) {
  const layout = useChatLayout();
  return (
    <ChatCanvas background={background}>
      <View style={[styles.fill, layout.screen]}>
        {header && <View style={layout.header}>{header}</View>}
        <View style={[styles.content, layout.conversation]}>{children}</View>
        {tabs}
      </View>
      {overlay}
    </ChatCanvas>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, content: { flex: 1, minHeight: 0 } });
