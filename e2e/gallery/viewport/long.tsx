import { useLocalSearchParams } from "expo-router";
import { useMemo } from "react";
import { FlatList, View } from "react-native";
import { MessageViewport } from "@/conversation/viewport";
import { keyOf, linesBetween, renderLine, type Line } from "../../fixtures-data/longChat";

const ROW_HEIGHT = 120;

/** 10,000 messages; with `?plain=1` the same rows cut to one height in the framework's plain list, for comparison. */
export default function LongChat() {
  const { plain } = useLocalSearchParams<{ plain?: string }>();
  const lines = useMemo(() => linesBetween(0, 10_000), []);
  if (!plain) return <MessageViewport scopeKey="long" data={lines} itemKey={keyOf} renderItem={renderLine} />;
  return (
    <FlatList
      data={lines}
      keyExtractor={keyOf}
      renderItem={renderFixedLine}
      getItemLayout={(_, index) => ({ index, length: ROW_HEIGHT, offset: ROW_HEIGHT * index })}
      initialScrollIndex={lines.length - 7}
    />
  );
}

const renderFixedLine = (info: { item: Line }) => (
  <View style={{ height: ROW_HEIGHT, overflow: "hidden" }}>{renderLine(info)}</View>
);
