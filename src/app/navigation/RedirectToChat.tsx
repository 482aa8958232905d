import { Redirect } from "expo-router";

/** Leads back to the chats. */
export function RedirectToChat() {
  return <Redirect href="/chat" />;
}
