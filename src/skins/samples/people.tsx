/*
 * Holds the sample portraits and draws an avatar through the Avatar slot in the accent colours of
 * the theme.
 */
import type { ImageSourcePropType } from "react-native";
import { firstCharacter } from "@/core/shared/text";
import { Presentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import cat from "../../../assets/previews/cat.jpg";
import crane from "../../../assets/previews/crane.jpg";
import mira from "../../../assets/previews/mira.jpg";
import rabbit from "../../../assets/previews/rabbit.jpg";

export const portraits = { cat, crane, mira, rabbit };

type SampleAvatarProps = {
  portrait?: ImageSourcePropType;
  label?: string;
  size: number;
  radius?: number;
  brand?: boolean;
};

/**
 * Half the size as radius makes a circle: 44 gives 22. Portrait, label and brand may all be
 * missing; the slot then gets no source, no fallback and the first character of an empty label.
 */
export function SampleAvatar({ portrait, label = "", size, radius = size / 2, brand }: SampleAvatarProps) {
  const { colors } = useTheme();
  return (
    <Presentation
      name="Avatar"
      data={{
        source: portrait,
        fallback: brand ? "brand" : undefined,
        label: firstCharacter(label),
        size,
        radius,
        fill: colors.accentSoft,
        foreground: colors.accent,
      }}
    />
  );
}
