import { Image } from "expo-image";
import { useEffect, useState, type ReactNode } from "react";
import { Pressable, StyleSheet, useWindowDimensions, View } from "react-native";
import Animated, {
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedScrollHandler,
  useDerivedValue,
  useSharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useTranslation } from "@/core/i18n";
import { PresetAssetImage } from "@/skins/assets/PresetAssetImage";
import type { PresetPicture } from "@/skins/assets/presets";
import { skinPreviewGallery } from "@/skins/previews/scenes";
import type { SkinRecord } from "@/skins/workspace/state";
import { canRenderPreview } from "@/slots/runtime";
import { useScreenFocused } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { SkinPreview } from "./SkinPreview";

const LAST = skinPreviewGallery.length - 1;

/** Which page is in view, and the position of a running swipe. */
export function usePager(start: number) {
  const window = useWindowDimensions();
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const [size, setSize] = useState({ width: window.width, height: window.height });
  const [current, setCurrent] = useState(start);
  const offset = useSharedValue(start * window.width);
  const { width } = size;
  const progress = useDerivedValue(() => Math.min(LAST, Math.max(0, offset.value / Math.max(1, width))), [width]);

  // Not every platform reports the end of a swipe, so the page is derived from the position.
  useAnimatedReaction(
    () => Math.round(progress.value * 100) / 100,
    (page) => {
      if (Number.isInteger(page)) scheduleOnRN(setCurrent, page);
    },
  );
  const show = (index: number, animated: boolean) => scroller.current?.scrollTo({ x: index * width, animated });
  return {
    scroller,
    ...size,
    setSize,
    current,
    progress,
    onScroll: useAnimatedScrollHandler((event) => {
      offset.value = event.contentOffset.x;
    }),
    /** Scrolls back to the current page: after a change of size the pager stands between two pages. */
    settle() {
      offset.value = current * width;
      show(current, false);
    },
    select(index: number, { animated = true } = {}) {
      if (!animated) setCurrent(index);
      show(index, animated);
    },
  };
}

export type PreviewPage = { id: string; title: string; state?: string; picture?: PresetPicture; uri: string };

type PreviewPagerProps = {
  pager: ReturnType<typeof usePager>;
  pages: PreviewPage[];
  skin: SkinRecord;
  /** Width divided by height, the same for every page. */
  aspectRatio: number;
  /** Whether the page in view may be drawn live while it has no picture. */
  live: boolean;
  isBuiltin: boolean;
  isPaused: boolean;
  onOpen: (index: number) => void;
  onPublished: (pageId: string, uri: string, sha256: string) => void;
  onSize: (uri: string, size: { width: number; height: number }) => void;
};

export function PreviewPager({ pager, pages, aspectRatio, onOpen, ...page }: PreviewPagerProps) {
  const { colors } = useTheme();
  const isFocused = useScreenFocused();
  const { width, height, current, settle } = pager;
  useEffect(() => {
    settle();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- only a new width moves the pages
  }, [width]);
  return (
    <View
      style={styles.fill}
      onLayout={({ nativeEvent: { layout } }) => {
        if (layout.width !== width || layout.height !== height) {
          pager.setSize({ width: layout.width, height: layout.height });
        }
      }}
    >
      <Animated.ScrollView
        ref={pager.scroller}
        horizontal
        pagingEnabled
        bounces={false}
        testID="skin-preview-pager"
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={pager.onScroll}
        onContentSizeChange={settle}
        contentOffset={{ x: current * width, y: 0 }}
      >
        {pages.map((shown, index) => (
          <View key={shown.id} style={{ width, height, padding: 8 }}>
            <PageFrame page={shown} onPress={() => onOpen(index)}>
              <View style={[styles.page, { aspectRatio, borderColor: colors.border }]}>
                <PageContent {...page} page={shown} height={height - 16} isActive={isFocused && index === current} />
              </View>
            </PageFrame>
          </View>
        ))}
      </Animated.ScrollView>
    </View>
  );
}

/**
 * A picture can be pressed to view it in full screen. A page that is drawn live contains buttons, so it must not be a
 * button itself.
 */
function PageFrame({ page, onPress, children }: { page: PreviewPage; onPress: () => void; children: ReactNode }) {
  const { t } = useTranslation();
  if (!page.uri && !page.picture) return <View style={styles.fill}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("message.previewImage", { name: page.title })}
      disabled={!page.uri}
      onPress={onPress}
      style={styles.fill}
    >
      {children}
    </Pressable>
  );
}

type PageContentProps = Omit<PreviewPagerProps, "pager" | "pages" | "aspectRatio" | "onOpen"> & {
  page: PreviewPage;
  height: number;
  isActive: boolean;
};

function PageContent({ page, skin, live, isBuiltin, isPaused, isActive, height, ...report }: PageContentProps) {
  const { id, state, picture, uri } = page;
  if (picture) {
    const onReady = (ready: string) => report.onPublished(id, ready, picture.asset.sha256);
    return <PresetAssetImage picture={picture} active={isActive && !isPaused} usage="gallery" onReady={onReady} />;
  }
  if (uri && canRenderPreview()) {
    return (
      <Image
        source={{ uri }}
        contentFit="contain"
        style={styles.fill}
        onLoad={({ source: { width, height } }) => width > 0 && height > 0 && report.onSize(uri, { width, height })}
      />
    );
  }
  if (!live || !isActive) return null;
  return (
    <SkinPreview
      skinId={skin.id}
      source={isBuiltin ? undefined : skin.projectJson}
      builtinCustom={isBuiltin && skin.id !== "system"}
      scene="root"
      state={state}
      height={height}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { height: "100%", maxWidth: "100%", alignSelf: "center", borderRadius: 16, borderWidth: 1, overflow: "hidden" },
});
