import { characters } from "@/core/shared/text";

const ONE_LINE = 12;

/** A long greeting breaks after the name instead of wherever the line ends. */
export function breakHeadline(text: string): string {
  const comma = text.indexOf("，");
  if (characters(text).length <= ONE_LINE || comma < 1) return text;
  return `${text.slice(0, comma + 1)}\n${text.slice(comma + 1)}`;
}
