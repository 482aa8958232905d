import { useMemo } from "react";
import { isAllowedInMode } from "@/core/minorModeRule";
import { useLocalBeingIdentities, useLocalChats, useLocalChatsProjection } from "@/data/projections/chats";
import { sessionStore } from "./state";

const useMinorMode = () => sessionStore((state) => state.me?.minorModeEnabled ?? false);

export function useAvailableBeings() {
  const beings = useLocalBeingIdentities();
  const minorMode = useMinorMode();
  return useMemo(() => beings.filter((being) => isAllowedInMode(being.sourceType, minorMode)), [beings, minorMode]);
}

export function useAvailableChats() {
  const chats = useLocalChats();
  const minorMode = useMinorMode();
  return useMemo(() => chats.filter((chat) => isAllowedInMode(chat.beingSourceType, minorMode)), [chats, minorMode]);
}

export function useAvailableChatsProjection() {
  const projection = useLocalChatsProjection();
  const chats = useAvailableChats();
  return useMemo(() => ({ ...projection, chats }), [projection, chats]);
}
