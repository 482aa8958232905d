import { Redirect, useLocalSearchParams } from "expo-router";
import { useEffect } from "react";
import { ChatHistorySearchPage } from "@/features/chat/search/ChatHistorySearchPage";

/** The search of a being's chats, with `typed` in its field. */
export default function Search() {
  const { beingId, typed } = useLocalSearchParams<{ beingId?: string; typed?: string }>();
  useEffect(() => {
    if (typed) typeInto(document.querySelector("input"), typed);
  }, [typed]);
  if (!beingId) return <Redirect href={"/history/search?beingId=mira&typed=boat"} />;
  return <ChatHistorySearchPage />;
}

function typeInto(input: HTMLInputElement | null, text: string): void {
  // React notices only what goes through the element's own setter.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(input, text);
  input?.dispatchEvent(new Event("input", { bubbles: true }));
}
