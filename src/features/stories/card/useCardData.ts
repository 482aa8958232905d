import { Code, ConnectError } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import { usePageData, type PageData } from "@/ui/page";

interface CardQuestion<Data> {
  key: readonly string[];
  load(client: CompanionClient): Promise<Data>;
}

/** What a page shows of one card. `isGone` once the card has been deleted, here or on another device. */
export function useCardData<Data>({ key, load }: CardQuestion<Data>): PageData<Data> & { isGone: boolean } {
  const page = usePageData({ key: ["roleplay", ...key], load, failureKey: "roleplay.loadFailed" });
  return { ...page, isGone: page.reason !== null && ConnectError.from(page.reason).code === Code.NotFound };
}
