import { useLocalSearchParams, useRouter } from "expo-router";
import { useEffect, useRef, useState } from "react";
import { FlatList, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { SocialComment } from "@/core/rpc/gen/companion/v1/social_pb";
import { AppFeedback } from "@/presentation/feedback";
import { PrimaryButton, ProductHeader, ProductPage, ProductText, useGoBack } from "@/presentation/kit";
import { usePagedData } from "@/presentation/page";
import { ConfirmDialog } from "@/presentation/sheets";
import { askServer } from "@/session/askServer";
import { EmptyList, ListFooter, useRefresh } from "./ListParts";
import { notePost } from "./plazaNews";
import { SocialContent } from "./SocialContent";

type Deletion = { id: string; comment: boolean };

/** One post with what people said to it. */
export function SocialPostPage() {
  const { id: postId = "" } = useLocalSearchParams<{ id?: string }>();
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/phone/plaza");
  const page = usePagedData({
    async loadPage(client, cursor?: string) {
      const [post, { comments, nextCursor }, { me }] = await Promise.all([
        client.getSocialPost({ id: postId }),
        client.listSocialComments({ postId, cursor }),
        client.getSocialProfile({}),
      ]);
      return { post, ownId: me?.id ?? "", items: comments, next: nextCursor || undefined };
    },
    idOf: (comment: SocialComment) => comment.id,
    failureKey: "social.failed",
    about: postId,
  });
  const { data, items, failure, moreFailure, isLoading, isLoadingMore, reload, loadMore } = page;
  const deletion = useDeletion((deleted) => {
    if (deleted.comment) return void reload();
    notePost(deleted.id, null);
    goBack();
  });
  const { control } = useRefresh(reload);
  const post = data?.post;
  useEffect(() => {
    if (post) notePost(post.id, post);
  }, [post]);

  /** Without an id of one's own, nothing is one's own. */
  const onDelete = (authorId: string | undefined, content: Deletion) =>
    data?.ownId && authorId === data.ownId ? () => deletion.ask(content) : undefined;
  return (
    <ProductPage>
      <ProductHeader title={t("social.post")} onBack={goBack} />
      <FlatList
        data={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <SocialContent item={item} onDelete={onDelete(item.author?.id, { id: item.id, comment: true })} />
        )}
        onEndReached={() => !moreFailure && void loadMore()}
        onEndReachedThreshold={0.5}
        refreshControl={control}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingVertical: 12 }}
        ListHeaderComponent={
          post ? (
            <>
              <SocialContent item={post} onDelete={onDelete(post.author?.id, { id: post.id, comment: false })} />
              <ProductText role="label" className="px-6 pb-3 pt-2">
                {t("social.comments")}
              </ProductText>
            </>
          ) : undefined
        }
        ListEmptyComponent={
          isLoading ? undefined : failure ? (
            <EmptyList
              icon="alert-circle"
              text={failure}
              action={{ label: t("social.retry"), onPress: () => void reload() }}
            />
          ) : (
            <EmptyList icon="message-circle" text={t("social.emptyComments")} />
          )
        }
        ListFooterComponent={
          <ListFooter
            isLoading={isLoadingMore || (isLoading && !data)}
            label={moreFailure || (failure && items.length > 0) ? t("social.retry") : ""}
            onPress={() => void (failure ? reload() : loadMore())}
          />
        }
      />
      {data && (
        <View className="border-t border-ostrel-border px-5 py-3">
          <PrimaryButton
            label={t("social.writeComment")}
            onPress={() => router.push({ pathname: "/phone/publish", params: { post_id: postId } })}
          />
        </View>
      )}
      <ConfirmDialog
        visible={deletion.asked !== null}
        variant="destructive"
        title={t("social.deleteContent")}
        message={t("social.deleteConfirm")}
        confirmLabel={t("social.deleteContent")}
        confirmDisabled={deletion.busy}
        onCancel={deletion.cancel}
        onConfirm={() => void deletion.confirm()}
      />
      <AppFeedback {...(deletion.error ? { message: deletion.error, onDismiss: deletion.dismissError } : page.toast)} />
    </ProductPage>
  );
}

/** Asks first; after a failure the question stays for another try. */
function useDeletion(onDeleted: (content: Deletion) => void) {
  const [state, setState] = useState({ asked: null as Deletion | null, busy: false, error: "" });
  const running = useRef(false);
  async function confirm(): Promise<void> {
    const { asked } = state;
    if (!asked || running.current) return;
    running.current = true;
    setState({ asked, busy: true, error: "" });
    const answer = await askServer((client) =>
      asked.comment ? client.deleteSocialComment({ id: asked.id }) : client.deleteSocialPost({ id: asked.id }),
    );
    running.current = false;
    if (answer.kind === "failed") {
      return setState({ asked, busy: false, error: companionRPCErrorMessage(answer.failure, "social.failed") });
    }
    setState({ asked: null, busy: false, error: "" });
    if (answer.kind === "answered") onDeleted(asked);
  }
  return {
    ...state,
    confirm,
    ask: (asked: Deletion) => setState({ asked, busy: false, error: "" }),
    cancel: () => setState((now) => ({ ...now, asked: null })),
    dismissError: () => setState((now) => ({ ...now, error: "" })),
  };
}
