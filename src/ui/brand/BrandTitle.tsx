import { Text } from "../kit";
import { useBrandFonts } from "./brandFonts";

type BrandTitleProps = { children: string; size?: number; className?: string };

/** The title of a page around signing in, in the brand's serif. */
export function BrandTitle({ children, size = 30, className = "" }: BrandTitleProps) {
  const { serif } = useBrandFonts();
  return (
    <Text
      accessibilityRole="header"
      className={`text-ostrel-ink ${className}`}
      style={{ fontFamily: serif, fontSize: size, lineHeight: size + 10 }}
    >
      {children}
    </Text>
  );
}
