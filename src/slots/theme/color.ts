import { processColor } from "react-native";

type ColorChannels = { red: number; green: number; blue: number };

/** The channels (0 to 255) of any colour text that the platform can draw; presentations may name colours in any form. */
export function colorChannels(color: string): ColorChannels | undefined {
  const argb = processColor(color);
  if (typeof argb !== "number") return undefined;
  return { red: (argb >>> 16) & 255, green: (argb >>> 8) & 255, blue: argb & 255 };
}

const hexByte = (value: number) => Math.round(value).toString(16).padStart(2, "0");

/** The colour with its alpha (0 to 1) replaced; a colour that can't be read stays as it is. */
export function withAlpha(color: string, alpha: number): string {
  const hex = /^(#[0-9a-f]{6})(?:[0-9a-f]{2})?$/i.exec(color)?.[1];
  if (hex) return hex + hexByte(alpha * 255);
  const channels = colorChannels(color);
  if (!channels) return color;
  return `#${hexByte(channels.red)}${hexByte(channels.green)}${hexByte(channels.blue)}${hexByte(alpha * 255)}`;
}
