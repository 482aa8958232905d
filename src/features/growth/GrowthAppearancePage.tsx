/*
 * Shows the unlocked assets of one kind as tiles and puts the chosen one on a being or on the
 * user's own avatar. Route parameters set the first kind, target and being; local state takes over
 * from there, except in the frame picker, where kind and target stay tied to the parameters. The
 * page resolves these to a wearer and a field of the appearance, and both decide what the tiles
 * say and do. A press sends a request through a runner shared with the restore action, or opens
 * the keepsake page for kinds that aren't worn.
 */
import { useLocalSearchParams, useRouter } from "expo-router";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { GrowthAsset } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import type { BeingIdentity } from "@/data/projections/chats";
import { getAvailableGrowthAssetKeys, useGrowthAppearance, useGrowthStore } from "@/session/account/growth";
import { useAvailableBeings } from "@/session/available";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { isCoverFor } from "@/ui/growth/paper";
import {
  ChoiceChip,
  ProductButton,
  ProductOption,
  ProductSurface,
  ProductText,
  ScrollArea,
  UserAvatar,
} from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { BeingChoice } from "@/ui/pickers/BeingChoice";
import { ConfirmDialog, ProductBottomSheet, SheetHead } from "@/ui/sheets";
import { assetName, GrowthAssetPreview } from "./GrowthAssetPreview";
import { GrowthShell } from "./GrowthShell";
import { PageLink } from "./PageLink";

/**
 * The order here is the order of the chips. Each name is matched against an asset's `kind` and
 * also completes a translation key, such as "growth.theme", so a new entry needs both.
 */
const kinds = ["theme", "background", "bubble", "frame", "quote", "recap", "cover", "album"] as const;
type Kind = (typeof kinds)[number];
type Target = "user" | "being";

/**
 * For the kinds that a being wears: the field of its appearance that names the asset. The other kinds are for
 * keepsakes.
 */
const wornAs: Partial<Record<Kind, "themeAssetKey" | "backgroundAssetKey" | "bubbleAssetKey" | "avatarFrameAssetKey">> =
  {
    theme: "themeAssetKey",
    background: "backgroundAssetKey",
    bubble: "bubbleAssetKey",
    frame: "avatarFrameAssetKey",
  };

/**
 * Applies what the user has unlocked by levelling up. Opened with the kind "frame", it is the frame picker of the pages
 * that edit an avatar.
 */
export function GrowthAppearancePage() {
  const { t } = useTranslation();
  const router = useRouter();
  const params = useLocalSearchParams<{ kind?: string; target?: string; being_id?: string }>();
  const picksFrame = params.kind === "frame";
  // Anything but "user", including a missing parameter, means a being.
  const askedTarget: Target = params.target === "user" ? "user" : "being";
  // An unknown or missing kind starts on "theme". The parameter counts only for the first render,
  // so a later change of it doesn't move the tab.
  const [tab, setTab] = useState<Kind>(kinds.find((name) => name === params.kind) ?? "theme");
  const [chosenTarget, setTarget] = useState(askedTarget);
  const [chosenId, setChosenId] = useState(params.being_id ?? "");
  const kind = picksFrame ? "frame" : tab;
  // Undefined for "quote", "recap", "cover" and "album". That is what switches the page from
  // applying an asset to creating a keepsake with it.
  const place = wornAs[kind];
  // Only a frame can go on the user's avatar. The chosen target isn't reset on other tabs: with
  // "user" chosen, "bubble" addresses the being, and going back to "frame" addresses the user
  // again.
  const isForUser = kind === "frame" && (picksFrame ? askedTarget : chosenTarget) === "user";

  // In the picker, a being named by the route wins over the local choice. An empty id leaves the
  // selection to the defaults in `useChosenBeing`.
  const being = useChosenBeing((picksFrame && params.being_id) || chosenId);
  // An empty string stands for the user, and undefined means that there is nobody to dress.
  // Compare with undefined, because a test for truthiness would lock out the user.
  const wearer = isForUser ? "" : being?.beingId;
  const assets = useUnlocked(kind);
  const worn = useGrowthAppearance(being?.beingId);
  const userFrame = useGrowthStore(({ state }) => state?.userAvatarFrameAssetKey);
  // For kinds without a field this is undefined, so none of their tiles is marked as applied and
  // there is no button to remove one.
  const applied = isForUser ? userFrame : place && worn?.[place];
  const { busy, apply, restore } = useAppearanceChange();
  // One state for both overlays, so the being sheet and the restore dialog can't be open together.
  const [openSheet, setOpenSheet] = useState<"being" | "restore">();
  const cannotApply = busy || wearer === undefined;

  // An empty key takes off what is worn. It can't reach the navigation below, since the button
  // that passes it shows only while something is applied, which requires a kind with a field.
  function use(assetKey: string) {
    if (wearer === undefined) return;
    if (place) void apply(wearer, kind, assetKey);
    else router.navigate({ pathname: "/growth/work", params: { being_id: wearer, asset: assetKey } });
  }

  return (
    <GrowthShell title={t(picksFrame ? "benefits.chooseFrame" : "growth.appearance")}>
      <ProductText role="caption" tone="secondary">
        {t(picksFrame ? "growth.framePickerHint" : "growth.resourceHint")}
      </ProductText>
      {!picksFrame && <KindTabs chosen={kind} onChoose={setTab} />}
      {!picksFrame && kind === "frame" && <TargetChoice chosen={chosenTarget} onChoose={setTarget} />}
      {isForUser ? (
        <ProductSurface variant="soft" padding={16} className="flex-row items-center gap-3">
          <UserAvatar size={44} />
          <CardText title={t("growth.myAvatar")} hint={t("growth.userFrameHint")} />
        </ProductSurface>
      ) : (
        <BeingCard
          being={being}
          hint={t(place ? "growth.applyHint" : "growth.keepsakeTargetHint")}
          onPress={picksFrame ? undefined : () => setOpenSheet("being")}
        />
      )}
      <View className="flex-row flex-wrap justify-between gap-y-4">
        {assets.map((asset) => (
          <AssetTile
            key={asset.id}
            asset={asset}
            label={t(asset.id === applied ? "growth.applied" : place ? "growth.apply" : "growth.createWithStyle")}
            disabled={cannotApply || asset.id === applied}
            onPress={() => use(asset.id)}
          />
        ))}
      </View>
      {assets.length === 0 && (
        <ProductSurface variant="soft" padding={20}>
          <ProductText tone="secondary">{t(picksFrame ? "growth.noFrames" : "growth.noResource")}</ProductText>
        </ProductSurface>
      )}
      {applied && kind !== "theme" && (
        <TextButton label={t("growth.removeCurrent")} disabled={cannotApply} onPress={() => use("")} />
      )}
      {place && !isForUser && !picksFrame && (
        <TextButton label={t("growth.restore")} disabled={cannotApply} onPress={() => setOpenSheet("restore")} />
      )}
      {!picksFrame && (
        <PageLink icon="book-open" label={t("growth.works")} onPress={() => router.navigate("/growth/works")} />
      )}
      <ProductBottomSheet
        visible={openSheet === "being"}
        layout="content"
        maxHeight="88%"
        header={<SheetHead title={t("growth.being")} onClose={() => setOpenSheet(undefined)} />}
        contentContainerClassName="px-5 pb-6"
        onClose={() => setOpenSheet(undefined)}
      >
        <BeingChoice
          value={being?.beingId ?? ""}
          onChange={(id) => {
            // Only the local id changes. That is enough, because the card that opens this sheet
            // can't be pressed in the picker, the one mode where the route's id would win.
            setChosenId(id);
            setOpenSheet(undefined);
          }}
        />
      </ProductBottomSheet>
      <ConfirmDialog
        visible={openSheet === "restore"}
        title={t("growth.restore")}
        message={t("growth.restoreConfirm")}
        confirmLabel={t(busy ? "growth.loading" : "growth.confirm")}
        cancelLabel={t("growth.cancel")}
        confirmDisabled={busy}
        cancelDisabled={busy}
        onCancel={() => setOpenSheet(undefined)}
        onConfirm={async () => {
          // A failed request leaves the dialog open, so the user can confirm again or cancel.
          if (being && (await restore(being.beingId))) setOpenSheet(undefined);
        }}
      />
    </GrowthShell>
  );
}

/** The being with that id. Without an id: the one that the user talks to, or else the current or first one. */
function useChosenBeing(beingId: string): BeingIdentity | undefined {
  const beings = useAvailableBeings();
  const activeId = useAppStore(({ activeBeingId }) => activeBeingId);
  // An id that isn't among the available beings gives undefined and not a substitute. The page
  // then disables its buttons, so a change can't land on a different being.
  if (beingId) return beings.find((one) => one.beingId === beingId);
  // Undefined only if the list is empty.
  return beings.find((one) => one.beingId === activeId) ?? beings.find((one) => one.isCurrent) ?? beings[0];
}

/**
 * Combines two sources: the client settings describe the assets, and the growth store tells which
 * ids the account may use. An asset has to be in both to get a tile.
 */
function useUnlocked(kind: Kind): GrowthAsset[] {
  const available = getAvailableGrowthAssetKeys(useGrowthStore(({ state }) => state));
  // The filter runs on the selector's result, so the selector hands out the stored list and
  // doesn't build a new array at each call.
  return useClientSettings(({ values }) => values.growth.assets).filter(
    (asset) =>
      asset.kind === kind &&
      available.includes(asset.id) &&
      // An id with ":" names a part of a theme, which is worn together with that theme.
      !asset.id.includes(":") &&
      (kind !== "cover" || isCoverFor(asset.keepsakeKind)),
  );
}

/**
 * The negative margin cancels the side padding of the page, and the content puts the same padding
 * back. The chips thus line up with the page at rest but can scroll past its padding.
 */
function KindTabs({ chosen, onChoose }: { chosen: Kind; onChoose: (kind: Kind) => void }) {
  const { t } = useTranslation();
  return (
    <ScrollArea
      horizontal
      showsHorizontalScrollIndicator={false}
      className="-mx-5"
      style={{ flexGrow: 0, flexShrink: 0 }}
      contentContainerClassName="items-center gap-2 px-5"
    >
      {kinds.map((kind) => (
        <ChoiceChip key={kind} label={t(`growth.${kind}`)} selected={kind === chosen} onPress={() => onChoose(kind)} />
      ))}
    </ScrollArea>
  );
}

/**
 * The choice is held by the page, so it outlives this control, which is removed on tabs other than
 * "frame".
 */
function TargetChoice({ chosen, onChoose }: { chosen: Target; onChoose: (target: Target) => void }) {
  const { t } = useTranslation();
  return (
    <View role="radiogroup" className="flex-row gap-2">
      {(["user", "being"] as const).map((target) => (
        <View key={target} className="flex-1">
          <ProductOption
            variant="segment"
            label={t(target === "user" ? "growth.myAvatar" : "growth.beingAvatar")}
            selected={target === chosen}
            action={{ onPress: () => onChoose(target) }}
          />
        </View>
      ))}
    </View>
  );
}

/** Changes an appearance, one request at a time. What is worn isn't kept here: it always comes from the store. */
function useAppearanceChange() {
  const mutate = useGrowthStore((store) => store.mutate);
  // Applying and restoring share this runner, so `busy` covers both and blocks one while the other
  // is under way.
  const [busy, run] = useOneAtATime();
  // A request either names a kind with an asset or asks for `restorePersonal`.
  async function change(request: { beingId: string; kind?: string; assetKey?: string; restorePersonal?: boolean }) {
    // The runner may give no result. That counts as failure, which keeps the restore dialog open.
    return (await run(() => mutate((client) => client.applyGrowthAppearance(request)))) ?? false;
  }
  return {
    busy,
    // An empty `beingId` addresses the user, and an empty `assetKey` removes what is worn.
    apply: (beingId: string, kind: string, assetKey: string) => change({ beingId, kind, assetKey }),
    restore: (beingId: string) => change({ beingId, restorePersonal: true }),
  };
}

const CardText = ({ title, hint }: { title: string; hint: string }) => (
  <View className="flex-1">
    <ProductText role="label" numberOfLines={1}>
      {title}
    </ProductText>
    <ProductText role="caption" tone="secondary">
      {hint}
    </ProductText>
  </View>
);

type BeingCardProps = { being: BeingIdentity | undefined; hint: string; onPress?: () => void };

/**
 * Without a being, the card has no avatar and asks to choose one.
 */
function BeingCard({ being, hint, onPress }: BeingCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const card = (
    <ProductSurface variant="soft" padding={16} className="flex-row items-center gap-3">
      {being && <IdentityAvatar being={being} size={44} />}
      <CardText title={being ? beingNameOf(being) : t("growth.chooseBeing")} hint={hint} />
      {onPress && <PresentationIcon name="chevron-down" size={20} color={colors.muted} />}
    </ProductSurface>
  );
  // A card without a handler stays a plain view, so screen readers don't announce a button that
  // does nothing. It has no chevron either.
  if (!onPress) return card;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("growth.being")}
      onPress={onPress}
      className="active:opacity-65"
    >
      {card}
    </Pressable>
  );
}

type AssetTileProps = { asset: GrowthAsset; label: string; disabled: boolean; onPress: () => void };

/**
 * Two tiles of 48% fill a row and leave 4% between them. The spoken label adds the asset's name,
 * because many buttons on the page share the same visible text.
 */
function AssetTile({ asset, label, disabled, onPress }: AssetTileProps) {
  const name = assetName(asset);
  return (
    <View style={{ width: "48%" }} className="gap-2">
      <GrowthAssetPreview asset={asset} compact />
      <ProductText role="label" numberOfLines={1}>
        {name}
      </ProductText>
      <ProductButton label={label} compact action={{ accessibilityLabel: `${label}: ${name}`, disabled, onPress }} />
    </View>
  );
}

type TextButtonProps = { label: string; disabled: boolean; onPress: () => void };

const TextButton = ({ label, disabled, onPress }: TextButtonProps) => (
  <ProductButton variant="ghost" compact label={label} action={{ accessibilityLabel: label, disabled, onPress }} />
);
