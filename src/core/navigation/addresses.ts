/** The page with a being's memories. */
export const memoriesOf = (beingId: string) =>
  ({ pathname: "/beings/[beingId]/memories", params: { beingId, view: "inner" } }) as const;
