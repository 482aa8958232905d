import type { ReactNode, Ref } from "react";
import { Pressable, View, type HostInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { SkinCompatibility } from "@/skins/project/format";
import type { PresetSkin, SkinRecord } from "@/skins/workspace/state";
import { PresentationIcon } from "@/slots/seam";
import { useTheme, withAlpha } from "@/slots/theme";
import { ProductButton, ProductSurface, ProductText } from "@/ui/kit";
import { SkinThumbnail } from "./SkinThumbnail";
import { isWorn, type WornSkin } from "./wornSkin";

export type CardStatus = SkinCompatibility["status"] | "checking";

const badges: Partial<Record<CardStatus, { text: string; icon: string; danger?: boolean }>> = {
  outdated: { text: "skinStudio.pendingCheck", icon: "clock" },
  unverified: { text: "skinStudio.unverified", icon: "clock" },
  invalid: { text: "skinStudio.incompatible", icon: "alert-circle", danger: true },
  checking: { text: "skinStudio.checking", icon: "clock" },
  error: { text: "skinStudio.checkFailed", icon: "alert-circle" },
};

export type SkinActions = {
  worn: WornSkin;
  /** True while an action is running that no other action may interrupt. */
  busy: boolean;
  applyingId?: string;
  preview: (skinId: string) => void;
  edit: (skinId: string) => void;
  apply: (skin: SkinRecord) => void;
  openMenu: (skin: SkinRecord) => void;
};

type SkinCardProps = {
  skin: SkinRecord | PresetSkin;
  /** The name that is shown to the user. */
  name: string;
  kind: "system" | "own" | "preset";
  status?: CardStatus;
  /** True for the user's own skins while the studio is closed. */
  gated?: boolean;
  /** The card is in view. */
  visible?: boolean;
  actions: SkinActions;
  ref?: Ref<HostInstance>;
  children?: ReactNode;
};

/** One skin in the gallery, with its picture, its status and the available actions. */
export function SkinCard({
  skin,
  name,
  kind,
  status = "valid",
  gated = false,
  visible,
  actions,
  ...card
}: SkinCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isActive = actions.worn.activeId === skin.id;
  const isOff = actions.busy || gated;
  const labelled = (action: string) => t("skinStudio.skinAction", { action, name });
  return (
    <ProductSurface
      ref={card.ref}
      outlined
      selected={isActive}
      testID={kind === "system" ? "system-skin-settings" : `skin-card-${skin.id}`}
      style={{ gap: 14, padding: 16, opacity: gated ? 0.5 : 1 }}
    >
      <View className="min-h-8 flex-row items-center gap-2">
        <ProductText role="heading" numberOfLines={1} className="shrink">
          {name}
        </ProductText>
        {isActive && kind !== "preset" && <ActiveBadge />}
        {isActive && kind === "preset" && (
          <ProductText role="caption" tone="accent">
            {t("skinStudio.active")}
          </ProductText>
        )}
        <StatusBadge status={status} />
        {kind === "own" && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("skinStudio.skinOptions", { name })}
            testID={`skin-menu-${skin.id}`}
            disabled={isOff}
            hitSlop={6}
            onPress={() => actions.openMenu(skin)}
            className="ml-auto size-8 items-center justify-center active:opacity-65"
          >
            <PresentationIcon name="more-horizontal" size={20} color={colors.secondary} />
          </Pressable>
        )}
      </View>
      {kind !== "system" && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={labelled(t("skinStudio.preview"))}
          testID={`skin-thumbnail-${skin.id}`}
          disabled={isOff}
          onPress={() => actions.preview(skin.id)}
          className="active:opacity-80"
        >
          <SkinThumbnail skin={skin} visible={visible && !gated} />
        </Pressable>
      )}
      {card.children}
      <CardActions skin={skin} name={name} kind={kind} status={status} isOff={isOff} actions={actions} />
    </ProductSurface>
  );
}

type CardActionsProps = Pick<SkinCardProps, "skin" | "name" | "kind" | "actions"> & {
  status: CardStatus;
  isOff: boolean;
};

function CardActions({ skin, name, kind, status, isOff, actions }: CardActionsProps) {
  const { t } = useTranslation();
  const { worn, applyingId } = actions;
  const { id } = skin;
  const active = isWorn(worn, skin);
  const isApplying = applyingId === id;
  const hasUpdate = worn.appliedId === id && worn.revision !== skin.revision;
  const applyText = isApplying
    ? t(kind === "preset" ? "versionAssets.loading" : "skinStudio.applying")
    : t(active ? "skinStudio.active" : hasUpdate ? "skinStudio.applyUpdate" : "skinStudio.apply");
  const actionFor = (action: string, testID: string, onPress: () => void, disabled = isOff) => ({
    accessibilityLabel: t("skinStudio.skinAction", { action, name }),
    testID: `${testID}-${id}`,
    disabled,
    onPress,
  });
  const previewText = t("skinStudio.preview");
  const editText = t(status === "invalid" ? "skinStudio.repairAction" : "skinStudio.edit");
  return (
    // Shifts the ghost buttons to the left, so that their text aligns with the card's content.
    <View className="-ml-4 flex-row flex-wrap items-center">
      <ProductButton
        compact
        variant="ghost"
        icon="eye"
        label={previewText}
        action={actionFor(previewText, "skin-preview", () => actions.preview(id))}
      />
      {kind === "own" && (
        <View className="-ml-3">
          <ProductButton
            compact
            variant="ghost"
            icon="edit-2"
            label={editText}
            action={actionFor(editText, "skin-edit", () => actions.edit(id))}
          />
        </View>
      )}
      <View className="ml-auto">
        <ProductButton
          compact
          variant={active ? "secondary" : "primary"}
          icon={active ? "check" : undefined}
          busy={isApplying}
          label={applyText}
          action={actionFor(
            applyText,
            "skin-apply",
            () => actions.apply(skin),
            isOff || active || (kind === "own" && status !== "valid"),
          )}
        />
      </View>
    </View>
  );
}

function ActiveBadge() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View
      className="flex-row items-center gap-1 rounded-full px-2 py-0.5"
      style={{ backgroundColor: colors.accentSolid }}
    >
      <PresentationIcon name="check" size={12} color={colors.onAccent} />
      <ProductText role="caption" style={{ color: colors.onAccent }}>
        {t("skinStudio.active")}
      </ProductText>
    </View>
  );
}

function StatusBadge({ status }: { status: CardStatus }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const badge = badges[status];
  if (!badge) return null;
  const color = badge.danger ? colors.danger : colors.warning;
  const backgroundColor = badge.danger ? colors.dangerSoft : withAlpha(colors.warning, 0x20 / 0xff);
  return (
    <View className="flex-row items-center gap-1 rounded-full px-2 py-0.5" style={{ backgroundColor }}>
      <PresentationIcon name={badge.icon} size={12} color={color} />
      <ProductText role="caption" style={{ color }}>
        {t(badge.text)}
      </ProductText>
    </View>
  );
}
