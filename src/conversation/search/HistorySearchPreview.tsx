import { Fragment } from "react";
import { usePresentationAppearance } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText, Text } from "@/ui/kit";

type HistorySearchPreviewProps = { text: string; keyword: string };

/** Two lines of a message with the keyword picked out. */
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

/** Without the marks of headings, bold words and code, and without line breaks: they would push the keyword out of sight. */
const plain = (text: string) => text.replace(/\*\*|`|^#+ /gm, "").replace(/\s*\n\s*/g, " ");
