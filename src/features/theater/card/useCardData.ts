import { Code, ConnectError } from "@connectrpc/connect";
import { useState } from "react";
import type { CompanionClient } from "@/core/rpc/client";
import { usePageData, type PageData } from "@/presentation/page";

interface CardQuestion<Data> {
  load(client: CompanionClient): Promise<Data>;
  signal?: unknown;
}

/** What a page shows of one card. `isGone` once the card has been deleted, here or on another device. */
export function useCardData<Data>({ load, signal }: CardQuestion<Data>): PageData<Data> & { isGone: boolean } {
  const [isGone, setGone] = useState(false);
  const page = usePageData({
    async load(client) {
      try {
        return await load(client);
      } catch (failure) {
        if (ConnectError.from(failure).code === Code.NotFound) setGone(true);
        throw failure;
      }
    },
    failureKey: "roleplay.loadFailed",
    signal,
  });
  return { ...page, isGone };
}
