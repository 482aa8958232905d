/*
 * Checks the presets in two ways: their sources must compile without a diagnostic, and their
 * colours must stand out enough from one another. The first test follows presetKeys by itself. The
 * second reads the looks listed below, so a new palette has to be added there by hand.
 */
import { createHash } from "node:crypto";
import { capabilitiesOf } from "@/skins/compiler/compiler.testing";
import { createCompilerInstance } from "@/skins/compiler/createCompilerInstance";
import { loadTypeScript } from "@/skins/compiler/loadTypeScript";
import { chatDefinition } from "@/slots/runtime/chatDefinition";
import { themeColors } from "@/slots/theme/colors";
import { palettes as inkpop } from "./inkpop/palette";
import { palettes as letters } from "./letters/palette";
import { night } from "./nightferry/palette";
import { presetKeys, presetProject } from ".";

const digest = async (text: string) => createHash("sha256").update(text).digest("hex");

it("every preset is a skin that the app's own compiler takes", async () => {
  const { compileClientProject } = createCompilerInstance(loadTypeScript());
  for (const key of presetKeys) {
    const capabilities = capabilitiesOf(chatDefinition);
    const project = presetProject(key);
    const result = await compileClientProject(
      { definition: chatDefinition, surface: "chat", project, capabilities },
      digest,
    );
    // The key stands on both sides so that a failure names the preset.
    expect({ key, diagnostics: result.diagnostics }).toEqual({ key, diagnostics: [] });
  }
});

/**
 * A preset's palette may be partial, so it is laid over the app's own colours for the same theme,
 * and the mixture is tested.
 */
const looks = {
  "letters by day": { ...themeColors.light, ...letters.light },
  "letters by night": { ...themeColors.dark, ...letters.dark },
  "inkpop by day": { ...themeColors.light, ...inkpop.light },
  "inkpop by night": { ...themeColors.dark, ...inkpop.dark },
  nightferry: { ...themeColors.dark, ...night },
};

function luminance(color: string): number {
  // Reads the pairs of digits after the "#", each scaled to 0 to 1 and then made linear. Digits
  // after the sixth, an opacity, are ignored.
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((start) => {
    const part = Number.parseInt(color.slice(start, start + 2), 16) / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(a: string, b: string): number {
  const [dark = 0, light = 0] = [luminance(a), luminance(b)].sort((one, other) => one - other);
  // The lighter colour is divided by the darker, so the order of the arguments doesn't matter.
  // White on black gives 1.05 / 0.05 = 21, and equal colours give 1.
  return (light + 0.05) / (dark + 0.05);
}

test.each(Object.entries(looks))("every text of %s can be read", (_, colors) => {
  const grounds = { surface: colors.surface, surfaceRaised: colors.surfaceRaised, soft: colors.soft };
  const texts = ["ink", "secondary", "muted", "accent", "danger", "success", "info", "warning"] as const;
  // Three grounds with eight text colours make 24 pairs, and the four added below make 28.
  const pairs: [string, string, string][] = Object.entries(grounds).flatMap(([name, ground]) =>
    texts.map((text): [string, string, string] => [`${text} on ${name}`, colors[text], ground]),
  );
  pairs.push(
    ["onAccent on accentSolid", colors.onAccent, colors.accentSolid],
    ["accent on accentSoft", colors.accent, colors.accentSoft],
    ["danger on dangerSoft", colors.danger, colors.dangerSoft],
    ["success on successSoft", colors.success, colors.successSoft],
  );
  // A ratio of exactly 4.5 passes. The message is rounded, so 4.497 fails although it is shown as
  // 4.50.
  const tooFaint = pairs.map(([name, a, b]) => [name, contrast(a, b)] as const).filter(([, value]) => value < 4.5);
  expect(tooFaint.map(([name, value]) => `${name} ${value.toFixed(2)}`)).toEqual([]);
});
