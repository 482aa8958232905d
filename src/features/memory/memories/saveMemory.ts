import type { CompanionClient } from "@/core/rpc/client";

interface Memory {
  beingId: string;
  content: string;
  /** Without one it is new. */
  memoryId?: string;
}

/**
 * Stores a memory. Where the answer got lost, it looks whether the server has it. `onGone` tells that the memory was
 * deleted meanwhile.
 */
export async function saveMemory(client: CompanionClient, memory: Memory, onGone: () => void): Promise<object> {
  const { beingId, content, memoryId } = memory;
  try {
    return await (memoryId
      ? client.updateBeingMemory({ beingId, memoryId, content })
      : client.createBeingMemory({ beingId, content }));
  } catch (failure) {
    const written = await client.getHippocampus({ beingId }).then(
      ({ entries }) => entries.filter(({ kind }) => kind === "editable"),
      () => undefined,
    );
    if (written?.some((entry) => entry.content === content && (!memoryId || entry.id === memoryId))) return {};
    if (memoryId && written && !written.some(({ id }) => id === memoryId)) onGone();
    throw failure;
  }
}
