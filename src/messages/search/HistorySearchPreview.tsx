import { Fragment } from "react";

import { ProductText, Text } from "@/presentation/kit";
import { usePresentationAppearance } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type HistorySearchPreviewProps = { text: string; keyword: string };

/** Two lines of a message with the keyword picked out. */
export function HistorySearchPreview({ text, keyword }: HistorySearchPreviewProps) {
  const { colors } = useTheme();
  const { label } = usePresentationAppearance().text;
  // Line breaks would push the keyword out of the two lines.
  const parts = keyword ? text.split(keyword).map(onOneLine) : [onOneLine(text)];
  return (
    <ProductText numberOfLines={2} style={{ lineHeight: 22 }}>
      {parts.map((part, index) => (
        <Fragment key={index}>
          {index > 0 && <Text style={{ color: colors.accent, fontFamily: label.fontFamily }}>{keyword}</Text>}
          {part}
        </Fragment>
      ))}
    </ProductText>
  );
}

const onOneLine = (text: string) => text.replace(/\s*\n\s*/g, " ");
