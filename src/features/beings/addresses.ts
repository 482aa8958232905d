/** Where a being's memories are. */
export const memoriesOf = (beingId: string) =>
  ({ pathname: "/beings/[beingId]/memories", params: { beingId, view: "inner" } }) as const;

/** No page shows a being's memories yet: the ways there stay closed until one does. */
export const hasMemoryPages = false as boolean;
