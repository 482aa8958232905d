/*
 * Lets someone page through a skin's gallery and then apply it. The route picks the skin and the
 * starting page; a preset first goes through a loader that finds its release, while other skins go
 * straight to the shared content. The content merges published pictures with the images of the
 * gallery hook into one list of pages, which the pager, the tabs and the full-screen viewer all
 * read, and the pager's current index also decides which status is shown. A string made of
 * account, skin and look ties the open viewer and a failed apply to what they belong to, so both
 * drop out of sight when it changes.
 */
import { Stack } from "expo-router";
import { useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, View, type HostInstance } from "react-native";
import { useReducedTransparency } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import { useAppStore } from "@/session/store";
import { AssetSpinner, PresetAssetImage, RetryButton } from "@/skins/assets/PresetAssetImage";
import {
  getCachedPresetRelease,
  isPresetSkin,
  loadPresetRelease,
  pictureKey,
  type PresetRelease,
} from "@/skins/assets/presets";
import { usePresetDirectory } from "@/skins/assets/usePresetDirectory";
import { previewViewports, skinPreviewGallery, type PreviewViewportKey } from "@/skins/previews/scenes";
import { isBuiltinSkinProject } from "@/skins/previews/skinPreviews";
import { skinIsCompatible } from "@/skins/project/format";
import { availableSkins, useSkinStore, type SkinRecord } from "@/skins/workspace/state";
import { canRenderPreview, chatDefinition } from "@/slots/runtime";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { Presentation, useInsets, useScreenFocused } from "@/slots/seam";
import { useTheme, withAlpha } from "@/slots/theme";
import { PrimaryButton, ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";
import { FullscreenImageViewer } from "@/ui/media/FullscreenImageViewer";
import { BlurTarget, BlurTargetContext, FrostedBackdrop } from "./FrostedBackdrop";
import { PreviewPager, usePager, type PreviewPage } from "./PreviewPager";
import { previewStatus } from "./previewStatus";
import { PreviewTabs } from "./PreviewTabs";
import { SkinStudioAccess, useStudioOpen } from "./SkinStudioAccess";
import { useApplySkin } from "./useApplySkin";
import { useBaseTheme } from "./useBaseTheme";
import { useGalleryImages } from "./useGalleryImages";
import { useSkinPreviewEnvironment } from "./useSkinPreviewEnvironment";
import { isWorn, useWornSkin } from "./wornSkin";

/** Shows a skin page by page before it is put on. */
export function SkinPreviewPage() {
  // The address alone decides what is opened, so both parameters may name something that does not
  // exist.
  const skinId = useParameter("skinId");
  // An empty scene falls back too, which `??` would let through.
  const scene = useParameter("scene") || "phone-list";
  const isPreset = isPresetSkin(skinId);
  // An unknown scene gives -1 from `findIndex`, and `Math.max(0, -1)` turns that into 0, the first
  // page. The pages are later indexed with this number, so it must not be negative.
  const start = Math.max(
    0,
    skinPreviewGallery.findIndex(({ id }) => id === scene),
  );
  const page = { skinId, start };
  // The key resets the preview when another skin or page is opened.
  const key = `${skinId} ${start}`;
  // The system's look and presets pass the gate even while the studio is closed; other skins need
  // it open.
  return (
    <SkinStudioAccess system={skinId === "system" || isPreset}>
      {isPreset ? <PresetPreviewLoader key={key} {...page} /> : <SkinPreviewContent key={key} {...page} />}
    </SkinStudioAccess>
  );
}

/**
 * `preset` doubles as the mode switch: the content treats a skin as a preset exactly when a
 * release is given.
 */
type ContentProps = { skinId: string; start: number; preset?: PresetRelease };

/** Loads a preset's release first, because it lists the published pictures. */
function PresetPreviewLoader({ skinId, start }: ContentProps) {
  const { t } = useTranslation();
  const goBack = useGoBack("/skins");
  const isFocused = useScreenFocused();
  const directory = usePresetDirectory(isFocused);
  const skin = useSkinStore(({ workspace }) => workspace.presetSkins?.find(({ id }) => id === skinId));
  // The release is kept with the project it was loaded for, so that it can be ignored once the
  // skin's project changes.
  const [loaded, setLoaded] = useState<{ projectJson: string; release: PresetRelease }>();
  const [hasFailed, setFailed] = useState(false);
  const [retries, setRetries] = useState(0);
  const projectJson = skin?.projectJson;
  // A cached release wins and avoids a request. Otherwise the loaded one counts only while its
  // project is still the current one: after an update from project A to B, a release stored for A
  // gives undefined and a new load starts.
  const release =
    (skin && getCachedPresetRelease(skinId, skin.release.manifest)) ??
    (loaded?.projectJson === projectJson ? loaded?.release : undefined);
  // Stays false while the skin itself is unknown, because there is no project to load a release
  // for yet.
  const isMissing = projectJson !== undefined && !release;

  // Runs again when the skin, its project, the focus or the retry count changes. Losing focus
  // aborts a running load, and coming back starts a new one if the release is still missing.
  useEffect(() => {
    if (!isMissing || !isFocused) return;
    const controller = new AbortController();
    const { signal } = controller;
    setFailed(false);
    // Both handlers check the signal, so a load that was given up can neither store an old release
    // nor show its abort as a failure.
    loadPresetRelease(skinId, projectJson, signal).then(
      (found) => !signal.aborted && setLoaded({ projectJson, release: found }),
      () => !signal.aborted && setFailed(true),
    );
    return () => controller.abort();
  }, [skinId, projectJson, isMissing, isFocused, retries]);

  if (release) return <SkinPreviewContent skinId={skinId} start={start} preset={release} />;
  // Three cases offer a retry: the release failed to load, the directory failed, or the directory
  // is ready but does not contain this preset. In other cases something is still expected, so the
  // spinner stays.
  const isLost = hasFailed || directory.status === "failed" || (directory.status === "ready" && !skin);
  // Either step may have failed, so both start again. The count is a dependency of the effect
  // above; raising it repeats the load even if nothing else has changed.
  const retry = () => {
    directory.retry();
    setRetries((count) => count + 1);
  };
  return (
    <ProductPage>
      <ProductHeader title={t("skinStudio.preview")} onBack={goBack} />
      <View className="flex-1 items-center justify-center">
        {isLost ? <RetryButton retry={retry} /> : <AssetSpinner />}
      </View>
    </ProductPage>
  );
}

/**
 * The system's look is not looked up in the workspace, so it gets a record of its own here. As a
 * constant of the module it stays the same object across renders.
 */
const systemSkin: SkinRecord = {
  id: "system",
  name: "",
  projectJson: JSON.stringify(presentationSource),
  revision: "0",
  valid: true,
  updatedAt: 0,
};

/** The size of published pictures whose shape is closest to this screen's. */
function nearestViewport(shape: number): PreviewViewportKey {
  // Compares width divided by height, not the size itself. For a screen of 0.46, a viewport of
  // 0.50 is 0.04 away and one of 0.56 is 0.10 away, so the first wins.
  const distance = (key: PreviewViewportKey) => {
    const { width, height } = previewViewports[key];
    return Math.abs(width / height - shape);
  };
  const keys: PreviewViewportKey[] = ["small", "standard", "large"];
  // The strict `<` keeps the earlier key on a tie, so "small" goes before "standard" and
  // "standard" before "large".
  return keys.reduce((best, key) => (distance(key) < distance(best) ? key : best));
}

/** The skin that an address names, and whether this version of the app can draw it. */
function useNamedSkin(skinId: string, isPreset: boolean) {
  // An id that is not listed gives undefined, and the page then says that the skin is unavailable.
  const listed = useSkinStore(({ workspace }) => availableSkins(workspace).find(({ id }) => id === skinId));
  const verdict = useSkinStore((state) => state.compatibility[skinId]);
  const skin = skinId === "system" ? systemSkin : listed;
  const isCompatible = skin !== undefined && skinIsCompatible(skin, verdict, chatDefinition.version);
  const source = skin?.projectJson ?? "";
  // Remembered per source, so the check is not repeated on each render. A preset does not count as
  // built-in here, whatever its source holds.
  const isBuiltin = useMemo(() => !isPreset && isBuiltinSkinProject(source), [isPreset, source]);
  // The system's look and presets count as usable without a compatibility verdict; other skins
  // need one that passes.
  return { skin, source, isBuiltin, isUsable: skinId === "system" || isPreset || isCompatible };
}

function SkinPreviewContent({ skinId, start, preset }: ContentProps) {
  const { t, language } = useTranslation();
  const { resolvedTheme } = useBaseTheme();
  const window = useWindowDimensions();
  const insets = useInsets();
  const goBack = useGoBack("/skins");
  const accountId = useAppStore((state) => state.userId) ?? "";
  const { skin, source, isBuiltin, isUsable } = useNamedSkin(skinId, preset !== undefined);

  const shape = nearestViewport(window.width / window.height);
  // Presets imitate the viewport whose pictures were published. Other skins leave it undefined and
  // take the size of this window.
  const viewport = preset ? previewViewports[shape] : undefined;
  const { width, height } = viewport ?? window;
  const look = pictureKey(language, resolvedTheme);
  const environment = useSkinPreviewEnvironment(skinId, viewport);
  const pager = usePager(start);
  // JSON keeps the three parts apart, so different combinations cannot run together into the same
  // string. A change of account, skin, language or theme gives a new owner.
  const owner = JSON.stringify([accountId, skinId, look]);
  const gallery = useGalleryImages({
    owner,
    accountId,
    skinId,
    source,
    environment,
    viewport,
    isUsable,
    isPreset: preset !== undefined,
    currentPage: pager.current,
  });
  const [viewer, setViewer] = useState<{ index: number; owner: string }>();
  // Image sizes by address, as the pager reports them. The full-screen view needs them for pages
  // without a published picture.
  const [sizes, setSizes] = useState<Record<string, { width: number; height: number }>>({});
  const blurTarget = useRef<HostInstance>(null);

  // Undefined for skins that are not presets, and for a look, shape or page that has no published
  // picture.
  const pictureOf = (pageId: string) => preset?.images[look]?.gallery[shape]?.[pageId];
  const shownPages = skinPreviewGallery.map(({ id, title, state }) => {
    const picture = pictureOf(id);
    const known = gallery.pages[id];
    // For a preset, a kept image counts only while its fingerprint equals the hash of the
    // published picture. After a new picture is published the two differ, and the page gets no
    // address until the new one is kept. Other skins skip this comparison.
    const isOutdated = preset && known?.fingerprint !== picture?.asset.sha256;
    return { id, title: t(title), state, picture, uri: isOutdated ? "" : (known?.uri ?? "") };
  });
  // The status describes the page in view, not the whole gallery, so it can change with a swipe.
  // The pager's index must lie within the list.
  const status = previewStatus({
    isPreset: preset !== undefined,
    isUsable,
    isBuiltin,
    planError: gallery.planError,
    planned: gallery.planned,
    image: gallery.pages[shownPages[pager.current]!.id],
  });
  // Comparing owners closes the viewer by itself when the look or account changes, without an
  // effect that clears the state.
  const isViewerOpen = viewer?.owner === owner;

  return (
    <BlurTargetContext.Provider value={blurTarget}>
      <ProductPage edges={[]}>
        <Stack.Screen options={{ gestureEnabled: false }} />
        <BlurTarget ref={blurTarget} style={StyleSheet.absoluteFill} pointerEvents="none">
          <Presentation name="Background" data={{}} />
        </BlurTarget>
        <Glass style={{ paddingTop: insets.top }}>
          <ProductHeader title={t("skinStudio.preview")} onBack={goBack} />
        </Glass>
        {skin ? (
          <>
            <PreviewPager
              pager={pager}
              pages={shownPages}
              skin={skin}
              aspectRatio={width / height}
              live={isUsable && (isBuiltin || (!canRenderPreview() && gallery.hasPlan))}
              isBuiltin={isBuiltin}
              isPaused={isViewerOpen}
              onOpen={(index) => setViewer({ index, owner })}
              onPublished={gallery.keep}
              onSize={(uri, size) => setSizes((known) => ({ ...known, [uri]: size }))}
            />
            <View
              testID="skin-preview-controls"
              style={{ gap: 12, paddingTop: 12, paddingHorizontal: 12, paddingBottom: Math.max(12, insets.bottom) }}
            >
              <PreviewNotice
                status={status}
                isLive={!preset && !canRenderPreview() && !gallery.planError}
                retry={status === "skinStudio.previewFailed" || gallery.planError ? gallery.retry : undefined}
              />
              {/* The names run on to the edges of the screen. */}
              <View style={{ marginHorizontal: -12 }}>
                <PreviewTabs
                  titles={shownPages.map(({ title }) => title)}
                  current={pager.current}
                  progress={pager.progress}
                  onSelect={pager.select}
                />
              </View>
              <ApplyButton skin={skin} isUsable={isUsable} owner={owner} />
            </View>
          </>
        ) : (
          <View className="flex-1 items-center justify-center">
            <ProductText tone="secondary">{t("skinStudio.unavailable")}</ProductText>
          </View>
        )}
        <PageViewer
          pages={shownPages}
          index={isViewerOpen ? viewer.index : undefined}
          onIndexChange={(index) => {
            // The pager behind the viewer follows at once and without animation, so closing the
            // viewer reveals the page that was last viewed.
            setViewer({ index, owner });
            pager.select(index, { animated: false });
          }}
          onClose={() => setViewer(undefined)}
          onPublished={gallery.keep}
          sizeOf={({ uri, picture }) => {
            // The published picture knows its size best, then comes the size reported after
            // drawing; the viewport or window stands in until one is known.
            const size = picture ?? sizes[uri] ?? viewport ?? window;
            // The smaller ratio makes the whole picture fit. A picture of 400 by 800 in a pager of
            // 300 by 500 gets min(0.75, 0.625) = 0.625, so it measures 250 by 500.
            const scale = Math.min(pager.width / size.width, pager.height / size.height);
            return { width: size.width * scale, height: size.height * scale };
          }}
        />
      </ProductPage>
    </BlurTargetContext.Provider>
  );
}

type PageViewerProps = {
  pages: PreviewPage[];
  /** Index of the page that is viewed in full screen, if any. */
  index?: number;
  onIndexChange: (index: number) => void;
  onClose: () => void;
  /**
   * The hash must be that of the picture behind `uri`, because the page list compares it to decide
   * whether a kept image is still current.
   */
  onPublished: (pageId: string, uri: string, sha256: string) => void;
  /** The size of a page in the pager, from which the full-screen view grows. */
  sizeOf: (page: PreviewPage) => { width: number; height: number };
};

/**
 * Stays mounted while closed: an undefined index only makes the viewer invisible, and 0 then fills
 * in as its starting index.
 */
function PageViewer({ pages, index, onIndexChange, onClose, onPublished, sizeOf }: PageViewerProps) {
  const images = pages.map((page) => {
    const { width, height } = sizeOf(page);
    return { originalURI: page.uri, previewURI: page.uri, previewWidth: width, previewHeight: height };
  });
  // Draws the published picture of a page and hands its address back once it is ready, so that the
  // page list can use it from then on. A page without a picture draws nothing.
  const drawPublished = (place: number) => {
    const { picture, id } = pages[place]!;
    const keep = (uri: string) => picture && onPublished(id, uri, picture.asset.sha256);
    return picture && <PresetAssetImage picture={picture} active usage="gallery" onReady={keep} />;
  };
  return (
    <FullscreenImageViewer
      visible={index !== undefined}
      onClose={onClose}
      initialIndex={index ?? 0}
      onIndexChange={onIndexChange}
      renderPlaceholder={pages.some(({ picture }) => picture) ? drawPublished : undefined}
      images={images}
    />
  );
}

/** Frosted glass behind controls that stand over the page's background. */
function Glass({ children, style }: { children?: ReactNode; style?: object }) {
  const { colors } = useTheme();
  const isReduced = useReducedTransparency();
  const content = <View style={[{ backgroundColor: withAlpha(colors.surface, 0.25) }, style]}>{children}</View>;
  // With reduced transparency an opaque surface replaces the blur, and the same tinted content
  // lies on top of it.
  if (isReduced) return <View style={{ backgroundColor: colors.surfaceRaised }}>{content}</View>;
  return <FrostedBackdrop>{content}</FrostedBackdrop>;
}

type PreviewNoticeProps = { status?: string; isLive: boolean; retry?: () => void };

function PreviewNotice({ status, isLive, retry }: PreviewNoticeProps) {
  const { t } = useTranslation();
  // The note about live drawing takes precedence over the status, but a retry that was passed in
  // still appears beside it.
  const text = isLive ? "skinStudio.previewUnavailable" : status;
  if (!text) return null;
  return (
    <View testID="skin-preview-status" className="items-center self-center overflow-hidden rounded-full">
      <Glass style={{ flexDirection: "row", alignItems: "center", gap: 12, paddingHorizontal: 14, minHeight: 32 }}>
        <ProductText role="caption" aria-live="polite">
          {t(text)}
        </ProductText>
        {retry && (
          <ProductText role="caption" tone="accent" accessibilityRole="button" onPress={retry} style={styles.retry}>
            {t("skinStudio.retryPreview")}
          </ProductText>
        )}
      </Glass>
    </View>
  );
}

type ApplyButtonProps = { skin: SkinRecord; isUsable: boolean; owner: string };

function ApplyButton({ skin, isUsable, owner }: ApplyButtonProps) {
  const { t } = useTranslation();
  const worn = useWornSkin();
  const isOpen = useStudioOpen();
  // Kept with its owner, so a message about one skin or look does not appear under another.
  const [failed, setFailed] = useState<{ owner: string; message: string }>();
  const { applyingId, apply } = useApplySkin((message) => setFailed({ owner, message }));
  const isApplying = applyingId !== undefined;
  const isPreset = isPresetSkin(skin.id);
  // Skins of the user's own also need an open studio. A usable one with the studio closed gives
  // false, while a usable preset still gives true.
  const canApply = isUsable && (skin.id === "system" || isPreset || isOpen);
  const active = isWorn(worn, skin);
  // The order matters: work in progress hides the other labels, and a skin that is fully worn is
  // not offered again. If its id is applied but `isWorn` is false, the button offers the update.
  const label = () => {
    if (isApplying) return isPreset ? "versionAssets.loading" : "skinStudio.applying";
    if (active) return "skinStudio.active";
    return worn.appliedId === skin.id ? "skinStudio.applyUpdate" : "skinStudio.useThisSkin";
  };
  return (
    <>
      {failed?.owner === owner && (
        <ProductText role="caption" tone="danger" aria-live="polite" style={{ textAlign: "center" }}>
          {failed.message}
        </ProductText>
      )}
      <PrimaryButton
        label={t(label())}
        busy={isApplying}
        disabled={isApplying || active || !canApply}
        onPress={() => {
          // Removes the last failure before a new attempt. A new one arrives through the callback
          // given to `useApplySkin`, so the promise is not awaited.
          setFailed(undefined);
          void apply(skin);
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({ retry: { paddingVertical: 8 } });
