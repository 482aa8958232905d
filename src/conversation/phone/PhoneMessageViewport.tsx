import type { RefObject } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Presentation, useChatLayout } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { MessageViewport, type MessageViewportProps, type MessageWindow, type ViewportActions } from "../viewport";

/** Above and below the messages, unless the skin has a margin of its own. */
export const PHONE_LIST_MARGIN = 10;

const LATEST = { kind: "latest" } as const;

type PhoneMessageViewportProps<Item> = MessageWindow<Item> &
  Pick<MessageViewportProps<Item>, "renderItem" | "onPosition" | "onUserScrollStart" | "ListFooterComponent"> & {
    /** True once the first rows have been read from the database. */
    ready: boolean;
    actionsRef: RefObject<ViewportActions | null>;
  };

/** The messages of one of the phone's conversations. It always opens at the newest. */
export function PhoneMessageViewport<Item>({ ready, ...list }: PhoneMessageViewportProps<Item>) {
  const { data, history, actionsRef } = list;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { enabled: hasBackground, fill } = useChatSurface();
  const layout = useChatLayout();
  const loadEarlier = () => {
    actionsRef.current?.hold();
    history?.loadOlder();
  };
  return (
    <View style={[styles.fill, layout.messageArea]}>
      <MessageViewport
        {...list}
        initialIntent={LATEST}
        initialReady={ready}
        waitForInitialPosition={data.length > 1}
        contentContainerStyle={[styles.list, layout.listContent]}
        ListHeaderComponent={
          history?.hasOlder ? (
            <Pressable
              accessibilityRole="button"
              onPress={loadEarlier}
              className="min-h-11 items-center justify-center active:opacity-65"
            >
              <Text className="font-geist text-[12px]/[18px] text-ostrel-muted">{t("chat.search.loadEarlier")}</Text>
            </Pressable>
          ) : null
        }
        ListEmptyComponent={
          <Presentation
            name="Notice"
            data={{ kind: "empty", text: t("phone.startChat"), fill: fill(colors.soft), hasBackground }}
          />
        }
        renderReturnToLatest={(onPress) => (
          <Presentation name="ReturnToLatest" data={{ follow: { label: t("chat.returnToLatest"), onPress } }} />
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, list: { paddingVertical: PHONE_LIST_MARGIN } });
