import type { ColorToken, PresentationTextRole } from "@/slots/builtin/types";
import { usePresentationAppearance } from "@/slots/seam/environment";
import { useTheme } from "@/slots/theme";
import { Text, type TextProps } from "@/slots/theme/Text";

type ProductTextProps = Omit<TextProps, "role"> & { role?: PresentationTextRole; tone?: ColorToken };

/** A text in one of the appearance's roles, in a colour of the theme. */
export function ProductText({ role = "body", tone = "ink", style, ...text }: ProductTextProps) {
  const appearance = usePresentationAppearance();
  const { colors } = useTheme();
  return <Text {...text} style={[appearance.text[role] ?? appearance.text.heading, { color: colors[tone] }, style]} />;
}
