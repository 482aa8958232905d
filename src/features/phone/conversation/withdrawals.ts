import { create } from "zustand";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

/** By which a message stays the same when its stored copy takes the place of the one on its way. */
const nameOf = ({ id, client_message_id }: PhoneModeMessage) => client_message_id || id;

/** The messages that the user is taking back. That goes on when their conversation is left. */
const useWithdrawals = create<{ names: ReadonlySet<string> }>()(() => ({ names: new Set() }));

/** Gives whether a message is being withdrawn. */
export function useIsWithdrawing(): (message: PhoneModeMessage) => boolean {
  const names = useWithdrawals((state) => state.names);
  return (message) => names.has(nameOf(message));
}

/** Runs `withdraw`, unless the same message is being withdrawn already. */
export async function withdrawOnce(message: PhoneModeMessage, withdraw: () => Promise<void>): Promise<void> {
  const name = nameOf(message);
  const { names } = useWithdrawals.getState();
  if (names.has(name)) return;
  useWithdrawals.setState({ names: new Set([...names, name]) });
  await withdraw().finally(() =>
    useWithdrawals.setState(({ names }) => ({ names: new Set([...names].filter((other) => other !== name)) })),
  );
}
