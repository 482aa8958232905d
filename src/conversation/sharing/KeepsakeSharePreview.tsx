/*
 * Offers the two places where messages become a picture: the bar shown while messages are being
 * chosen, and the page of a finished keepsake. Both rely on useKeepsakeExport for the content and
 * for saving or sharing, and both mount KeepsakeSharePage with the hook's pageProps as soon as
 * there is content, because the picture is taken of a mounted view. The bar mounts it far outside
 * the screen, while the other shows it to the user. From the bar, the chosen messages can also
 * become favorites or go into a quote.
 */
import { useRouter } from "expo-router";
import { useEffect, useState } from "react";
import { ActivityIndicator, Pressable, useWindowDimensions, View } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { useAvailableBeings } from "@/session/available";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { firstPaperLevel, useLacksPaper } from "@/ui/growth/paper";
import {
  IconButton,
  ProductButton,
  PageFooter,
  ProductHeader,
  ProductPage,
  ProductText,
  ScrollArea,
  Text,
} from "@/ui/kit";
import { keepsakeExportSupported } from "./exportKeepsakePage";
import { KeepsakeSharePage } from "./KeepsakeSharePage";
import { keepsakeRoute, type KeepsakeReference } from "./references";
import { useForwardFavorite } from "./useForwardFavorite";
import { useKeepsakeExport } from "./useKeepsakeExport";
import type { KeepsakeSelection } from "./useKeepsakeSelection";

const WIDEST_PAGE = 430;

/**
 * Up to 430, the page is as wide as the window. Beyond that it stops growing, so a window 800 wide
 * still makes a page of 430.
 */
const usePageWidth = () => Math.min(useWindowDimensions().width, WIDEST_PAGE);

/** Replaces the composer while the user chooses messages. */
export function KeepsakeSelectionBar({ selection, beingId }: { selection: KeepsakeSelection; beingId: string }) {
  const { references } = selection;
  // The key remounts Bar whenever the chosen references change. State held in Bar, such as
  // hasAskedForPaper, then starts afresh and doesn't outlast the selection it belongs to.
  return <Bar key={JSON.stringify(references)} selection={selection} beingId={beingId} references={references} />;
}

type BarProps = { selection: KeepsakeSelection; beingId: string; references: KeepsakeReference[] };

function Bar({ selection, beingId, references }: BarProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const width = usePageWidth();
  const being = useAvailableBeings().find((one) => one.beingId === beingId);
  const favorite = useForwardFavorite(beingId, references);
  const page = useKeepsakeExport({ beingId, being, references, onDone: selection.complete });
  const isEmpty = references.length === 0;
  // Exporting and saving a favorite lock each other out: all four actions below are disabled while
  // either one runs.
  const isBusy = page.action !== undefined || favorite.saving;
  const canExport = !isEmpty && !isBusy && keepsakeExportSupported();
  // Pictures from a phone conversation are left out of a quote. A selection of nothing else
  // therefore disables the quote action, though it can still be exported as an image.
  const stored = references.filter(({ source }) => source !== "phone_image");
  const lacksPaper = useLacksPaper();
  const [hasAskedForPaper, setAskedForPaper] = useState(false);
  // Appears only after the user has tried to make a quote, and goes away once lacksPaper turns
  // false.
  const noPaper = hasAskedForPaper && lacksPaper && t("growth.keepsakesFromLevel", { level: firstPaperLevel });
  // One message is shown at a time: the selection's error comes first, then the missing paper,
  // then the export's failure.
  const problem = selection.error || noPaper || (page.failure && t(page.failure));
  return (
    <View
      className="gap-1 border-t px-3 pb-2 pt-1"
      style={{ borderColor: colors.border, backgroundColor: colors.surface }}
    >
      <View className="min-h-11 flex-row items-center">
        <ProductText role="label" aria-live="polite" className="flex-1 pl-2">
          {t("growth.selectedMessages", { count: selection.selected.size })}
        </ProductText>
        <IconButton icon="x" label={t("growth.cancel")} tone="secondary" onPress={selection.cancel} />
      </View>
      {problem !== "" && (
        <ProductText role="caption" tone="danger" aria-live="polite" className="px-2">
          {problem}
        </ProductText>
      )}
      <View className="flex-row">
        <BarAction
          icon={favorite.saved ? "check" : "bookmark"}
          label={t(favorite.saved ? "growth.favorited" : "growth.favorite")}
          busy={favorite.saving}
          disabled={isEmpty || isBusy || favorite.saved}
          onPress={() => void favorite.save()}
        />
        <BarAction
          icon="book-open"
          label={t("growth.makeQuote")}
          disabled={stored.length === 0 || isBusy}
          onPress={() => {
            // Without a keepsake style, nothing can be made on the next page, and the selection would be lost.
            if (lacksPaper) return setAskedForPaper(true);
            // The references in stored belong to this render, so the delayed navigation still has
            // them after the selection has ended.
            selection.cancel();
            // The selection blocks navigation until its end has been rendered.
            setTimeout(() => router.navigate(keepsakeRoute(beingId, ...stored)));
          }}
        />
        <BarAction
          icon="download"
          label={t("growth.saveImage")}
          busy={page.action === "save"}
          disabled={!canExport || page.saved}
          onPress={() => void page.run("save")}
        />
        <BarAction
          icon="share-2"
          label={t("growth.sharePicture")}
          busy={page.action === "share"}
          disabled={!canExport}
          onPress={() => void page.run("share")}
        />
      </View>
      {page.content && (
        <View aria-hidden pointerEvents="none" style={{ position: "absolute", top: 0, left: -10_000 }}>
          <KeepsakeSharePage {...page.pageProps} beingId={beingId} being={being} content={page.content} width={width} />
        </View>
      )}
    </View>
  );
}

type BarActionProps = { icon: string; label: string; busy?: boolean; disabled: boolean; onPress: () => void };

/**
 * A busy action is usually disabled as well, but it keeps its full opacity and shows a spinner in
 * place of its icon. That sets it apart from the other disabled actions, which fade to 0.4.
 */
function BarAction({ icon, label, busy = false, disabled, onPress }: BarActionProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={disabled}
      onPress={onPress}
      className="min-h-14 flex-1 items-center justify-center gap-1 active:opacity-65"
      style={{ opacity: disabled && !busy ? 0.4 : 1 }}
    >
      {busy ? (
        <ActivityIndicator size={20} color={colors.accent} />
      ) : (
        <PresentationIcon name={icon} size={20} color={colors.accent} />
      )}
      <Text numberOfLines={1} className="font-geist text-[11px]/[16px] text-ostrel-secondary">
        {label}
      </Text>
    </Pressable>
  );
}

type KeepsakeSharePreviewProps = { beingId: string; savedWorkId: string; onClose: () => void };

/** Shows a keepsake of forwarded messages on its own page. */
export function KeepsakeSharePreview({ beingId, savedWorkId, onClose }: KeepsakeSharePreviewProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const width = usePageWidth();
  const being = useAvailableBeings().find((one) => one.beingId === beingId);
  const onDone = (text: string) => showFeedback({ kind: "success", text });
  // The keepsake is identified by savedWorkId, so no references are passed.
  const page = useKeepsakeExport({ beingId, being, references: [], savedWorkId, onDone });
  const { show } = page;
  // Asks for the page without waiting for a tap. Until there is content, the body shows a spinner,
  // or the failure if there is one.
  useEffect(() => {
    show();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, when the page opens
  }, []);
  // While one action runs, both buttons are disabled. The save button also stays disabled once the
  // picture has been saved.
  const canExport = page.action === undefined && keepsakeExportSupported();
  // Only the button whose own action is running shows as busy.
  const button = (label: string, action: "save" | "share", disabled: boolean) => (
    <View className="flex-1">
      <ProductButton
        label={t(label)}
        variant={action === "save" ? "secondary" : "primary"}
        busy={page.action === action}
        action={{ accessibilityLabel: t(label), disabled, onPress: () => void page.run(action) }}
      />
    </View>
  );
  return (
    <ProductPage>
      <ProductHeader title={t("growth.works")} onBack={onClose} />
      <ScrollArea className="flex-1" contentContainerClassName="grow items-center">
        {page.content ? (
          <KeepsakeSharePage {...page.pageProps} beingId={beingId} being={being} content={page.content} width={width} />
        ) : (
          <View className="grow items-center justify-center p-6">
            {page.failure ? (
              <ProductText tone="danger">{t(page.failure)}</ProductText>
            ) : (
              <ActivityIndicator color={colors.accent} />
            )}
          </View>
        )}
      </ScrollArea>
      <PageFooter className="flex-row gap-3">
        {button("growth.saveImage", "save", !canExport || page.saved)}
        {button("growth.sharePicture", "share", !canExport)}
      </PageFooter>
    </ProductPage>
  );
}
