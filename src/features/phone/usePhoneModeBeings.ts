import { useMemo } from "react";
import { isAssistant } from "@/core/assistant";
import { useLocalBeingIdentities, type BeingIdentity } from "@/data/projections/chats";

/** The beings that can be written to on the phone: the assistant first, then the most recently changed. */
export function usePhoneModeBeings(): BeingIdentity[] {
  const identities = useLocalBeingIdentities();
  return useMemo(() => {
    const listed = identities.filter(({ sourceType }) => sourceType !== "minor_mode");
    return [...listed.filter(isAssistant), ...listed.filter((being) => !isAssistant(being))];
  }, [identities]);
}
