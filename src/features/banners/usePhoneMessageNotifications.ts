import { useGlobalSearchParams, usePathname, useRouter } from "expo-router";
import { useCallback, useEffect, useRef } from "react";
import { Keyboard } from "react-native";
import { usePhoneChatPreferences } from "@/conversation/unread/preferences";
import { sessionOfToken } from "@/core/sessionGuard";
import { compareIds } from "@/core/shared/ids";
import { useLocalBeingIdentities, type BeingIdentity } from "@/data/projections/chats";
import type { ArrivalNotice } from "@/data/sync/arrivals";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import { dropBanner, holdBanner, useBannerOf } from "./heldBanner";

export type PhoneMessageNotification = ArrivalNotice & { being: BeingIdentity };

type Options = { enabled: boolean; userId: string };

/**
 * Announces the newest message that a being wrote by itself, unless the user has that conversation open or muted it.
 */
export function usePhoneMessageNotifications({ enabled, userId }: Options) {
  const router = useRouter();
  const { selectChat } = useAppNavigation();
  const beingOf = useAnnouncedBeing();
  const held = useBannerOf("being")?.notice;
  const being = held && enabled ? beingOf(held) : undefined;
  const notification: PhoneMessageNotification | null = held && being ? { ...held, being } : null;

  const latest = useRef({ enabled, beingOf });
  useEffect(() => {
    latest.current = { enabled, beingOf };
  });
  // Messages that arrived before the user signed in or returned to the app aren't announced.
  const since = useRef(0);
  useEffect(() => {
    const startAnew = () => {
      since.current = systemClock.now();
      dropBanner("being");
    };
    startAnew();
    return appState.subscribe(startAnew);
  }, [enabled, userId]);

  const isShown = being !== undefined;
  useEffect(() => {
    if (held && !isShown) dropBanner("being");
  }, [held, isShown]);

  const receiveMessages = useCallback((notices: ArrivalNotice[], accessToken: string, receivedAt: number) => {
    const { enabled, beingOf } = latest.current;
    const isNews = receivedAt >= since.current && appState.isActive() && sessionOfToken(accessToken).holds();
    if (!enabled || !isNews) return;
    const [newest] = notices.filter(beingOf).sort(newestFirst);
    if (newest) holdBanner({ from: "being", notice: newest });
  }, []);

  function openConversation(): void {
    // A double tap may call this again before the banner is gone.
    if (!notification || !dropBanner("being")) return;
    Keyboard.dismiss();
    const { being_id } = notification;
    if ("chat_id" in notification) selectChat(notification.chat_id, being_id);
    // eslint-disable-next-line no-restricted-properties -- the way back leads to the conversation that was open
    else router.push({ pathname: "/phone/chat", params: { being_id } });
  }
  return { notification, receiveMessages, dismiss: () => void dropBanner("being"), openConversation };
}

const newestFirst = (one: ArrivalNotice, other: ArrivalNotice) =>
  other.created_at - one.created_at || compareIds(other.id, one.id);

/** Returns a function that finds the being of a message, or undefined when the message must not be announced. */
function useAnnouncedBeing() {
  const pathname = usePathname();
  const [openBeingId] = [useGlobalSearchParams<{ being_id?: string | string[] }>().being_id].flat();
  const activeChatId = useAppStore((state) => state.activeChatId);
  const beings = useLocalBeingIdentities();
  const { ready, byBeing } = usePhoneChatPreferences();
  return function beingOf(notice: ArrivalNotice): BeingIdentity | undefined {
    const being = beings.find(({ beingId }) => beingId === notice.being_id);
    if (being?.beingStatus !== "active" || being.sourceType === "minor_mode") return undefined;
    if ("chat_id" in notice) {
      // A new chat opens at /chat, the being's home, instead of /chat/private.
      const isOpen = ["/chat", "/chat/private"].includes(pathname) && activeChatId === notice.chat_id;
      return isOpen ? undefined : being;
    }
    const isOpen = pathname === "/phone/chat" && openBeingId === being.beingId;
    const isWelcome = ready && !byBeing[being.beingId]?.muted && being.phoneFriendStatus === "friend";
    return isWelcome && !isOpen ? being : undefined;
  };
}
