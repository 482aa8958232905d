import { useLocalSearchParams } from "expo-router";
import { useMemo, useState } from "react";
import { FlatList, Pressable, View } from "react-native";
import { MessageViewport } from "@/conversation/viewport";
import { Text } from "@/ui/kit";
import { keyOf, linesBetween, renderLine, type Line } from "../../fixtures-data/longChat";

const ROW_HEIGHT = 120;

/**
 * 10,000 messages; with `?plain=1` the same rows cut to one height in the framework's plain list, for comparison. With
 * `?closed=1` a press opens them and another closes them, so that their first screen can be timed alone.
 */
export default function LongChat() {
  const { plain, closed } = useLocalSearchParams<{ plain?: string; closed?: string }>();
  const [open, setOpen] = useState(!closed);
  const lines = useMemo(() => linesBetween(0, 10_000), []);
  return (
    <>
      {closed && (
        <Pressable testID="toggle" onPress={() => setOpen(!open)}>
          <Text>{open ? "Close" : "Open"}</Text>
        </Pressable>
      )}
      {open && (plain ? <PlainList lines={lines} /> : <Chat lines={lines} />)}
    </>
  );
}

type Lines = { lines: Line[] };

const Chat = ({ lines }: Lines) => (
  <MessageViewport scopeKey="long" data={lines} itemKey={keyOf} renderItem={renderLine} waitForInitialPosition />
);

const PlainList = ({ lines }: Lines) => (
  <FlatList
    data={lines}
    keyExtractor={keyOf}
    renderItem={renderFixedLine}
    getItemLayout={(_, index) => ({ index, length: ROW_HEIGHT, offset: ROW_HEIGHT * index })}
    initialScrollIndex={lines.length - 7}
  />
);

const renderFixedLine = (info: { item: Line }) => (
  <View style={{ height: ROW_HEIGHT, overflow: "hidden" }}>{renderLine(info)}</View>
);
