/*
 * Decides whether a compile input can go on to the later steps. The answer is either a diagnostic
 * for the first problem found or the contract, entry, sorted files and image manifest. The checks
 * run from the contract and the client's versions to the shape of the project and then its
 * contents, because the files can't be read before their container is known to be a record.
 */
import { UI_PROTOCOL_VERSION, type UIAssetEntry, type UIDiagnostic, type UIProjectContract } from "@ostrel/loom-ui";
import { ASSET_MANIFEST, normalizePath } from "./paths";
import type { UICompileInput } from "./types";

/** The images that the host keeps for a project, and those that it has cleared away. */
type AssetManifest = { files: Record<string, UIAssetEntry>; discarded: string[] };

export type ValidProject = {
  contract: UIProjectContract;
  /**
   * Always a key of files.
   */
  entry: string;
  /** In the order of their paths, which every later step keeps. */
  files: Record<string, string>;
  assets: AssetManifest;
};

/**
 * Measured on the JSON text of all files, so paths, quotes and escapes count as well: a line break
 * in a source takes two characters.
 */
const LARGEST_PROJECT = 1_000_000;
const PLATFORMS = ["ios", "android", "web"];
const RESERVED_PATHS = ["__host__.ts", "__check__.tsx", "__node_types__.ts", "__assets__.ts"];

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/**
 * A path has to be in the form that normalizePath gives, so one file can't appear under two
 * spellings.
 */
const isPath = (path: string): boolean =>
  /^[\w./-]+\.(ts|tsx|json)$/.test(path) && !path.startsWith("/") && normalizePath(path) === path;

const isSize = (value: unknown): boolean => Number.isInteger(value) && (value as number) > 0;

/**
 * Images lie directly in the assets folder: assets/a.png passes, assets/icons/a.png doesn't. The
 * hash must be 64 lower-case hex digits.
 */
const isAsset = ([path, entry]: [string, unknown]): boolean =>
  /^assets\/[^/\\]+\.png$/.test(path) &&
  isRecord(entry) &&
  typeof entry.contentRef === "string" &&
  typeof entry.sha256 === "string" &&
  /^[0-9a-f]{64}$/.test(entry.sha256) &&
  entry.mimeType === "image/png" &&
  isSize(entry.width) &&
  isSize(entry.height);

function readManifest(text: unknown): AssetManifest | undefined {
  // A project without a manifest simply has no images. A broken manifest gives undefined instead,
  // which the caller refuses.
  if (!text) return { files: {}, discarded: [] };
  try {
    // The value may not be a string yet, since the texts are checked after this. JSON.parse
    // converts it first, and what then isn't JSON ends in the catch.
    const manifest: unknown = JSON.parse(text as string);
    const isValid =
      isRecord(manifest) &&
      isRecord(manifest.files) &&
      Array.isArray(manifest.discarded) &&
      Object.entries(manifest.files).every(isAsset);
    return isValid ? (manifest as AssetManifest) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Objects list such keys in the order of insertion, so rebuilding the object makes the result
 * independent of the order in which the files arrived.
 */
const sorted = (files: Record<string, string>) =>
  Object.fromEntries(
    Object.keys(files)
      .sort()
      .map((path) => [path, files[path]!]),
  );

const refuse = (code: string, message: string): UIDiagnostic => ({ code, message });

/** Checks the input as a whole. Gives what is wrong with it, or the project for the later steps. */
export function validateProject(input: UICompileInput): ValidProject | UIDiagnostic {
  const { definition, surface, project, capabilities } = input;
  const contract = definition.surfaces[surface]?.project;
  if (!contract) return refuse("UI_PROJECT", "该入口不接受展示工程");

  const exports = Object.keys(contract.exports);
  if (contract.nodes && !exports.every((name) => Object.hasOwn(contract.nodes!, name))) {
    return refuse("UI_NODE", "受控工程必须为每个导出声明 nodes；纯配置函数使用空对象。");
  }
  if (contract.styleExports && !(contract.nodes && contract.styleExports.every((name) => exports.includes(name)))) {
    return refuse("UI_NODE", "styleExports 必须引用受控工程的已声明导出。");
  }

  const fits =
    isRecord(capabilities) &&
    capabilities.protocolVersion === UI_PROTOCOL_VERSION &&
    capabilities.definitionId === definition.id &&
    capabilities.definitionVersion === definition.version &&
    PLATFORMS.includes(capabilities.platform);
  if (!fits) return refuse("UI_SDK", "客户端协议或宿主契约不兼容");

  // Projects come from the server and from designers, so their content may not match its type.
  if (!isRecord(project) || typeof project.entry !== "string" || !isRecord(project.files)) {
    return refuse("UI_PROJECT", "提供 entry 与 files 文件映射");
  }
  const files = sorted(project.files);
  const assets = readManifest(files[ASSET_MANIFEST]);
  if (!assets) return refuse("UI_ASSET", "宿主素材目录无效，请重新同步工程");

  const isWellFormed =
    Object.hasOwn(files, project.entry) &&
    Object.entries(files).every(([path, text]) => isPath(path) && typeof text === "string");
  if (!isWellFormed) return refuse("UI_PROJECT", "入口必须存在，文件使用相对 .ts/.tsx/.json 路径");
  if (JSON.stringify(files).length > LARGEST_PROJECT) {
    return refuse("UI_PROJECT", "工程源码与内嵌资源合计不能超过 1000000 字符");
  }
  // createVirtualProject writes its own files under these names after the project's files, so a
  // project file of the same name could be overwritten.
  if (RESERVED_PATHS.some((path) => Object.hasOwn(files, path))) {
    return refuse("UI_PROJECT", "__host__.ts、__check__.tsx、__node_types__.ts 和 __assets__.ts 是编译器保留路径");
  }
  return { contract, entry: project.entry, files, assets };
}
