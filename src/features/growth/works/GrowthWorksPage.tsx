import { useRouter } from "expo-router";
import { ActivityIndicator, Pressable, View } from "react-native";
import { useTranslation, type Translate } from "@/core/i18n";
import type { ChatKeepsake } from "@/core/rpc/gen/companion/v1/companion_pb";
import { localDay } from "@/core/shared/zonedDates";
import { useAvailableBeings } from "@/session/available";
import { serverChanged } from "@/session/server/serverData";
import { useTimeZone } from "@/session/useTimeZone";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { useLacksPaper } from "@/ui/growth/paper";
import { IconButton, PrimaryButton, ProductButton, ProductSurface, ProductText, useGoBack } from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { useDeletion, usePagedData } from "@/ui/page";
import { ProductBottomSheet } from "@/ui/sheets";
import { KeepsakeShell } from "../KeepsakeShell";
import { FORWARDED, paperTitle } from "../paper/paperLook";
import { NoPaper } from "./NoPaper";

const kindLabel = (t: Translate, { kind }: ChatKeepsake) => t(`growth.${kind}`);

function workTitle(t: Translate, work: ChatKeepsake): string {
  return work.layoutAssetKey === FORWARDED ? t("growth.forwardTitle", { name: work.title }) : paperTitle(t, work);
}

/** Lists the user's keepsakes. */
export function GrowthWorksPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const goBack = useGoBack("/growth");
  const list = usePagedData({
    key: ["growth", "works"],
    async loadPage(client, cursor?: string) {
      const { works, nextCursor } = await client.listChatKeepsakes({ cursor });
      return { items: works, next: nextCursor || undefined };
    },
    idOf: (work: ChatKeepsake) => work.id,
    failureKey: "growth.failed",
  });
  const deletion = useDeletion({
    run: (client, { id, revision }: ChatKeepsake) => client.deleteChatKeepsake({ id, revision }),
    failureKey: "growth.failed",
    onDeleted({ id }) {
      list.change((page) => ({ ...page, items: page.items.filter((work) => work.id !== id) }));
      serverChanged("growth");
    },
  });
  const lacksPaper = useLacksPaper();
  const create = () => router.navigate("/growth/work");
  const failure = list.failure || list.moreFailure;
  const isLoading = list.isLoading || list.isLoadingMore;
  return (
    <KeepsakeShell
      title={t("growth.works")}
      onBack={() => !deletion.isDeleting && goBack()}
      right={
        <IconButton
          icon="plus"
          label={t("growth.makeCollection")}
          size={22}
          disabled={deletion.isDeleting}
          onPress={create}
        />
      }
      failure={failure}
      onRetry={list.reload}
    >
      {list.items.length === 0 && !isLoading && !failure && (lacksPaper ? <NoPaper /> : <NoWorks onCreate={create} />)}
      {list.items.length > 0 && (
        <View>
          <ProductText role="heading">{t("growth.recentCollections")}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t("growth.collectionTypes")}
          </ProductText>
        </View>
      )}
      {list.items.map((work) => (
        <WorkCard
          key={work.id}
          work={work}
          disabled={deletion.isDeleting}
          onOpen={() => router.navigate({ pathname: "/growth/work", params: { id: work.id } })}
          onDelete={() => deletion.ask(work)}
        />
      ))}
      {isLoading && list.items.length === 0 && <ActivityIndicator color={colors.accent} />}
      {list.hasMore && (
        <ProductButton
          variant="secondary"
          label={t("growth.more")}
          busy={list.isLoadingMore}
          action={{
            accessibilityLabel: t("growth.more"),
            disabled: isLoading,
            onPress: list.loadMore,
          }}
        />
      )}
      <DeleteSheet deletion={deletion} />
    </KeepsakeShell>
  );
}

function DeleteSheet({ deletion }: { deletion: ReturnType<typeof useDeletion<ChatKeepsake>> }) {
  const { item: work, isDeleting, failure } = deletion;
  const { t } = useTranslation();
  const cancel = () => !isDeleting && deletion.ask(undefined);
  return (
    <ProductBottomSheet
      visible={work !== undefined}
      layout="content"
      maxHeight="88%"
      dismissEnabled={!isDeleting}
      onClose={cancel}
      header={
        <View className="flex-row items-center justify-between px-5 py-2">
          <ProductText role="heading">{t("growth.delete")}</ProductText>
          <ProductButton
            variant="ghost"
            compact
            label={t("growth.cancel")}
            action={{ accessibilityLabel: t("growth.cancel"), disabled: isDeleting, onPress: cancel }}
          />
        </View>
      }
      footer={
        <View className="px-5 py-3">
          <ProductButton
            variant="danger"
            label={t(isDeleting ? "growth.loading" : "growth.delete")}
            action={{
              accessibilityLabel: t("growth.delete"),
              disabled: isDeleting,
              onPress: () => void deletion.confirm(),
            }}
          />
        </View>
      }
      contentContainerClassName="gap-2 px-5 pb-3"
    >
      <ProductText role="label">{work && workTitle(t, work)}</ProductText>
      <ProductText tone="secondary">{t("growth.deleteConfirm")}</ProductText>
      {failure !== "" && (
        <ProductText tone="danger" aria-live="polite">
          {failure}
        </ProductText>
      )}
    </ProductBottomSheet>
  );
}

function NoWorks({ onCreate }: { onCreate: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="grow items-center justify-center gap-3 py-10">
      <View
        className="h-28 w-20 items-center justify-center rounded-lg border border-ostrel-border bg-ostrel-surface-raised"
        style={{ transform: [{ rotate: "-4deg" }] }}
      >
        <PresentationIcon name="bookmark" size={28} color={colors.accent} />
      </View>
      <ProductText role="heading" className="mt-2 text-center">
        {t("growth.noCollections")}
      </ProductText>
      <ProductText tone="secondary" className="text-center">
        {t("growth.emptyCollectionHint")}
      </ProductText>
      <PrimaryButton label={t("growth.firstCollection")} onPress={onCreate} />
      <ProductText role="caption" tone="secondary" className="text-center">
        {t("growth.nearbyCollectionHint")}
      </ProductText>
    </View>
  );
}

const icons: Record<string, string | undefined> = { album: "book-open", recap: "file-text" };

type WorkCardProps = { work: ChatKeepsake; disabled: boolean; onOpen: () => void; onDelete: () => void };

function WorkCard({ work, disabled, onOpen, onDelete }: WorkCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const timeZone = useTimeZone();
  const being = useAvailableBeings().find(({ beingId }) => beingId === work.beingId);
  const kind = kindLabel(t, work);
  const hasBadge = work.layoutAssetKey !== FORWARDED && work.title !== kind;
  const isDraft = work.status === "draft";
  return (
    <ProductSurface variant="card" padding={0}>
      <Pressable
        accessibilityRole="button"
        disabled={disabled}
        onPress={onOpen}
        className="flex-row items-center gap-3 p-4 active:opacity-65"
      >
        <View className="h-14 w-11 items-center justify-center rounded-md border border-ostrel-border bg-ostrel-soft">
          <PresentationIcon name={icons[work.kind] ?? "bookmark"} size={18} color={colors.accent} />
        </View>
        <View className="flex-1 items-start gap-1">
          <ProductText role="label" numberOfLines={2}>
            {workTitle(t, work)}
          </ProductText>
          {hasBadge && (
            <View className="rounded-full bg-ostrel-soft px-2 py-0.5">
              <ProductText role="caption" tone="secondary">
                {kind}
              </ProductText>
            </View>
          )}
        </View>
        <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
      </Pressable>
      <View className="mx-4 flex-row items-center gap-2 border-t border-ostrel-border py-1.5">
        {being && <IdentityAvatar being={being} size={28} />}
        <View className="flex-1">
          {being && (
            <ProductText role="caption" numberOfLines={1}>
              {t("growth.withBeing", { name: beingNameOf(being) })}
            </ProductText>
          )}
          <ProductText role="caption" tone={isDraft ? "accent" : "secondary"}>
            {isDraft ? t("growth.continueDraft") : localDay(work.savedAt, timeZone)}
          </ProductText>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t("growth.delete")}: ${workTitle(t, work)}`}
          disabled={disabled}
          onPress={onDelete}
          className="min-h-11 flex-row items-center gap-1.5 px-2 active:opacity-65"
        >
          <PresentationIcon name="trash-2" size={15} color={colors.secondary} />
          <ProductText role="caption" tone="secondary">
            {t("growth.deleteShort")}
          </ProductText>
        </Pressable>
      </View>
    </ProductSurface>
  );
}
