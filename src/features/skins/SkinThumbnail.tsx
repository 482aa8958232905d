/*
 * Draws the card picture of a skin. A preset shows its published picture; for another skin the
 * device renders a picture of the overview scene, or shows a live preview where it cannot render
 * one. Work starts only while the screen has focus and the card is visible. The picture hook
 * stores each result and failure with a string of all its inputs, so a result for older inputs is
 * never shown for newer ones.
 */
import { Image } from "expo-image";
import { useEffect, useMemo, useState } from "react";
import { ActivityIndicator, useWindowDimensions, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { files } from "@/platform/files";
import { useAppStore } from "@/session/store";
import { PresetAssetImage } from "@/skins/assets/PresetAssetImage";
import { pictureKey } from "@/skins/assets/presets";
import { skinPreviewStorage } from "@/skins/previews/previewStorage";
import { skinPreviewOverview, type PreviewViewport } from "@/skins/previews/scenes";
import { isBuiltinSkinProject, loadSkinPreview, prepareSkinPreview } from "@/skins/previews/skinPreviews";
import { skinIsCompatible } from "@/skins/project/format";
import { useSkinStore, type PresetSkin, type SkinRecord } from "@/skins/workspace/state";
import { canRenderPreview, chatDefinition } from "@/slots/runtime";
import { useScreenFocused } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";
import { SkinPreview } from "./SkinPreview";
import { useBaseTheme } from "./useBaseTheme";
import { useSkinPreviewEnvironment } from "./useSkinPreviewEnvironment";

/**
 * Shared by the placeholder box and the live preview before it is drawn, so the card does not jump
 * when one replaces the other.
 */
const HEIGHT = 168;

type SkinThumbnailProps = { skin: SkinRecord | PresetSkin; visible?: boolean };

/**
 * Shows two bubbles in a skin's look. Presets have a published picture; for the user's own skins this device takes one.
 */
export function SkinThumbnail({ skin, visible = false }: SkinThumbnailProps) {
  const { language } = useTranslation();
  const { resolvedTheme } = useBaseTheme();
  // `visible` is false by default, so a card whose parent does not pass it never becomes active.
  const active = useScreenFocused() && visible;
  // Only presets carry a `release`; this check also narrows the type for the lines below.
  if (!("release" in skin)) return <OwnThumbnail skin={skin} active={active} />;
  // If nothing was published for this language and theme, the card renders nothing at all.
  const picture = skin.release.overview[pictureKey(language, resolvedTheme)];
  return picture ? <PresetAssetImage picture={picture} active={active} usage="overview" /> : null;
}

/**
 * `uri` is the address for display, and the measured width and height give the card its aspect
 * ratio.
 */
type Picture = { owner: string; uri: string; width: number; height: number };

function OwnThumbnail({ skin, active }: { skin: SkinRecord; active: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const verdict = useSkinStore((state) => state.compatibility[skin.id]);
  const isCompatible = skinIsCompatible(skin, verdict, chatDefinition.version);
  const isBuiltin = useMemo(() => isBuiltinSkinProject(skin.projectJson), [skin.projectJson]);
  const { picture, hasFailed } = usePicture(skin, active && isCompatible);

  // The live preview exists only while the card is active. Scrolling it away unmounts it, which
  // also resets its runtime.
  if (!canRenderPreview() && isCompatible && active) {
    // A project equal to the built-in look is passed as a flag without its source, so the preview
    // has no source to compile.
    const look = isBuiltin ? { builtinCustom: true } : { source: skin.projectJson };
    return <SkinPreview skinId={skin.id} card placeholderHeight={HEIGHT} {...look} />;
  }
  // Does not ask for `active`, so a finished picture stays when the card leaves the view.
  if (isCompatible && picture) {
    return (
      <Image
        source={{ uri: picture.uri }}
        contentFit="contain"
        style={{ borderRadius: 16, aspectRatio: picture.width / picture.height }}
      />
    );
  }
  // Incompatibility comes first, since no picture is attempted for such a skin. Without a notice
  // the box shows a spinner, and only while active.
  const notice = !isCompatible ? "skinStudio.adaptToPreview" : hasFailed ? "skinStudio.previewFailed" : undefined;
  return (
    <View
      style={{
        height: HEIGHT,
        borderRadius: 16,
        padding: 16,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: colors.soft,
      }}
    >
      {notice ? (
        <ProductText role="caption" tone="secondary" style={{ textAlign: "center" }}>
          {t(notice)}
        </ProductText>
      ) : (
        active && <ActivityIndicator color={colors.muted} />
      )}
    </View>
  );
}

/** Takes the picture when the card comes into view, and again only when something in it has changed. */
function usePicture({ id: skinId, projectJson: source }: SkinRecord, active: boolean) {
  const accountId = useAppStore((state) => state.userId) ?? "";
  const environment = useSkinPreviewEnvironment(skinId);
  const window = useWindowDimensions();
  // Rounded because the size is part of the owner: 411.43 and 411.4 both give 411, so a tiny
  // difference does not cause a new picture.
  const size = { width: Math.round(window.width), height: Math.round(window.height) };
  const viewport: PreviewViewport = { ...size, safeArea: { top: 0, right: 0, bottom: 0, left: 0 } };
  // `environment` and `viewport` are compared by content here. The viewport is a new object on
  // each render and would restart the effect if it were a dependency itself.
  const owner = JSON.stringify([accountId, skinId, source, environment, viewport]);
  const [picture, setPicture] = useState<Picture>();
  const [failed, setFailed] = useState("");

  useEffect(() => {
    // A picture that already matches is not taken again when the card comes back into view. A
    // failed one is tried again then, because `active` has changed.
    if (!active || !accountId || !canRenderPreview() || picture?.owner === owner) return;
    const controller = new AbortController();
    const { signal } = controller;
    const take = async () => {
      const preview = await prepareSkinPreview({ accountId, skinId, source, environment, viewport }, signal);
      const uri = await loadSkinPreview({ preview, scene: skinPreviewOverview, signal });
      // The size is read from the stored address, before that is turned into the one for display.
      const { width, height } = await skinPreviewStorage.readSize(uri);
      const shown = await files.displayUri(uri);
      if (!signal.aborted) setPicture({ owner, uri: shown, width, height });
    };
    setFailed("");
    // An abort may reject as well, so only a failure of the current run is recorded.
    take().catch(() => {
      if (!signal.aborted) setFailed(owner);
    });
    return () => controller.abort();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the owner names everything that the picture depends on
  }, [owner, active]);
  // While a new picture is being taken, the old one no longer matches and the placeholder appears.
  return { picture: picture?.owner === owner ? picture : undefined, hasFailed: failed === owner };
}
