/*
 * Builds the ready-made skins and publishes them. The files in a preset's folder are laid over the
 * built-in sources, and the result is translated once for each platform into an artifact.
 * Artifacts and pictures are published first, because the preset's manifest holds what publishFile
 * returned for them. The manifests in turn go into one catalog, which is published last.
 */
import { globSync, readdirSync, readFileSync } from "node:fs";
import { basename, join } from "node:path";
import {
  artifactContent,
  createLoaderScript,
  LOOM_UI_VERSION,
  UI_PROTOCOL_VERSION,
  type UIProject,
} from "@ostrel/loom-ui";
import { presentationContractId, presentationContractVersion } from "@/slots/contractVersion";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { sha256 } from "../account";
import type { Companion } from "../companion";
import { publishFile, publishPresetCatalog } from "../features/skins";

const PLATFORMS = ["android", "web"];
const LANGUAGES = ["zh-CN", "en"];
const THEMES = ["light", "dark"];
/**
 * A key is also the name of the preset's folder beside this module, so a new entry here needs a
 * folder of that name. The values are the names that the catalog shows.
 */
const NAMES: Record<string, string> = { nightferry: "Night Ferry", letters: "Letters", inkpop: "Ink Pop" };
export const presetKeys = Object.keys(NAMES);

/**
 * Goes into each release manifest and into the catalog, so that both carry the same pair of
 * versions.
 */
const versions = { definitionVersion: presentationContractVersion, protocolVersion: UI_PROTOCOL_VERSION };

/** A preset's folder holds only what it changes: the rest is the built-in look. */
export function presetProject(key: string): UIProject {
  const folder = join(__dirname, key);
  // Takes just the .ts and .tsx files that lie directly in the folder, which leaves out the WebP
  // pictures beside them.
  const own = readdirSync(folder).filter((name) => /\.tsx?$/.test(name));
  const files = Object.fromEntries(own.map((name) => [name, readFileSync(join(folder, name), "utf8")]));
  // The preset's own files are spread last, so a file of the same name replaces the built-in one:
  // its Bubble.tsx wins over a built-in Bubble.tsx.
  return { entry: "preset.tsx", files: { ...presentationSource.files, ...files } };
}

/** The compiled preset. Its types are checked by the tests, so the server only translates it. */
export async function presetArtifact(project: UIProject, platform: string) {
  // TypeScript is loaded when the first preset is compiled, not when the server's modules load.
  // Later calls get the cached module.
  const { default: ts } = await import("typescript");
  const { ModuleKind, JsxEmit, ScriptTarget } = ts;
  const compilerOptions = { module: ModuleKind.CommonJS, jsx: JsxEmit.ReactJSX, target: ScriptTarget.ES2017 };
  // Files are translated one at a time, without looking at their imports. JSON passes through as
  // it is, since it has nothing to translate.
  const translate = ([path, text]: [string, string]) => [
    path,
    path.endsWith(".json") ? text : ts.transpileModule(text, { compilerOptions, fileName: path }).outputText,
  ];
  const scripts = Object.fromEntries(Object.entries(project.files).map(translate)) as Record<string, string>;
  // Holds everything but the version, which is a hash made from this content and so can't be part
  // of it.
  const content = {
    loomUIVersion: LOOM_UI_VERSION,
    surface: "chat",
    source: project.files[project.entry]!,
    project,
    javascript: createLoaderScript({ files: scripts, entry: project.entry, withAssets: false }),
    sourceMap: "{}",
    protocolVersion: UI_PROTOCOL_VERSION,
    definitionId: presentationContractId,
    definitionVersion: presentationContractVersion,
    platform,
    fonts: [],
    modules: ["react", "react-native", "react-native-svg"],
  };
  return { ...content, version: sha256(Buffer.from(artifactContent(content))) };
}

/** Reads a picture's size from the beginning of its WebP file. */
function webpSize(content: Buffer): { width: number; height: number } {
  // The extended format stores each side less one, in three bytes with the lowest first. The bytes
  // 85 01 00 give 0x185, which is 389, so the picture is 390 wide.
  if (content.toString("latin1", 12, 16) === "VP8X") {
    return { width: content.readUIntLE(24, 3) + 1, height: content.readUIntLE(27, 3) + 1 };
  }
  // In a plain lossy picture, the lower 14 bits hold the side and the upper two a scaling hint,
  // which the mask removes.
  return { width: content.readUInt16LE(26) & 0x3fff, height: content.readUInt16LE(28) & 0x3fff };
}

/** "en.light.root.webp" shows the chat page in English by day. A skin that is always dark has no pictures by day. */
function readPictures(server: Companion, key: string) {
  const pictures = new Map<string, { asset: ReturnType<typeof publishFile>; width: number; height: number }>();
  // Each picture is published once, here. The lookup returned below hands out the same entry
  // however often a page asks for it.
  for (const path of globSync(join(__dirname, key, "*.webp"))) {
    const content = readFileSync(path);
    pictures.set(basename(path, ".webp"), { asset: publishFile(server, "image/webp", content), ...webpSize(content) });
  }
  // Without "en.light.root" the answer is "en.dark.root". If that is absent too, it is undefined,
  // and JSON leaves the page out of the manifest.
  return (language: string, theme: string, page: string) =>
    pictures.get(`${language}.${theme}.${page}`) ?? pictures.get(`${language}.dark.${page}`);
}

const PAGES = ["root", "drawer", "phone-list", "phone-conversation", "phone-me", "product"];

/**
 * The four pairs of language and theme, from "zh-CN.light" to "en.dark". Gallery and overview are
 * both keyed by them.
 */
const looks = LANGUAGES.flatMap((language) =>
  THEMES.map((theme) => ({ language, theme, look: `${language}.${theme}` })),
);

/** Publishes the ready-made skins for everyone. */
export async function publishPresets(server: Companion): Promise<void> {
  const skins: Record<string, object> = {};
  for (const key of presetKeys) {
    const project = presetProject(key);
    const artifacts: Record<string, object> = {};
    for (const platform of PLATFORMS) {
      const artifact = await presetArtifact(project, platform);
      artifacts[platform] = publishFile(server, "application/json", Buffer.from(JSON.stringify(artifact)));
    }
    // Publishes this preset's pictures now, ahead of the manifest that refers to them.
    const pictureOf = readPictures(server, key);
    const galleryOf = (language: string, theme: string) => {
      const pages = Object.fromEntries(PAGES.map((page) => [page, pictureOf(language, theme, page)]));
      // Screens differ in size far more than in shape.
      return { gallery: { small: pages, standard: pages, large: pages } };
    };
    const images = Object.fromEntries(looks.map(({ language, theme, look }) => [look, galleryOf(language, theme)]));
    const release = { key, ...versions, artifacts, images };
    skins[key] = {
      name: NAMES[key],
      manifest: publishFile(server, "application/json", Buffer.from(JSON.stringify(release))),
      overview: Object.fromEntries(
        looks.map(({ language, theme, look }) => [look, pictureOf(language, theme, "overview")]),
      ),
    };
  }
  // Reached only when every preset has been built. If one fails, the promise rejects before the
  // catalog is published.
  publishPresetCatalog(server, { ...versions, skins });
}
