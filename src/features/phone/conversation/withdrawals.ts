import { create } from "zustand";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

/** Identifies a message both while it is being sent and after it is stored. */
const nameOf = ({ id, client_message_id }: PhoneModeMessage) => client_message_id || id;

/** Messages that are being withdrawn. That continues when the user leaves the conversation. */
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
