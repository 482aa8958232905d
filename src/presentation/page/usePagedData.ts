import { useCallback, useEffect, useRef, useState } from "react";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { askServer } from "@/session/askServer";
import { usePageData, type PageData, type PageQuestion } from "./usePageData";

/*
 * usePageData for lists that the server gives page by page.
 *
 *   const feed = usePagedData({
 *     async loadPage(client, after?: { seed: string; cursor: string }) {
 *       const { posts, seed, nextCursor } = await client.listSocialPosts(after ?? {});
 *       return { items: posts, next: nextCursor ? { seed, cursor: nextCursor } : undefined };
 *     },
 *     idOf: (post) => post.id,
 *     failureKey: "social.failed",
 *   });
 *   <FlatList data={feed.items} onEndReached={feed.loadMore} … />
 *
 * An item that a later page repeats shows once. A failed page leaves the list as it is, and the next `loadMore` asks for
 * the same page. What else `loadPage` returns beside `items` and `next` stands in `data`, from the latest page.
 */

interface Page<Item, Position> {
  items: Item[];
  /** Where the next page begins; undefined at the end. */
  next: Position | undefined;
}

interface PagedQuestion<Item, Position, Answer> extends Omit<PageQuestion<Answer>, "load"> {
  loadPage(client: CompanionClient, after?: Position): Promise<Answer>;
  idOf(item: Item): string;
  /** A reload brings all pages that the user has come to, not just the first: nobody loses their place. */
  keepsLength?: boolean;
}

interface PagedData<Item, Answer> extends PageData<Answer> {
  items: Item[];
  hasMore: boolean;
  isLoadingMore: boolean;
  /** Empty unless the last `loadMore` failed. */
  moreFailure: string;
  loadMore(): Promise<void>;
}

const idle = { isLoading: false, failure: "", announced: "" };

export function usePagedData<Item, Position, Answer extends Page<Item, Position>>(
  question: PagedQuestion<Item, Position, Answer>,
): PagedData<Item, Answer> {
  const latest = useRef<{ question: typeof question; data?: Answer; isLoading: boolean }>({
    question,
    isLoading: true,
  });
  const page = usePageData<Answer>({
    ...question,
    async load(client) {
      let list = await question.loadPage(client);
      const length = question.keepsLength ? (latest.current.data?.items.length ?? 0) : 0;
      while (list.next !== undefined && list.items.length < length) {
        list = joined(list.items, await question.loadPage(client, list.next), question.idOf);
      }
      return list;
    },
  });
  const { data, isLoading, change } = page;
  const [more, setMore] = useState(idle);
  const running = useRef<Answer>(undefined);
  useEffect(() => {
    latest.current = { question, data, isLoading };
  });
  useEffect(() => {
    // A list that began anew has nothing to do with the page that was on its way for the old one.
    if (isLoading) {
      running.current = undefined;
      setMore(idle);
    }
  }, [isLoading]);
  useEffect(() => () => void (running.current = undefined), []);

  const loadMore = useCallback(async () => {
    const { data: list, isLoading: isRefreshing, question: asked } = latest.current;
    if (list?.next === undefined || isRefreshing || running.current) return;
    running.current = list;
    setMore({ ...idle, isLoading: true });
    const answer = await askServer((client) => asked.loadPage(client, list.next));
    if (running.current !== list || answer.kind === "ended") return;
    running.current = undefined;
    if (answer.kind === "failed") {
      const failure = companionRPCErrorMessage(answer.failure, asked.failureKey);
      return setMore({ isLoading: false, failure, announced: failure });
    }
    setMore(idle);
    change((current) => joined(current.items, answer.data, asked.idOf));
  }, [change]);

  return {
    ...page,
    items: data?.items ?? [],
    hasMore: data?.next !== undefined,
    isLoadingMore: more.isLoading,
    moreFailure: more.failure,
    toast: {
      message: page.toast.message || more.announced,
      onDismiss() {
        page.toast.onDismiss();
        setMore((current) => ({ ...current, announced: "" }));
      },
    },
    loadMore,
  };
}

function joined<Item, Answer extends Page<Item, unknown>>(
  held: Item[],
  page: Answer,
  idOf: (item: Item) => string,
): Answer {
  const known = new Set(held.map(idOf));
  return { ...page, items: [...held, ...page.items.filter((item) => !known.has(idOf(item)))] };
}
