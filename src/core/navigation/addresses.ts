/** Where a being's memories are. */
export const memoriesOf = (beingId: string) =>
  ({ pathname: "/beings/[beingId]/memories", params: { beingId, view: "inner" } }) as const;
