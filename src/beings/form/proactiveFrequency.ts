import { t } from "@/core/i18n";

export const proactiveFrequencies = ["occasional", "balanced", "frequent"] as const;
export type ProactiveFrequency = (typeof proactiveFrequencies)[number];

const words: Record<string, ProactiveFrequency> = {
  偶尔: "occasional",
  适中: "balanced",
  频繁: "frequent",
  occasional: "occasional",
  balanced: "balanced",
  frequent: "frequent",
};
const frequencyLine = new RegExp(
  `^[ \\t]*(?:主动消息频率|proactive message frequency)[：:][ \\t]*(${Object.keys(words).join("|")})[ \\t\\r]*$`,
  "i",
);

/** How often a being writes first: the last line of its instruction that says so. */
export function readProactiveFrequency(instruction: string): ProactiveFrequency {
  const said = instruction.split("\n").flatMap((line) => frequencyLine.exec(line)?.[1] ?? []);
  return words[said.at(-1)?.toLowerCase() ?? ""] ?? "balanced";
}

export const withFrequency = (instruction: string, frequency: ProactiveFrequency): string =>
  writeProactiveFrequency(
    instruction,
    t("being.proactiveFrequencyInstruction", { frequency: t(`being.proactiveFrequency.${frequency}`) }),
  );

/** Puts the line where the first such line stood, or at the end, and leaves every other word as it is. */
export function writeProactiveFrequency(instruction: string, newLine: string): string {
  const lines = instruction.split("\n");
  const place = lines.findIndex((line) => frequencyLine.test(line));
  if (place < 0) return instruction + (instruction === "" || instruction.endsWith("\n") ? "" : "\n") + newLine;
  return lines
    .map((line, index) => (index === place ? newLine : line))
    .filter((line, index) => index <= place || !frequencyLine.test(line))
    .join("\n");
}
