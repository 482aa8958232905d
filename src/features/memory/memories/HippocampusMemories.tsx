import { memo, useState } from "react";
import { FlatList, Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { HippocampusEntry } from "@/core/rpc/gen/companion/v1/companion_pb";
import { AppFeedback } from "@/ui/feedback";
import { LoadFailure, ProductButton, ProductHeader, ProductPage, ProductText, ScrollArea } from "@/ui/kit";
import { useDeletion } from "@/ui/page";
import { ConfirmDialog } from "@/ui/sheets";
import { useHippocampusPalette, type HippocampusPalette } from "../frame/palette";
import { Loading, useBeingName } from "../frame/parts";
import type { MemoryEntryRef } from "../hippocampus";
import { useFreshHippocampus, useHippocampus } from "../HippocampusNavigationProvider";
import { entryOrigin } from "./entryTexts";

type HippocampusMemoriesProps = {
  /** Only what the user has written. */
  editableOnly?: boolean;
  beingId: string;
  /** The memory to show in full; the list without one. */
  selected?: MemoryEntryRef;
  palette: HippocampusPalette;
  onClose: () => void;
  onRead: (entry: HippocampusEntry) => void;
  /** Without an id: a new one. */
  onEdit: (memoryId?: string) => void;
  onRevise?: (entry: HippocampusEntry) => void;
};

export function HippocampusMemories(props: HippocampusMemoriesProps) {
  const { editableOnly = false, beingId, selected, onClose } = props;
  const { t } = useTranslation();
  const name = useBeingName(beingId);
  const { view, reload } = useFreshHippocampus();
  const entries = view.data?.entries.filter(({ kind }) => !editableOnly || kind === "editable");
  return (
    <ProductPage>
      <ProductHeader title={selected ? name : t("hippocampus.allMemories")} onBack={onClose} />
      {!entries ? (
        view.loadFailure ? (
          <LoadFailure text={view.loadFailure} onRetry={() => void reload()} />
        ) : (
          <Loading />
        )
      ) : selected ? (
        <Memory {...props} selected={selected} name={name} entries={entries} />
      ) : (
        <MemoryList {...props} name={name} entries={entries} />
      )}
    </ProductPage>
  );
}

type ContentProps = HippocampusMemoriesProps & { name: string; entries: HippocampusEntry[] };

function MemoryList({ name, entries, onRead, onEdit }: ContentProps) {
  const { t } = useTranslation();
  return (
    <>
      <FlatList
        data={entries}
        keyExtractor={({ kind, id }) => `${kind} ${id}`}
        showsVerticalScrollIndicator={false}
        contentContainerClassName="w-full max-w-[680px] grow self-center px-5 pb-6 pt-1"
        ItemSeparatorComponent={() => <View className="h-2.5" />}
        ListEmptyComponent={
          <View className="flex-1 items-center justify-center gap-2 px-6 py-16">
            <ProductText role="heading">{t("hippocampus.emptyList")}</ProductText>
            <ProductText tone="secondary" className="text-center">
              {t("hippocampus.emptyListHint", { name })}
            </ProductText>
          </View>
        }
        windowSize={5}
        renderItem={({ item }) => <MemoryRow entry={item} origin={entryOrigin(item, name, t)} onRead={onRead} />}
      />
      <View className="w-full max-w-[680px] self-center px-5 pb-4 pt-2">
        <ProductButton icon="plus" label={t("hippocampus.add")} action={{ onPress: () => onEdit() }} />
      </View>
    </>
  );
}

type MemoryRowProps = { entry: HippocampusEntry; origin: string; onRead: (entry: HippocampusEntry) => void };

/** Memoized, because scrolling renders the list's rows again and again. */
const MemoryRow = memo(function MemoryRow({ entry, origin, onRead }: MemoryRowProps) {
  const { t } = useTranslation();
  const palette = useHippocampusPalette();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onRead(entry)}
      className="gap-1.5 rounded-2xl px-4 py-3.5 active:opacity-65"
      style={{ backgroundColor: palette.panel }}
    >
      <ProductText numberOfLines={3}>{entry.content || t("hippocampus.untitled")}</ProductText>
      <ProductText role="caption" tone="muted" numberOfLines={1}>
        {origin}
      </ProductText>
    </Pressable>
  );
});

function Memory(props: ContentProps & { selected: MemoryEntryRef }) {
  const { beingId, selected, palette, name, entries, onClose, onEdit, onRevise } = props;
  const { t } = useTranslation();
  const { reload } = useHippocampus();
  const [isForgotten, setForgotten] = useState(false);
  const deletion = useDeletion({
    run: (client, { id, kind }: HippocampusEntry) => client.deleteHippocampusEntry({ beingId, kind, entryId: id }),
    failureKey: "hippocampus.actionFailed",
    async onDeleted() {
      setForgotten(true);
      // Reloads before going back, so that the list no longer contains the deleted memory.
      await reload();
      onClose();
    },
  });
  const entry = entries.find(({ id, kind }) => id === selected.id && kind === selected.kind);

  if (!entry) {
    if (isForgotten) return null;
    return (
      <ProductText aria-live="polite" tone="secondary" className="px-8 py-16 text-center">
        {t("hippocampus.gone")}
      </ProductText>
    );
  }
  return (
    <>
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[680px] gap-4 self-center px-6 pb-8 pt-3">
        <View className="flex-row items-center gap-2">
          <View className="size-1.5 rounded-full" style={{ backgroundColor: palette.warm }} />
          <ProductText role="caption" tone="secondary" className="shrink">
            {entryOrigin(entry, name, t)}
          </ProductText>
        </View>
        <ProductText selectable style={{ fontSize: 18, lineHeight: 31 }}>
          {entry.content || t("hippocampus.emptyContent")}
        </ProductText>
      </ScrollArea>
      <View className="w-full max-w-[680px] gap-2 self-center px-5 pb-4 pt-2">
        {onRevise && (
          <ProductButton icon="edit-3" label={t("hippocampus.revise")} action={{ onPress: () => onRevise(entry) }} />
        )}
        <View className="flex-row gap-2">
          {entry.kind === "editable" && (
            <View className="flex-1">
              <ProductButton
                variant="secondary"
                label={t("hippocampus.edit")}
                action={{ onPress: () => onEdit(entry.id) }}
              />
            </View>
          )}
          <View className="flex-1">
            <ProductButton
              variant="danger-soft"
              label={t("hippocampus.delete")}
              action={{ onPress: () => deletion.ask(entry) }}
            />
          </View>
        </View>
      </View>
      <ConfirmDialog
        visible={deletion.item !== undefined}
        variant="destructive"
        title={t("hippocampus.deleteTitle", { name })}
        message={t("hippocampus.deleteText")}
        confirmLabel={t("hippocampus.delete")}
        confirmDisabled={deletion.isDeleting}
        cancelDisabled={deletion.isDeleting}
        onCancel={() => deletion.ask(undefined)}
        onConfirm={() => void deletion.confirm()}
      />
      <AppFeedback {...deletion.toast} />
    </>
  );
}
