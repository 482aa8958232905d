import { useAppStore } from "@/session/store";
import { ChatPage } from "./ChatPage";
import { SignInNeeded } from "./RouteStates";
import { useOpenChat } from "./useOpenChat";

/** The open chat. */
export function PrivateChatRoutePage() {
  const authPhase = useAppStore((state) => state.authPhase);
  const { chat, inPlace } = useOpenChat(true);
  if (authPhase === "logged_out") return <SignInNeeded />;
  return inPlace ?? <ChatPage chat={chat} />;
}
