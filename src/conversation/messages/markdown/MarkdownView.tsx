import type { Code, List, PhrasingContent, RootContent, Table } from "mdast";
import { Fragment, memo, useMemo, type ComponentType, type ReactNode } from "react";
import {
  Platform,
  useWindowDimensions,
  View,
  type GestureResponderEvent,
  type TextProps,
  type TextStyle,
} from "react-native";
import { openAddress } from "@/platform/openAddress";
import { ScrollArea } from "@/ui/kit/ScrollArea";
import { CURSOR, withCursor } from "./cursor";
import { paragraphSpacing, textPart, viewPart, type MarkdownStyles } from "./markdownStyles";
import { tableColumns } from "./tableColumns";
import { gatherTextRuns, runPieces, type TextRun } from "./textRuns";

export type MarkdownSettings = {
  styles: MarkdownStyles;
  /** The component that draws every text. */
  Text: ComponentType<TextProps>;
  /** Draws consecutive paragraphs and lists as one text, so that the user can select across them. */
  selectable?: boolean;
  /** False draws links as plain text in their style. */
  linksOpen?: boolean;
  /** Takes the address of a tapped link; false keeps it from opening outside the app. */
  onLinkPress?: (address: string) => boolean;
  maxWidth?: number;
  /** Leaves out the space below the last paragraph. */
  trimTrailingParagraphSpacing?: boolean;
  onTextPress?: (event: GestureResponderEvent) => void;
  onLinkTouchStart?: (event: GestureResponderEvent) => void;
};

// In a browser, a line can't be lower than those of the surrounding text, unless it is a separate block.
const spacerLine = Platform.OS === "web" && ({ display: "block" } as object);

type MarkdownViewProps = {
  blocks: RootContent[];
  /** Set while the text is arriving. */
  cursorColor?: string;
  /** Keep this object's identity between renders, so that finished blocks aren't drawn again. */
  settings: MarkdownSettings;
};

export function MarkdownView({ blocks, cursorColor, settings }: MarkdownViewProps) {
  const { styles, maxWidth } = settings;
  const textStyle = useMemo(() => textPart(styles.body), [styles]);
  // With a list, the message takes the full width, so that lines don't jump while the list grows. Other messages are as
  // wide as their text.
  const hasList = blocks.some(({ type }) => type === "list");
  const width: TextStyle = hasList ? { width: maxWidth, maxWidth: "100%" } : { maxWidth };
  return (
    <View style={[viewPart(styles.body), (hasList || maxWidth !== undefined) && width]}>
      <Blocks
        blocks={cursorColor ? withCursor(blocks) : blocks}
        lastSpacing={settings.trimTrailingParagraphSpacing ? 0 : undefined}
        settings={settings}
        textStyle={textStyle}
        cursorColor={cursorColor}
      />
    </View>
  );
}

type Surroundings = {
  settings: MarkdownSettings;
  /** The text style inherited from the surrounding elements. */
  textStyle: TextStyle;
  cursorColor?: string;
};

type BlocksProps = Surroundings & {
  blocks: RootContent[];
  /** Space below paragraphs, and below the last one. By default, that of the paragraph style. */
  spacing?: number;
  lastSpacing?: number;
};

function Blocks({ blocks, spacing, lastSpacing = spacing, settings, ...around }: BlocksProps) {
  const parts = settings.selectable ? gatherTextRuns(blocks) : blocks;
  return parts.map((block, index) => (
    <Block
      key={index}
      block={block}
      spacing={index === parts.length - 1 ? lastSpacing : spacing}
      settings={settings}
      {...around}
    />
  ));
}

type BlockProps = Surroundings & { block: RootContent | TextRun; spacing?: number };

const Block = memo(function Block({ block, spacing, ...around }: BlockProps) {
  const { settings, textStyle } = around;
  const { styles, Text, maxWidth, selectable, onTextPress } = settings;
  const paragraph = (children: ReactNode, style?: TextStyle) => (
    <View style={[viewPart(styles.paragraph), spacing !== undefined && { marginBottom: spacing }]}>
      <Text style={[textStyle, textPart(styles.paragraph), style]} onPress={selectable ? onTextPress : undefined}>
        {children}
      </Text>
    </View>
  );
  const inline = (nodes: PhrasingContent[]) => drawInline(nodes, around);

  switch (block.type) {
    case "paragraph":
      return paragraph(inline(block.children));
    case "run": {
      const space = Math.max(1, paragraphSpacing(styles.paragraph));
      const pieces = runPieces(block).map((piece, index) => {
        if (piece.type === "text") return piece.value;
        if (piece.type === "inline") return <Fragment key={index}>{inline(piece.children)}</Fragment>;
        return (
          <Text key={index} style={[spacerLine, { fontSize: space, lineHeight: space }]}>
            {"\n"}
          </Text>
        );
      });
      return paragraph(pieces, { flexShrink: 1, maxWidth: maxWidth ?? "100%" });
    }
    case "heading": {
      const style = styles[`heading${block.depth}`];
      return (
        <View style={[viewPart(style), spacing === 0 && { marginBottom: 0 }]}>
          <Text accessibilityRole="header" style={[textStyle, textPart(style)]}>
            {inline(block.children)}
          </Text>
        </View>
      );
    }
    case "blockquote":
      return (
        <View style={[{ paddingVertical: 6, marginBottom: spacing ?? 10 }, viewPart(styles.blockquote)]}>
          <Blocks
            {...around}
            blocks={block.children}
            lastSpacing={0}
            textStyle={{ ...textStyle, ...textPart(styles.blockquote) }}
          />
        </View>
      );
    case "list":
      return <ListView {...around} list={block} spacing={spacing} />;
    case "code":
      return <CodeView {...around} code={block} marginBottom={spacing === 0 ? 0 : 10} />;
    case "table":
      return <TableView {...around} table={block} marginBottom={spacing === 0 ? 0 : 10} />;
    case "thematicBreak":
      return <View style={styles.hr} />;
    case "footnoteDefinition":
      return <Blocks {...around} blocks={block.children} />;
    default:
      return null;
  }
});

function ListView({ list, spacing, ...around }: Surroundings & { list: List; spacing?: number }) {
  const { styles, Text } = around.settings;
  const { marginBottom } = styles.paragraph;
  // All markers get the width of the longest, so that the items' texts are aligned.
  const longestMarker = Math.max(...list.children.map(({ data }) => data?.marker?.length ?? 0));
  const markerWidth = { minWidth: longestMarker * 0.6 * (around.textStyle.fontSize ?? 15) };
  return (
    <View style={{ width: "100%", marginBottom: spacing ?? marginBottom }}>
      {list.children.map((item, index) => (
        <View key={index} style={{ flexDirection: "row", gap: 8 }}>
          <Text style={[around.textStyle, markerWidth]}>{item.data?.marker}</Text>
          <View style={{ flex: 1 }}>
            <Blocks {...around} blocks={item.children} spacing={list.spread ? undefined : 2} />
          </View>
        </View>
      ))}
    </View>
  );
}

type CodeViewProps = Surroundings & { code: Code; marginBottom: number };

function CodeView({ code, marginBottom, settings: { styles, Text } }: CodeViewProps) {
  return (
    <View style={[styles.fence, { borderWidth: 1, borderRadius: 8, marginBottom, overflow: "hidden" }]}>
      <ScrollArea horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={viewPart(styles.fence_code)}>
        <Text style={[{ flexShrink: 0, fontFamily: "monospace" }, styles.fence_token]}>{code.value}</Text>
      </ScrollArea>
    </View>
  );
}

/** The part of the window's width that isn't available for a reply. */
const MARGINS = 64;

type TableViewProps = Surroundings & { table: Table; marginBottom: number };

function TableView({ table, marginBottom, ...around }: TableViewProps) {
  const { textStyle } = around;
  const { styles, Text, maxWidth } = around.settings;
  const windowWidth = useWindowDimensions().width;
  const fontSize = textStyle.fontSize ?? 15;
  const widths = tableColumns(table, (maxWidth ?? windowWidth - MARGINS) / fontSize);
  return (
    <ScrollArea
      horizontal
      showsHorizontalScrollIndicator={false}
      style={{ marginBottom }}
      contentContainerStyle={{ minWidth: "100%" }}
    >
      <View style={[styles.table, { flexGrow: 1, borderWidth: 1, borderRadius: 8, overflow: "hidden" }]}>
        {table.children.map((row, rowIndex) => (
          <View key={rowIndex} style={[styles.tr, { flexDirection: "row", borderTopWidth: rowIndex > 0 ? 1 : 0 }]}>
            {widths.map((width, column) => (
              <View
                key={column}
                style={[rowIndex > 0 ? styles.td : styles.th, { width: width * fontSize, flexGrow: width }]}
              >
                <Text
                  style={[textStyle, { textAlign: table.align?.[column] ?? "left" }, rowIndex === 0 && styles.strong]}
                >
                  {drawInline(row.children[column]?.children ?? [], around)}
                </Text>
              </View>
            ))}
          </View>
        ))}
      </View>
    </ScrollArea>
  );
}

/** May only return nested texts, because the surrounding text's selection reads its content from these elements. */
function drawInline(nodes: PhrasingContent[], around: Pick<Surroundings, "settings" | "cursorColor">): ReactNode[] {
  const { settings, cursorColor } = around;
  const { styles, Text, linksOpen = true, selectable, onLinkPress, onLinkTouchStart } = settings;
  return nodes.map((node, index) => {
    const styled = (style: TextStyle, props?: TextProps) => (
      <Text key={index} style={style} {...props}>
        {"children" in node ? drawInline(node.children, around) : "value" in node && node.value}
      </Text>
    );
    switch (node.type) {
      case "text":
        return node.value;
      case "break":
        return "\n";
      case "strong":
        return styled(styles.strong);
      case "emphasis":
        return styled(styles.em);
      case "delete":
        return styled(styles.s);
      case "inlineCode":
        return styled(styles.code_inline);
      case "link":
        if (!linksOpen) return styled(styles.link);
        return styled(styles.link, {
          accessibilityRole: "link",
          onPressIn: selectable ? onLinkTouchStart : undefined,
          onPress: (event) => {
            // Otherwise the press would also reach the bubble.
            event.stopPropagation();
            if (onLinkPress?.(node.url) === false) return;
            if (/^https?:\/\//i.test(node.url)) void openAddress(node.url);
          },
        });
      case "footnoteReference":
        return `[${node.label ?? node.identifier}]`;
      case "cursor":
        return (
          <Text key={index} style={{ color: cursorColor }}>
            {CURSOR}
          </Text>
        );
      default:
        return null;
    }
  });
}
