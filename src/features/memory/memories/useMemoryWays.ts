import { useRouter } from "expo-router";
import type { HippocampusEntry } from "@/core/rpc/gen/companion/v1/companion_pb";

/** Where a return from the memories leads. */
type MemoryOrigin = "memories" | "personality";

/** The ways between the pages of a being's memories. */
export function useMemoryWays(beingId: string, origin: MemoryOrigin = "memories") {
  const router = useRouter();
  return {
    onRead: ({ id: entryId, kind }: Pick<HippocampusEntry, "id" | "kind">) =>
      router.navigate({ pathname: "/beings/[beingId]/memories/detail", params: { beingId, entryId, kind, origin } }),
    onBrowse: () => router.navigate({ pathname: "/beings/[beingId]/memories/browse", params: { beingId, origin } }),
    onEdit: (memoryId?: string) =>
      router.navigate({
        pathname: "/beings/[beingId]/memories/edit",
        params: memoryId ? { beingId, memoryId } : { beingId },
      }),
  };
}
