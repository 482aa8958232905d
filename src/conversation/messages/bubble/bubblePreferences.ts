import { isRecord, parseJson } from "@/core/shared/json";
import { keyValue } from "@/platform/keyValue";
import { bubbleAppearanceColors } from "@/slots/theme/colors";

const textChoices = ["theme", "dark", "light", "custom"] as const;

/** How the user wants bubbles to look. */
export type BubblePreferences = {
  /** Blurs the chat's background image behind bubbles. */
  blur: boolean;
  /** 0 to 100. */
  blurIntensity: number;
  /** 0 to 0.9; null keeps the bubble's own colour. */
  transparency: number | null;
  text: (typeof textChoices)[number];
  /** "#" and six upper-case hexadecimal digits. */
  customTextColor: string;
};

export const defaultBubblePreferences: BubblePreferences = {
  blur: false,
  blurIntensity: 45,
  transparency: null,
  text: "theme",
  customTextColor: bubbleAppearanceColors.darkText,
};

export function normalizeBubblePreferences(value: unknown): BubblePreferences {
  const { blur, blurIntensity, transparency, text, customTextColor } = isRecord(value) ? value : {};
  const { blurIntensity: intensity, customTextColor: color } = defaultBubblePreferences;
  return {
    blur: blur === true,
    blurIntensity: clampedNumber(blurIntensity, 100) ?? intensity,
    transparency: clampedNumber(transparency, 0.9) ?? null,
    text: textChoices.find((choice) => choice === text) ?? "theme",
    customTextColor:
      typeof customTextColor === "string" && /^#[0-9a-f]{6}$/i.test(customTextColor)
        ? customTextColor.toUpperCase()
        : color,
  };
}

const clampedNumber = (value: unknown, max: number) =>
  typeof value === "number" && Number.isFinite(value) ? Math.min(max, Math.max(0, value)) : undefined;

/** Whether every message needs a surface, even one that normally has no bubble. */
export const needsSurface = ({ blur, transparency }: BubblePreferences) => blur || transparency !== null;

const KEY = "ostrel_bubble_background_v1";

export async function loadBubblePreferences(): Promise<BubblePreferences> {
  return normalizeBubblePreferences(parseJson(await keyValue.get(KEY)));
}

export const storeBubblePreferences = (preferences: BubblePreferences) =>
  keyValue.set(KEY, JSON.stringify(preferences));
