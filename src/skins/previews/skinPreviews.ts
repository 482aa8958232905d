/*
 * Turns skin projects into stored pictures and draws only what the store can't supply.
 * `prepareSkinPreview` works out a fingerprint for each kept page, `loadSkinPreview` takes that
 * plan and fetches or draws one page, and `renderSkinPreview` sends the studio's requests down the
 * same path where they match a kept page. A slot says which view of which skin a picture is, a
 * fingerprint what it was drawn from; when the two no longer fit together, `capture` draws anew.
 * `readStoredSkinPreview` never draws and reports outdated pictures instead.
 */
import { LOOM_UI_VERSION, UI_PROTOCOL_VERSION, type UIArtifact } from "@ostrel/loom-ui";
import { logStudio } from "@/core/logs/studioLogs";
import { createSharedWork } from "@/core/shared/sharedWork";
import { scopeText } from "@/data/media/skinMedia";
import { chatDefinition, runtimeOptions } from "@/slots/runtime";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { compileSkin, skinSystemRuntime } from "../builds/compileSkin";
import { parseSkinProject, skinCompilerVersion, skinFormatPath } from "../project/format";
import { skinPreviewStorage } from "./previewStorage";
import { cancelled, renderChatPreview, type PreviewImage, type PreviewRequest } from "./renderQueue";
import {
  previewViewports,
  skinPreviewCoverage,
  skinPreviewResources,
  type GalleryPage,
  type PreviewViewport,
} from "./scenes";

export type SkinPreviewInput = {
  accountId: string;
  skinId: string;
  /** The stored project. */
  source: string;
  /** Everything on the device that changes how a picture looks, as one text. */
  environment: string;
  viewport?: PreviewViewport;
};

/** What each picture of a skin will show, one fingerprint for each of `skinPreviewResources`. */
export type SkinPreviewPlan = SkinPreviewInput & { fingerprints: string[]; builtin: boolean };

type Trace = Record<string, unknown>;

const prepares = createSharedWork(cancelled);
const captures = createSharedWork(cancelled);

/**
 * Reaches every key and fingerprint through `buildOf`, so raising it outdates all stored pictures.
 */
const PREVIEW_FORMAT = 3;
/**
 * Places count: within an array, JSON turns undefined into null, so an absent value still holds
 * its position. The order of an object's keys changes the digest, too.
 */
const digest = (values: unknown[]) => runtimeOptions.digest(JSON.stringify(values));
/**
 * Without a viewport nothing is appended, not even a null, so such a slot is the digest of the
 * bare ids.
 */
const withViewport = (values: unknown[], viewport?: PreviewViewport) => (viewport ? [...values, viewport] : values);

function check(signal?: AbortSignal): void {
  if (signal?.aborted) throw cancelled();
}

function currentCapabilities() {
  const { capabilities } = skinSystemRuntime;
  // Sorted so that the order in which fonts are listed doesn't change the digest, and copied first
  // because `sort` would reorder the runtime's own list.
  return { ...capabilities, fonts: [...capabilities.fonts].sort() };
}

/** Whether a project is the built-in look as it stands. */
export function isBuiltinSkinProject(source: string): boolean {
  try {
    const { entry, files } = parseSkinProject(source);
    const isOwn = ([path]: [string, string]) => path !== skinFormatPath;
    const own = Object.entries(files).filter(isOwn);
    const builtin = Object.entries(presentationSource.files).filter(isOwn);
    // Equal counts together with a match for each built-in file leave no room for an extra one.
    // The format file is left out on both sides, so a difference there doesn't matter.
    return (
      entry === presentationSource.entry &&
      own.length === builtin.length &&
      builtin.every(([path, text]) => files[path] === text)
    );
  } catch {
    return false;
  }
}

/** What changes the look of every picture, on this device and in this version of the app. */
const buildOf = () => [
  PREVIEW_FORMAT,
  previewViewports,
  currentCapabilities(),
  chatDefinition.version,
  UI_PROTOCOL_VERSION,
  skinCompilerVersion,
  LOOM_UI_VERSION,
];

/** All copies of the built-in look share their pictures. */
const cacheIdOf = (skinId: string, builtin: boolean) =>
  builtin && skinId !== "system" ? "builtin-custom-template" : skinId;

/**
 * `slot` says where the index lies, `key` what it was worked out from: after an edit the key no
 * longer matches and the old index is ignored. Unlike `isBuiltinSkinProject`, this throws when the
 * project can't be parsed.
 */
async function identify({ accountId, skinId, source, environment, viewport }: SkinPreviewInput) {
  const build = buildOf();
  const builtin = isBuiltinSkinProject(source);
  const cacheId = cacheIdOf(skinId, builtin);
  const { entry, files } = parseSkinProject(source);
  // Sorted by path, so that the same files in another order give the same key.
  const project = [entry, Object.entries(files).sort(([a], [b]) => a.localeCompare(b))];
  const content = ["full-project-v1", build, project, environment, viewport, skinPreviewResources, skinPreviewCoverage];
  return {
    build,
    builtin,
    cacheId,
    slot: await digest(withViewport([accountId, cacheId], viewport)),
    key: await digest(content),
  };
}

/** Works out what the pictures of a skin will show, so that those already taken can be told from outdated ones. */
export async function prepareSkinPreview(input: SkinPreviewInput, signal?: AbortSignal): Promise<SkinPreviewPlan> {
  check(signal);
  const { accountId, skinId, source, environment, viewport } = input;
  const { build, builtin, slot, key } = await identify(input);
  check(signal);
  const stored = await skinPreviewStorage.readIndex(slot, key);
  // A matching index spares the compilation. Fingerprints are found by place, so a list of another
  // length is of no use and is worked out anew.
  if (stored?.length === skinPreviewResources.length) return { ...input, fingerprints: stored, builtin };
  // The built-in look needs no compiling, since its key already covers the files; the last value
  // separates the system skin from copies, which are drawn with `builtinCustom`. Other skins
  // depend on the compiled version instead of the source, so an edit that leaves the version alone
  // keeps their pictures valid.
  const fingerprint = (version: string) => (page: GalleryPage) =>
    builtin
      ? digest(["builtin", key, page.id, skinId === "system"])
      : digest([build, environment, viewport, page.id, version]);
  const fingerprints = await prepares.join(`${slot}:${key}:${accountId}`, signal, async (ended) => {
    const artifact = builtin ? undefined : await compileForPreview(skinId, source, ended);
    const all = await Promise.all(skinPreviewResources.map(fingerprint(artifact?.version ?? "")));
    // Work that was cancelled must not leave an index behind.
    check(ended);
    await skinPreviewStorage.writeIndex(slot, key, all);
    return all;
  });
  return { ...input, fingerprints, builtin };
}

async function compileForPreview(skinId: string, source: string, signal: AbortSignal): Promise<UIArtifact> {
  const { artifact } = await compileSkin(skinId, source, true, { signal });
  // Comes before the test for an artifact, so that a cancelled compilation isn't reported as an
  // invalid draft.
  check(signal);
  if (!artifact) throw new Error("UI_INVALID_DRAFT");
  return artifact;
}

type Capture = {
  slot: string;
  fingerprint: string;
  accountId: string;
  signal?: AbortSignal;
  trace?: Trace;
  render: (signal: AbortSignal) => Promise<PreviewImage>;
};

/** The stored picture, or a new one. Callers that wait for the same new picture share it. */
async function capture({ slot, fingerprint, accountId, signal, trace, render }: Capture): Promise<string> {
  const scope = scopeText(accountId);
  const stored = await skinPreviewStorage.read(slot, fingerprint, scope, signal);
  check(signal);
  logStudio(stored ? "preview.cache.hit" : "preview.cache.miss", trace);
  if (stored) return stored;
  // Inside the shared work `ended` counts, not the signal of the caller who happened to start it,
  // since others may be waiting for the same picture.
  return captures.join(`${slot}:${fingerprint}`, signal, async (ended) => {
    const { data } = await render(ended);
    check(ended);
    return skinPreviewStorage.write(slot, fingerprint, data, scope, ended);
  });
}

const pageSlot = (accountId: string, cacheId: string, pageId: string, viewport?: PreviewViewport) =>
  digest(withViewport([accountId, cacheId, pageId], viewport));

type PageRequest = { preview: SkinPreviewPlan; scene: GalleryPage; signal?: AbortSignal; trace?: Trace };

/** The address of one of a skin's pictures. */
export async function loadSkinPreview({ preview, scene, signal, trace }: PageRequest): Promise<string> {
  const { accountId, skinId, source, viewport, fingerprints, builtin } = preview;
  const cacheId = cacheIdOf(skinId, builtin);
  // Fingerprints stand in the order of `skinPreviewResources`: `product` is at 5 and `overview` at
  // 6. The scene has to come from that list, as an unknown id gives -1 and no fingerprint.
  const place = skinPreviewResources.findIndex(({ id }) => id === scene.id);
  const entry = { ...trace, scope: skinId };
  return capture({
    slot: await pageSlot(accountId, cacheId, scene.id, viewport),
    fingerprint: fingerprints[place]!,
    accountId,
    signal,
    trace: entry,
    async render(ended) {
      // Kept pages are all states of the `root` scene. Without a viewport the spread adds nothing,
      // and the window's size applies.
      const request: PreviewRequest = {
        surface: "chat",
        scene: "root",
        state: scene.state,
        ...viewport,
        signal: ended,
        trace: entry,
      };
      if (builtin) return renderChatPreview({ ...request, builtinCustom: skinId !== "system" });
      // Compiles at this point, inside `render`, so a stored picture costs no compilation here.
      return renderChatPreview({ ...request, artifact: await compileForPreview(skinId, source, ended) });
    },
  });
}

type StudioContext = { accountId: string; skinId: string; environment: string; viewport?: PreviewViewport };

const noInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/** Draws pictures for the studio. For pages that the gallery shows, too, both use the same stored picture. */
export async function renderSkinPreview(request: PreviewRequest, context: StudioContext): Promise<PreviewImage> {
  const { artifact, scene, state, width, height, signal, trace } = request;
  check(signal);
  // Trials take no picture, and without a project there is nothing to identify the skin by, so
  // both bypass the store.
  if (!artifact?.project || request.isTrial) return renderChatPreview(request);
  // An explicit size rules out every kept page but the overview: `drawer` at width 320 gets a slot
  // of its own below. `menu` without a size passes this test, yet matches no resource and ends up
  // there as well.
  const isPage = scene === "root" && (state === "overview" || (width === undefined && height === undefined));
  const page = isPage ? skinPreviewResources.find((one) => one.state === state) : undefined;
  const read = async (uri: string) => {
    check(signal);
    const image = await skinPreviewStorage.readImage(uri);
    check(signal);
    return image;
  };

  if (page) {
    const overview = { width: width ?? 390, height: height ?? 844, safeArea: noInsets };
    // The overview follows the size asked for, 390 × 844 by default and without insets; other
    // pages take the studio's viewport.
    const viewport = page.id === "overview" ? overview : context.viewport;
    const input = { ...context, viewport, source: JSON.stringify(artifact.project) };
    const preview = await prepareSkinPreview(input, signal);
    return read(await loadSkinPreview({ preview, scene: page, signal, trace }));
  }
  // The slot names the view and its size, the fingerprint the build, compiled version and
  // environment. A new version thus replaces the picture of the same view instead of adding
  // another.
  const { accountId, skinId, environment } = context;
  const uri = await capture({
    slot: await digest([accountId, skinId, scene, state, width, height]),
    fingerprint: await digest([...buildOf(), artifact.version, environment]),
    accountId,
    signal,
    trace,
    render: (ended) => renderChatPreview({ ...request, signal: ended }),
  });
  // `capture` answers with an address alone, so even a fresh picture is read back from the store.
  return read(uri);
}

type StoredPreview = { uri: string; fingerprint: string; stale?: boolean };

/**
 * Returns the last picture of a page without drawing it again. With an identity, also tells whether it is still up to
 * date.
 */
export async function readStoredSkinPreview(
  accountId: string,
  skinId: string,
  page: string,
  identity?: Pick<SkinPreviewInput, "source" | "environment" | "viewport">,
  viewport?: PreviewViewport,
): Promise<StoredPreview | undefined> {
  const known = identity && (await identify({ accountId, skinId, ...identity }));
  // With an identity, an unchanged copy of the built-in look is sought under the id that all
  // copies share; without one, under `skinId` itself.
  const slot = await pageSlot(accountId, known?.cacheId ?? skinId, page, identity?.viewport ?? viewport);
  const latest = await skinPreviewStorage.readLatest(slot);
  if (!latest || !known) return latest;
  const index = await skinPreviewStorage.readIndex(known.slot, known.key);
  const place = skinPreviewResources.findIndex(({ id }) => id === page);
  // Without a matching index, `index?.[place]` is undefined and the picture counts as stale, even
  // if preparing the skin would arrive at the same fingerprint.
  return { ...latest, stale: index?.[place] !== latest.fingerprint };
}
