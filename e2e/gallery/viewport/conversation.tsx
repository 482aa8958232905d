import { useLocalSearchParams } from "expo-router";
import { useEffect, useMemo, useRef, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { MessageViewport, type ViewportActions, type ViewportIntent } from "@/conversation/viewport";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { useTheme } from "@/slots/theme";
import { Text } from "@/slots/theme/Text";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";
import { keyOf, linesBetween, renderLine, type Line } from "../../fixtures-data/longChat";

const PAGE = 30;
const NEWEST = 1000;
const OLDEST = NEWEST - 5 * PAGE;
const REPLY = linesBetween(7, 12)
  .map(({ text }) => text)
  .join(" ")
  .split(" ");

globalThis.keyboard = scriptedKeyboard;

/**
 * A chat that plays a script: a reply that streams in, older pages that load above, jumps and the way back.
 * `?at=line-980` opens it at that message.
 */
export default function Conversation() {
  const { colors } = useTheme();
  const { at } = useLocalSearchParams<{ at?: string }>();
  const initialIntent = useMemo((): ViewportIntent | undefined => {
    return at ? { kind: "message", key: at, alignment: 0.32 } : undefined;
  }, [at]);
  const actions = useRef<ViewportActions>(null);
  const [oldest, setOldest] = useState(NEWEST - PAGE);
  const [sent, setSent] = useState(0);
  const [replyWords, setReplyWords] = useState(0);
  const streaming = replyWords > 0 && replyWords < REPLY.length;

  useEffect(() => {
    if (!streaming) return;
    const timer = setTimeout(() => setReplyWords((count) => Math.min(count + 3, REPLY.length)), 25);
    return () => clearTimeout(timer);
  }, [streaming, replyWords]);

  const stored = useMemo(() => linesBetween(oldest, NEWEST + sent), [oldest, sent]);
  const data = useMemo((): Line[] => {
    const reply = { key: "reply", mine: false, text: REPLY.slice(0, replyWords).join(" ") };
    return replyWords ? [...stored, reply] : stored;
  }, [stored, replyWords]);
  const hasOlder = oldest > OLDEST;
  const history = useMemo(
    () => ({ hasOlder, loadOlder: () => setTimeout(() => setOldest((line) => Math.max(OLDEST, line - PAGE)), 150) }),
    [hasOlder],
  );

  const buttons = {
    Send: () => {
      actions.current?.follow();
      setSent((count) => count + 1);
    },
    Reply: () => setReplyWords(1),
    Jump: () => actions.current?.seek(`line-${NEWEST - 20}`),
    Earlier: () => actions.current?.browseEarlier(),
  };
  const composer = (
    <View testID="composer" style={{ ...styles.buttons, backgroundColor: colors.surfaceRaised }}>
      {Object.entries(buttons).map(([label, onPress]) => (
        <Pressable key={label} role="button" onPress={onPress}>
          <Text style={{ color: colors.accent }}>{label}</Text>
        </Pressable>
      ))}
    </View>
  );
  return (
    <KeyboardAvoidingLayout>
      <ChatKeyboardLayout composer={composer} style={{ backgroundColor: colors.surface }}>
        <MessageViewport
          scopeKey="conversation"
          data={data}
          itemKey={keyOf}
          renderItem={renderLine}
          history={history}
          initialIntent={initialIntent}
          waitForInitialPosition
          actionsRef={actions}
          ListHeaderComponent={
            hasOlder ? <Text style={{ padding: 12, color: colors.muted }}>Older messages</Text> : null
          }
          renderReturnToLatest={(onPress) => (
            <Pressable role="button" onPress={onPress}>
              <Text style={{ color: colors.accent }}>Latest</Text>
            </Pressable>
          )}
        />
      </ChatKeyboardLayout>
    </KeyboardAvoidingLayout>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: "row", justifyContent: "space-around", paddingVertical: 20 },
});
