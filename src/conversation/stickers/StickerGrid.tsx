import { useCallback, useState, type ReactNode } from "react";
import { FlatList, Pressable, useWindowDimensions, View, type ListViewToken } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { PhoneStickerImage } from "./PhoneStickerImage";
import { StickerMedia } from "./StickerMedia";

/** A picked picture that isn't a sticker yet. */
type DraftSticker = {
  id: string;
  uri: string;
  /** True while the picture is being uploaded. */
  busy?: boolean;
  /** Why the upload failed. */
  error?: string;
  onPreview: () => void;
  onRemove: () => void;
  /** Absent where the picture can't be cropped. */
  onCrop?: () => void;
};

type StickerSetProps = {
  mode?: "set";
  stickers: readonly { id: string }[];
  disabled?: boolean;
  onSelect: (id: string) => void;
  onAdd?: () => void;
  onBatchAdd?: () => void;
  /** Opens the page that copies stickers from other beings. */
  onCopy?: () => void;
  /** Pressing a sticker removes it. */
  managing?: boolean;
  /** Ids of the selected stickers. If set, pressing a sticker selects it. */
  selection?: ReadonlySet<string>;
  /** The stickers are a being's. */
  being?: boolean;
  /** Whether the user's skin may draw the tiles. */
  uiEditable?: boolean;
};
type StickerDraftsProps = {
  mode: "draft";
  stickers: readonly DraftSticker[];
  disabled?: boolean;
  onError: (text: string) => void;
};

const SPECIAL = new Set(["add", "batch-add", "copy"]);

/** A grid with four stickers per row. Only visible ones are animated. */
export function StickerGrid(props: StickerSetProps | StickerDraftsProps) {
  const { width } = useWindowDimensions();
  const size = Math.min(84, (width - 40) / 4 - 12);
  // Until the list reports which stickers are visible, which can take a while on a busy page, all of them count as
  // visible.
  const [seen, setSeen] = useState<ReadonlySet<string>>();
  const isSeen = (id: string) => seen?.has(id) ?? true;
  const onViewableItemsChanged = useCallback(
    ({ viewableItems }: { viewableItems: ListViewToken[] }) => setSeen(new Set(viewableItems.map(({ key }) => key))),
    [],
  );
  const cells: readonly { id: string }[] =
    props.mode === "draft" || props.selection ? props.stickers : [...specialCells(props), ...props.stickers];
  return (
    <FlatList
      data={cells}
      numColumns={4}
      keyExtractor={({ id }) => id}
      // Everything besides the sticker that affects a cell's look.
      extraData={[props, seen]}
      onViewableItemsChanged={onViewableItemsChanged}
      showsVerticalScrollIndicator={false}
      bounces={false}
      contentContainerStyle={{ paddingHorizontal: 20, paddingVertical: 12 }}
      renderItem={({ item }) => (
        <View style={{ width: "25%", aspectRatio: 1, alignItems: "center", justifyContent: "center" }}>
          {props.mode === "draft" ? (
            <DraftCell {...props} sticker={item as DraftSticker} size={size} visible={isSeen(item.id)} />
          ) : (
            <SetCell {...props} id={item.id} size={size} visible={isSeen(item.id)} />
          )}
        </View>
      )}
    />
  );
}

function specialCells({ managing, onCopy }: StickerSetProps): { id: string }[] {
  return ["add", ...(managing ? ["batch-add"] : []), ...(onCopy ? ["copy"] : [])].map((id) => ({ id }));
}

type CellPlace = { size: number; visible: boolean };

function SetCell(props: StickerSetProps & CellPlace & { id: string }) {
  const { id, size, visible, disabled, managing, selection, being, uiEditable, onSelect, onAdd } = props;
  const { t } = useTranslation();
  const isSpecial = !selection && SPECIAL.has(id);
  const image = isSpecial ? undefined : (
    <PhoneStickerImage mode="thumbnail" stickerId={id} being={being} size={size} visible={visible} />
  );
  const press = { add: onAdd, "batch-add": props.onBatchAdd, copy: props.onCopy }[isSpecial ? id : ""];
  const onPress = () => (isSpecial ? press?.() : onSelect(id));

  if (uiEditable && !managing && !selection) {
    const label = t(isSpecial ? "phone.stickers.manage" : "phone.stickers.send");
    const open = { label, disabled, onPress };
    const icon = isSpecial ? "plus" : "";
    return (
      <Presentation
        name="PhonePanelItem"
        data={{ sticker: true, size, label: "", icon, image, open, Icon: PresentationIcon }}
      />
    );
  }
  return (
    <Pressable
      accessibilityRole={selection ? "checkbox" : "button"}
      accessibilityLabel={t(labelKey(props, isSpecial))}
      aria-checked={selection ? selection.has(id) : undefined}
      disabled={disabled}
      onPress={onPress}
      className="active:opacity-65"
      style={disabled ? { opacity: 0.5 } : undefined}
    >
      {image ?? <SpecialTile id={id} size={size} />}
      {selection?.has(id) && <CornerBadge icon="check" />}
      {managing && !isSpecial && <CornerBadge icon="minus" danger />}
    </Pressable>
  );
}

function labelKey({ id, managing, selection }: StickerSetProps & { id: string }, isSpecial: boolean): string {
  if (selection) return "phone.beingStickers.select";
  if (!isSpecial) return managing ? "phone.stickers.remove" : "phone.stickers.send";
  if (id === "batch-add") return "phone.stickers.batchAdd";
  if (id === "copy") return "phone.beingStickers.copyFrom";
  return managing ? "phone.stickers.add" : "phone.stickers.manage";
}

function SpecialTile({ id, size }: { id: string; size: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // Leaves room for a label of two lines, also on narrow phones.
  const icon = Math.round(size * 0.28);
  const plus = <PresentationIcon name="plus" size={icon} color={colors.secondary} />;
  const label = { add: "phone.stickers.add", "batch-add": "phone.stickers.batchAdd" }[id] ?? "common.copy";
  return (
    <View
      className="items-center justify-center gap-1 rounded-[10px] border border-dashed border-ostrel-muted"
      style={{ width: size, height: size }}
    >
      {id === "add" && plus}
      {id === "batch-add" && (
        <View style={{ width: icon * 1.4, height: icon * 1.3 }}>
          <View style={{ position: "absolute", left: 0, top: 0 }}>{plus}</View>
          <View style={{ position: "absolute", right: 0, bottom: 0, opacity: 0.5 }}>{plus}</View>
        </View>
      )}
      {id === "copy" && <PresentationIcon name="copy" size={icon} color={colors.secondary} />}
      <Text numberOfLines={2} className="px-1 text-center font-geist text-[11px]/[13px] text-ostrel-secondary">
        {t(label)}
      </Text>
    </View>
  );
}

function CornerBadge({ icon, danger }: { icon: string; danger?: boolean }) {
  const { colors } = useTheme();
  return (
    <View
      className="absolute -right-1 -top-1 size-5 items-center justify-center rounded-full"
      style={{ backgroundColor: danger ? colors.danger : colors.accentSolid }}
    >
      <PresentationIcon name={icon} size={13} color={colors.onAccent} />
    </View>
  );
}

function DraftCell({
  sticker,
  size,
  visible,
  disabled,
  onError,
}: StickerDraftsProps & CellPlace & { sticker: DraftSticker }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const uri = useDisplayUri(sticker.uri);
  const { busy, error, onPreview, onRemove, onCrop } = sticker;
  return (
    <View style={{ width: size, height: size }}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("phone.stickerImport.preview")}
        aria-busy={busy}
        onPress={onPreview}
        className="overflow-hidden rounded-[10px] active:opacity-65"
        style={{ opacity: busy ? 0.5 : 1, borderWidth: error ? 1.5 : 0, borderColor: colors.danger }}
      >
        <StickerMedia uri={uri} visible={visible} style={{ width: size, height: size }} />
      </Pressable>
      {!disabled && (
        <View className="absolute -right-1.5 -top-1.5 flex-row gap-0.5">
          {onCrop && <DraftButton icon="crop" label={t("phone.stickerImport.crop")} onPress={onCrop} />}
          {error && (
            <DraftButton
              icon="alert-circle"
              label={t("phone.stickerImport.failureReason")}
              color={colors.danger}
              onPress={() => onError(error)}
            />
          )}
          <DraftButton icon="x" label={t("phone.stickerImport.remove")} onPress={onRemove} />
        </View>
      )}
    </View>
  );
}

type DraftButtonProps = { icon: string; label: string; color?: string; onPress: () => void };

function DraftButton({ icon, label, color, onPress }: DraftButtonProps): ReactNode {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={{ top: 8, bottom: 8 }}
      onPress={onPress}
      className="size-6 items-center justify-center rounded-full border border-ostrel-border bg-ostrel-surface-raised active:opacity-65"
    >
      <PresentationIcon name={icon} size={13} color={color ?? colors.secondary} />
    </Pressable>
  );
}
