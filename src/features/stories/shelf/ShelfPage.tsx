import { useRouter } from "expo-router";
import { useEffect, useRef } from "react";
import { FlatList, Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { RoleplayCard } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { AppFeedback } from "@/ui/feedback";
import {
  IconBadge,
  IconButton,
  LoadFailure,
  Loading,
  PrimaryButton,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductText,
  useGoBack,
} from "@/ui/kit";
import { useDeletion, useInFront, usePageData } from "@/ui/page";
import { ConfirmDialog } from "@/ui/sheets";
import { storyPage } from "../storyPage";
import { CardCover } from "./CardCover";
import { useCardImport } from "./importCard";

export const RoleplayShelfPage = storyPage([], Shelf);

function Shelf() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/chat");
  const isInFront = useInFront();
  const isWaiting = useRef(false);
  useEffect(() => {
    isWaiting.current = isInFront;
    return () => void (isWaiting.current = false);
  }, [isInFront]);
  const shelf = usePageData({
    key: ["roleplay", "cards"],
    load: async (client) => (await client.listRoleplayCards({})).cards,
    failureKey: "roleplay.loadFailed",
  });
  const cards = shelf.data ?? [];
  const open = (cardId: string) => router.navigate({ pathname: "/theater/introduction", params: { cardId } });
  const { isImporting, importCard, retryImport } = useCardImport(
    cards.map(({ id }) => id),
    async (cardId) => {
      await shelf.reload();
      // If the user has moved on in the meantime, the new card isn't opened.
      if (isWaiting.current) open(cardId);
    },
  );
  const deletion = useDeletion({
    run: (client, { id: cardId }: RoleplayCard) => client.deleteRoleplayCard({ cardId }),
    failureKey: "roleplay.saveFailed",
    onDeleted: shelf.reload,
  });
  const isBusy = isImporting || deletion.isDeleting;
  const importLabel = t(isImporting ? "roleplay.working" : "roleplay.upload");

  return (
    <ProductPage>
      <ProductHeader
        title={t("roleplay.title")}
        onBack={goBack}
        right={
          <IconButton
            icon="sliders"
            label={t("roleplay.worldbookTitle")}
            onPress={() => router.navigate("/theater/settings")}
          />
        }
      />
      <FlatList
        data={cards}
        numColumns={2}
        keyExtractor={({ id }) => id}
        // Each cover is several megabytes: only those in and next to the screen are held.
        initialNumToRender={6}
        windowSize={3}
        className="flex-1"
        contentContainerClassName="w-full max-w-[560px] grow self-center px-3 pb-10"
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={
          <View className="px-2 pb-3">
            <View className="-me-4 min-h-11 flex-row items-center justify-between">
              <ProductText role="label" tone="secondary">
                {t("roleplay.mine")}
              </ProductText>
              {(cards.length > 0 || shelf.failure !== "") && (
                <ProductButton
                  compact
                  accent
                  variant="ghost"
                  icon="plus"
                  label={importLabel}
                  action={{ disabled: isBusy, onPress: importCard }}
                />
              )}
            </View>
            {retryImport && (
              <ProductButton
                compact
                variant="secondary"
                icon="refresh-cw"
                label={t("roleplay.importUnconfirmed")}
                action={{ onPress: retryImport }}
              />
            )}
            {shelf.failure !== "" && <LoadFailure inline text={shelf.failure} onRetry={shelf.reload} />}
          </View>
        }
        ListEmptyComponent={
          shelf.data ? (
            <View className="flex-1 items-center justify-center gap-5 px-6 pb-24">
              <IconBadge name="book-open" size={72} />
              <ProductText tone="secondary" className="text-center">
                {t("roleplay.emptyShelf")}
              </ProductText>
              <PrimaryButton pill label={importLabel} disabled={isBusy} onPress={importCard} />
            </View>
          ) : shelf.failure ? undefined : (
            <Loading />
          )
        }
        renderItem={({ item }) => (
          <ShelfCard card={item} disabled={isBusy} onOpen={() => open(item.id)} onDelete={() => deletion.ask(item)} />
        )}
      />
      <AppFeedback {...(deletion.failure ? deletion.toast : shelf.toast)} />
      <ConfirmDialog
        visible={deletion.item !== undefined}
        variant="destructive"
        title={t("roleplay.deleteTitle")}
        message={t("roleplay.deleteWarning", { name: deletion.item?.name })}
        confirmLabel={t("common.delete")}
        confirmDisabled={isBusy}
        cancelDisabled={isBusy}
        onCancel={() => deletion.ask(undefined)}
        onConfirm={() => void deletion.confirm()}
      />
    </ProductPage>
  );
}

type ShelfCardProps = { card: RoleplayCard; disabled: boolean; onOpen: () => void; onDelete: () => void };

function ShelfCard({ card: { id, name }, disabled, onOpen, onDelete }: ShelfCardProps) {
  const { t } = useTranslation();
  return (
    <View className="mb-5 w-1/2 px-2">
      <Pressable accessibilityRole="button" accessibilityLabel={name} onPress={onOpen} className="active:opacity-80">
        <CardCover cardId={id} name={name} />
      </Pressable>
      <View className="flex-row items-center pl-1">
        {/* Hidden from screen readers, because the cover already has the card's name as its label. */}
        <Pressable
          aria-hidden
          tabIndex={-1}
          onPress={onOpen}
          className="flex-1 justify-center self-stretch active:opacity-80"
        >
          <ProductText role="label" numberOfLines={1}>
            {name}
          </ProductText>
        </Pressable>
        <IconButton
          icon="trash-2"
          label={t("roleplay.deleteNamed", { name })}
          size={17}
          tone="muted"
          disabled={disabled}
          onPress={onDelete}
        />
      </View>
    </View>
  );
}
