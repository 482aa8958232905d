import { Fragment } from "react";
import { usePresentationAppearance } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText, Text } from "@/ui/kit";

type HistorySearchPreviewProps = { text: string; keyword: string };

/** Two lines of a message, with the keyword emphasized. */
export function HistorySearchPreview({ text, keyword }: HistorySearchPreviewProps) {
  const { colors } = useTheme();
  const { label } = usePresentationAppearance().text;
  const parts = keyword ? text.split(keyword).map(plain) : [plain(text)];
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

/** Removes Markdown and line breaks, which could push the keyword out of the two lines. */
const plain = (text: string) => text.replace(/\*\*|`|^#+ /gm, "").replace(/\s*\n\s*/g, " ");
