/*
 * Turns the text of a wish into edits of a skin's source files, using keyword patterns rather than
 * a language model. `understand` picks a hue, a shape and a picture from the words; if it finds
 * none of them, the designer asks about moods, and the answers are joined into a new text that
 * goes through the same patterns. `fulfil` then reads the files, collects all edits, sends them in
 * one call and shows a preview. Edits work by exact text, so the constants for old text must match
 * the skin's files to the letter.
 */
import type { FileEdit, StudioToolArguments, StudioToolName } from "@/skins/studio/toolContract";
import { isChinese } from "../../language";
import type { Answers } from "./conversation";
import type { ToolOutcome } from "./link";
import { paintCat } from "./painting";

/** What the designer can do to fulfil a wish. Each step shows in the conversation. */
export type Designer = {
  say(text: string): Promise<void>;
  call<Name extends StudioToolName>(name: Name, given: StudioToolArguments<Name>): Promise<ToolOutcome<Name>>;
  /** Stores a painted picture for the skin, and gives its entry for the manifest of images. */
  paint(name: string, width: number, height: number, png: Uint8Array): Promise<object>;
  /** Asks the user, and ends the run. `then` turns the answers into the wish of the next run. */
  ask(questions: Question[], then: (answers: Answers) => string): void;
};

type Question = {
  id: string;
  title: string;
  multiple: boolean;
  allowOther: boolean;
  options: { id: string; label: string; description?: string }[];
};

/**
 * The first match wins, so the order decides: "blue and gold" gives 212, not 46. The word
 * boundaries keep "red" from matching inside words such as "bored".
 */
const hues: [hue: number, words: RegExp][] = [
  [138, /green|forest|moss|mint|绿|森林|薄荷/i],
  [212, /blue|sea|ocean|sky|蓝|海|天空/i],
  [272, /purple|violet|lilac|紫/i],
  [342, /pink|rose|peach|粉|玫瑰/i],
  [24, /orange|sunset|warm|橙|橘|日落|暖/i],
  [184, /neon|glow|霓虹|发光/i],
  [4, /\bred\b|cherry|红/i],
  [46, /yellow|gold|lemon|黄|金/i],
];

/**
 * Converts HSL, with the hue in degrees and the others in percent, to a hex colour. For (212, 58,
 * 27) the strength is 0.58 × 0.27 = 0.1566. Red has place 7.07, so its value is 0.27 − 0.1566 =
 * 0.1134, or 29; green has place 3.07 and comes to 66; blue has place 11.07 and comes to 0.4266,
 * or 109. The result is "#1D426D".
 */
function hex(hue: number, saturation: number, lightness: number): string {
  const strength = (saturation / 100) * Math.min(lightness / 100, 1 - lightness / 100);
  const channel = (offset: number) => {
    const place = (offset + hue / 30) % 12;
    const value = lightness / 100 - strength * Math.max(-1, Math.min(place - 3, 9 - place, 1));
    // A channel below 16 has one hex digit; the padding keeps the colour at six.
    return Math.round(value * 255)
      .toString(16)
      .padStart(2, "0");
  };
  return `#${channel(0)}${channel(8)}${channel(4)}`.toUpperCase();
}

type Tones = Record<string, [saturation: number, lightness: number]>;

/**
 * Saturation and lightness without a hue, so one table serves every colour. `night` has the same
 * names; a name added to one belongs in the other too, or one scheme would lack that colour.
 */
const day: Tones = {
  surface: [38, 95],
  surfaceRaised: [50, 99],
  soft: [34, 90],
  hover: [32, 86],
  ink: [32, 13],
  secondary: [20, 29],
  muted: [14, 38],
  border: [26, 81],
  accent: [58, 27],
  accentSolid: [52, 31],
  onAccent: [0, 100],
  accentSoft: [48, 86],
  selection: [36, 79],
};
const night: Tones = {
  surface: [26, 8],
  surfaceRaised: [22, 13],
  soft: [22, 17],
  hover: [20, 22],
  ink: [24, 93],
  secondary: [16, 79],
  muted: [12, 67],
  border: [18, 26],
  accent: [58, 76],
  accentSolid: [46, 33],
  onAccent: [0, 100],
  accentSoft: [30, 22],
  selection: [28, 31],
};

const colorsOf = (hue: number, tones: Tones): Record<string, string> =>
  Object.fromEntries(Object.entries(tones).map(([name, [saturation, light]]) => [name, hex(hue, saturation, light)]));

/**
 * Writes the source of a TypeScript module, with the colours of both schemes as a literal. The
 * theme in the entry file picks one of them by the scheme of the environment.
 */
const paletteFile = (hue: number) => {
  const palettes = { light: colorsOf(hue, day), dark: colorsOf(hue, night) };
  return [
    'import type { PresentationColors, PresentationColorScheme } from "./types";',
    "",
    `export const palettes: Record<PresentationColorScheme, Partial<PresentationColors>> = ${JSON.stringify(palettes, null, 2)};`,
    "",
  ].join("\n");
};

/**
 * Searched for in the entry file as it stands here. If a space differs, the theme counts as
 * already changed and gets no edit.
 */
const PLAIN_THEME =
  "(_environment: PresentationEnvironment): PresentationTheme => ({ appearance: defaultAppearance });";
/**
 * `scheme` is the name of the property to read from the environment, not a value such as "dark".
 */
const colouredTheme = (scheme: string) =>
  `(environment: PresentationEnvironment): PresentationTheme => ({ appearance: defaultAppearance, colors: palettes[environment.${scheme}] });`;
/**
 * Serves as an anchor: the import of the palettes goes on the line after it.
 */
const FIRST_IMPORT = 'import { defaultAppearance } from "./appearance";';

const PICTURE = "assets/cat.png";
const pictureFile = `import { Image, View } from "react-native";
import { Background as Plain } from "./Background";
import type { SlotProps } from "./types";

/** The cat looks out from under the header, faint enough to read what stands before it. */
export function PictureBackground(ui: SlotProps<"Background">) {
  if (ui.hasBackground) return null;
  return (
    <View style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0, pointerEvents: "none" }}>
      <Plain {...ui} />
      <Image
        source={require("./${PICTURE}")}
        resizeMode="cover"
        style={{ position: "absolute", top: 0, left: 0, right: 0, width: "100%", height: 190, opacity: ui.colorScheme === "dark" ? 0.45 : 0.12 }}
      />
    </View>
  );
}
`;
/**
 * The export that the picture's version replaces in the entry file.
 */
const PLAIN_BACKGROUND = 'export { Background } from "./Background";';

const shapes = { round: { radius: 30, bubble: 24 }, sharp: { radius: 4, bubble: 4 } };

function understand(text: string) {
  const hue = hues.find(([, words]) => words.test(text))?.[0];
  // Round is tested first, so a wish that names both shapes becomes round.
  const shape = /round|soft|圆|柔/i.test(text)
    ? "round"
    : /sharp|square|angular|方|棱/i.test(text)
      ? "sharp"
      : undefined;
  return {
    hue,
    shape: shape && shapes[shape],
    wantsPicture: /cat|picture|image|photo|猫|图|画/i.test(text),
    slips: /neon|glow|霓虹|发光/i.test(text),
  };
}

/**
 * The second column isn't shown to the user. It must be a word that `hues` knows: "green" leads to
 * 138, "blue" to 212 and "sunset" to 24.
 */
const moods: [id: string, hue: string, zh: string, en: string, descriptionZh: string, descriptionEn: string][] = [
  ["forest", "green", "森林", "Forest", "安静的绿色", "Quiet greens"],
  ["sea", "blue", "海边", "Seaside", "清爽的蓝色", "Clear blues"],
  ["sunset", "sunset", "日落", "Sunset", "温暖的橙色", "Warm oranges"],
];

function askForMood(designer: Designer, zh: boolean): void {
  const questions: Question[] = [
    {
      id: "mood",
      title: zh ? "你想要哪种感觉？" : "Which mood do you have in mind?",
      multiple: false,
      allowOther: true,
      options: moods.map(([id, , nameZh, name, descriptionZh, description]) => ({
        id,
        label: zh ? nameZh : name,
        description: zh ? descriptionZh : description,
      })),
    },
    {
      id: "extras",
      title: zh ? "还要加点什么？" : "What else would you like?",
      multiple: true,
      allowOther: false,
      options: [
        { id: "round", label: zh ? "更圆的边角" : "Rounder corners" },
        { id: "picture", label: zh ? "一只小猫" : "A cat" },
        { id: "none", label: zh ? "这样就好" : "Nothing, thanks" },
      ],
    },
  ];
  // The option ids double as words of the next wish. Seaside with rounder corners and a cat gives
  // "blue", "round" and "picture", which `understand` reads as hue 212, the round shape and a
  // picture. Renaming an id therefore needs a matching change in the patterns there.
  designer.ask(questions, ({ mood, extras }) => {
    const hue = moods.find(([id]) => id === mood?.selectedIds[0])?.[1] ?? "";
    // The other words are mostly English ids, so the Chinese character at the end keeps the next
    // run in Chinese.
    return [hue, mood?.other, ...(extras?.selectedIds ?? []), zh ? "好" : ""].join(" ");
  });
}

/** Plays one wish from start to end, as a designer would: look, change, check, show. */
export async function fulfil(text: string, designer: Designer, isAnswered = false): Promise<void> {
  const zh = isChinese(text);
  const say = (chinese: string, english: string) => designer.say(zh ? chinese : english);
  const { hue, shape, wantsPicture, slips } = understand(text);
  if (hue === undefined && !shape && !wantsPicture) {
    // After answers, the designer says that it can't help instead of asking again, which could go
    // on in circles.
    if (isAnswered)
      return say(
        "这个我还不会。试试颜色、圆角，或者一只猫？",
        "I can't do that yet. Try a colour, rounder corners, or a cat?",
      );
    await say("好呀！先让我多了解一点。", "Gladly! Let me get to know your taste first.");
    return askForMood(designer, zh);
  }

  await say("我先看看现在的样子。", "Let me look at how it is now.");
  const { entry, files } = await designer.call("get_context", {});
  const has = (path: string) => files.some((file) => file.path === path);
  // Asks just for files that the skin has. For the others `sourceOf` gives an empty text, in which
  // no pattern matches, so their edits are left out.
  const wanted = [entry, "appearance.tsx", "Bubble.tsx", "palette.ts", "loom-assets.json"].filter(has);
  const read = await designer.call("read_files", { paths: wanted });
  const sourceOf = (path: string) => read.files.find((file) => file.path === path)?.text ?? "";

  const edits: FileEdit[] = [];
  const write: { path: string; text: string }[] = [];
  const components: string[] = [];
  const main = sourceOf(entry);
  if (hue !== undefined) {
    components.push("theme");
    write.push({ path: "palette.ts", text: paletteFile(hue) });
    // Once the entry uses the palettes, rewriting `palette.ts` is enough to change the colour. A
    // second import would clash with the first.
    if (main.includes(PLAIN_THEME)) {
      edits.push({
        path: entry,
        oldText: FIRST_IMPORT,
        newText: `${FIRST_IMPORT}\nimport { palettes } from "./palette";`,
      });
      // With `slips`, the theme reads a property named `scheme`; the branch for "compile_failed"
      // below replaces it with `colorScheme`.
      edits.push({ path: entry, oldText: PLAIN_THEME, newText: colouredTheme(slips ? "scheme" : "colorScheme") });
    }
  }
  if (shape) {
    components.push("Message");
    const { radius, bubble } = shape;
    const [corners] = sourceOf("appearance.tsx").match(/radius: \{ surface: [^}]*\}/) ?? [];
    // Controls get 70 % of the radius, rounded: 21 for round corners of 30, and 3 for sharp ones
    // of 4.
    const newText = `radius: { surface: ${radius}, control: ${Math.round(radius * 0.7)}, sheet: ${radius}, dialog: ${radius} }`;
    // Corners that already have this shape get no edit, which lets the check for an empty change
    // below work.
    if (corners && corners !== newText) edits.push({ path: "appearance.tsx", oldText: corners, newText });
    const [corner] = sourceOf("Bubble.tsx").match(/borderRadius: \d+,/) ?? [];
    const rounded = `borderRadius: ${bubble},`;
    if (corner && corner !== rounded) edits.push({ path: "Bubble.tsx", oldText: corner, newText: rounded });
  }
  if (wantsPicture) {
    components.push("Background");
    const [width, height] = [780, 380];
    // Without a colour in the wish, the cat takes the orange hue 24.
    const cat = paintCat(width, height, colorsOf(hue ?? 24, day));
    const asset = await designer.paint("cat.png", width, height, cat);
    const manifest = JSON.parse(sourceOf("loom-assets.json") || "{}") as { files?: object; discarded?: string[] };
    // Keeps the other images of the manifest and its discarded list; an earlier cat under the same
    // path is replaced.
    const images = { files: { ...manifest.files, [PICTURE]: asset }, discarded: manifest.discarded ?? [] };
    write.push({ path: "loom-assets.json", text: JSON.stringify(images) });
    write.push({ path: "PictureBackground.tsx", text: pictureFile });
    const newText = 'export { PictureBackground as Background } from "./PictureBackground";';
    if (main.includes(PLAIN_BACKGROUND)) edits.push({ path: entry, oldText: PLAIN_BACKGROUND, newText });
  }
  // A colour or a picture puts something in `write`, so this is reached when the wish names just a
  // shape and there is nothing to change for it.
  if (edits.length + write.length === 0) return say("它已经是这样啦。", "It already looks that way.");

  await say("有主意了，我来改。", "I have an idea. Here it comes.");
  let outcome = await designer.call("edit_files", { edits, write, components });
  if (outcome.status === "compile_failed" && slips) {
    await say("我写错了一个名字，马上改好。", "I got a name wrong. Mending it right away.");
    const repair = { path: entry, oldText: colouredTheme("scheme"), newText: colouredTheme("colorScheme") };
    // Looks for the text that the first call put in, so it relies on that edit still being in the
    // file after the failed compile.
    outcome = await designer.call("edit_files", { edits: [repair], components });
  }
  // Whatever else went wrong ends the run here: the error rejects `fulfil`, and `start` records
  // the failure.
  if (outcome.status !== "committed") throw new Error(outcome.diagnostics.map(({ message }) => message).join("\n"));
  await designer.call("send_preview", { scene: "root", components });
  await say(
    "改好了！点右上角的「预览」逐页看看，喜欢就用上它。",
    "Done! Tap “Preview” at the top to see every page, and put it on if you like it.",
  );
}
