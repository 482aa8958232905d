/*
 * Opens a stored phone conversation at the message named by the route and lets the user read on
 * from there in both directions. `PhoneHistoryMatchPage` checks the parameters, `PhoneHistory`
 * creates the history store and opens it, and `FoundMessages` draws the messages once the status
 * is "ready". The store holds the loaded part of the conversation, and `useMessageWindow` hands a
 * slice of it to the viewport. Older pages are read when few loaded messages remain outside that
 * slice, newer ones when the visible rows come near its end.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { ActivityIndicator, View } from "react-native";
import { useStore } from "zustand";
import { formatMessageTime } from "@/conversation/messages";
import { MessageActionMenuScope, type MessageMenuController } from "@/conversation/phone/menu";
import { phoneMessageKey } from "@/conversation/phone/phoneMessageOrder";
import { PhoneMessageRow } from "@/conversation/phone/PhoneMessageRow";
import { groupPhoneRow } from "@/conversation/phone/rowGrouping";
import { useMessageWindow } from "@/conversation/phone/useMessageWindow";
import {
  MessageViewport,
  type ViewportActions,
  type ViewportIntent,
  type ViewportPositionReport,
} from "@/conversation/viewport";
import { currentLocale, useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import type { BeingIdentity } from "@/data/projections/chats";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { useLocalBeingStickers, useLocalPhoneStickers } from "@/data/projections/stickers";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAppStore } from "@/session/store";
import { useTimeZone } from "@/session/useTimeZone";
import { useScreenFocused } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductButton, ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { usePhoneModeBeings } from "../usePhoneModeBeings";
import { createPhoneHistory } from "./phoneHistory";

/** Initial position of the found message, as a share of the visible height. */
const FOUND_ALIGNMENT = 0.32;
/**
 * Counts messages in both directions: for older ones those loaded but not yet in the window, for
 * newer ones the last rows of the window.
 */
const READ_AHEAD = 40;

/** Shows a phone conversation at a message found by the search. */
export function PhoneHistoryMatchPage() {
  const { t } = useTranslation();
  const beingId = useParameter("being_id");
  const messageId = useParameter("message_id");
  const keyword = useParameter("keyword");
  const userId = useAppStore((state) => state.userId ?? "");
  const being = usePhoneModeBeings().find((one) => one.beingId === beingId);
  // The keyword goes back with the being, so that the search page can start with the same input.
  const goBack = useGoBack(
    being ? { pathname: "/phone/chat/search", params: { being_id: beingId, keyword } } : "/phone",
  );
  // A missing user id in the store becomes an empty string and fails here too. The history is
  // created only when user, being and message id are all known; otherwise the page shows a text
  // instead.
  const isKnown = userId !== "" && being !== undefined && messageId !== "";
  // The key gives another user, being or message a new `PhoneHistory`. Without it the old history
  // would stay, because the component creates it only once.
  return (
    <ProductPage>
      <ProductHeader title={isKnown ? beingNameOf(being) : t("phone.search.current")} onBack={goBack} />
      {isKnown ? (
        <PhoneHistory
          key={JSON.stringify([userId, beingId, messageId])}
          scopeKey={`phone-search:${userId}:${beingId}:${messageId}`}
          being={being}
          messageId={messageId}
          keyword={keyword}
        />
      ) : (
        <Status text={t("chat.search.historyUnavailable")} />
      )}
    </ProductPage>
  );
}

function Status({ text, isLoading = false }: { text: string; isLoading?: boolean }) {
  const { colors } = useTheme();
  return (
    <View className="flex-1 items-center justify-center gap-3 px-10 pb-20">
      {isLoading && <ActivityIndicator color={colors.accent} />}
      <ProductText tone="muted" className="text-center">
        {text}
      </ProductText>
    </View>
  );
}

/**
 * `scopeKey` is made of the same three ids as the React key, so the message window is named after
 * exactly one opened message.
 */
type PhoneHistoryProps = { scopeKey: string; being: BeingIdentity; messageId: string; keyword: string };

function PhoneHistory(props: PhoneHistoryProps) {
  const { being, messageId } = props;
  const { beingId } = being;
  const { t } = useTranslation();
  const focused = useScreenFocused();
  // The initializer runs at mount, not at later renders, so the store keeps its loaded pages for
  // as long as the component lives.
  const [history] = useState(() => createPhoneHistory(beingId, messageId));
  const { status } = useStore(history.store);
  // `open` turns a failed read into the status "failed" itself, so its promise can be dropped.
  // `void` also keeps the effect from returning that promise as a cleanup.
  useEffect(() => void history.open(), [history]);

  // Messages reach the store before the status changes. The list therefore mounts with both sides
  // present: up to 90 newer rows, the opened one and up to 90 older rows.
  if (status === "loading") return <Status text={t("common.loading")} isLoading />;
  if (status !== "ready") return <Status text={t(FAILURE_TEXTS[status])} />;
  return (
    <MessageActionMenuScope active={focused}>
      {(menu) => <FoundMessages {...props} history={history} menu={menu} />}
    </MessageActionMenuScope>
  );
}

/**
 * Covers the statuses left after "loading" and "ready". "missing" stands for a message that isn't
 * stored and also for one that was withdrawn.
 */
const FAILURE_TEXTS = { failed: "chat.search.historyLoadFailed", missing: "chat.search.historyUnavailable" };

type FoundMessagesProps = PhoneHistoryProps & {
  history: ReturnType<typeof createPhoneHistory>;
  menu: MessageMenuController;
};

/**
 * Gives the id that is compared with `targetId`; rows in the list are named by `phoneMessageKey`
 * instead. At module level the function stays the same one at each render.
 */
const idOf = ({ id }: PhoneModeMessage) => id;

function FoundMessages({ scopeKey, being, messageId, keyword, history, menu }: FoundMessagesProps) {
  const { t } = useTranslation();
  const { messages, more } = useStore(history.store);
  const actions = useRef<ViewportActions>(null);
  const timeZone = useTimeZone();
  const ofBeings = useLocalBeingStickers();
  const own = useLocalPhoneStickers();
  // One set for each role, so that a row can look up its sticker by `message.role`. Messages of
  // the user are checked against the phone's own stickers, those of a being against the beings'
  // stickers.
  const stickersOf = useMemo(() => {
    const ids = (stickers: { id: string }[]) => new Set(stickers.map(({ id }) => id));
    return { user: ids(own), assistant: ids(ofBeings), system: new Set<string>() };
  }, [own, ofBeings]);
  // From here on `window` means the shown slice of the messages, not the global object of the
  // browser.
  const { viewport: window, targetKey } = useMessageWindow({
    data: messages,
    scopeKey,
    itemKey: phoneMessageKey,
    itemId: idOf,
    targetId: messageId,
  });
  const { hasOlder, loadOlder } = window.history!;
  // Loads the next page before the user reaches its place.
  const unseen = messages.length - window.data.length;
  // With 181 messages loaded and 150 in the window, 31 are in reserve, so an older page is read.
  // Each page puts a new `more` object in the store, which runs the effect again until 40 are in
  // reserve or nothing older is left.
  useEffect(() => {
    if (more.older && unseen < READ_AHEAD) void history.loadMore("older");
  }, [history, more, unseen]);
  // In a window of 100 rows, a newer page is asked for as soon as row 61 or a later one is
  // visible. Positions may be reported often; `loadMore` ignores the calls made while a newer page
  // is still being read.
  const onPosition = ({ visibleKeys }: ViewportPositionReport) => {
    if (!more.newer) return;
    const ahead = window.data.slice(-READ_AHEAD).map(phoneMessageKey);
    if (visibleKeys.some((key) => ahead.includes(key))) void history.loadMore("newer");
  };
  const intent = useMemo(
    (): ViewportIntent => ({ kind: "message", key: targetKey, alignment: FOUND_ALIGNMENT }),
    [targetKey],
  );
  // The viewport is told to hold before the window takes in older rows above the visible ones.
  // `loadOlder` only widens the window over loaded messages; reading more of them is left to the
  // effect above.
  const loadEarlier = () => {
    actions.current?.hold();
    loadOlder();
  };

  const renderItem = ({ item: message, index }: { item: PhoneModeMessage; index: number }) => {
    // The first row has no predecessor in the window, even if older messages are loaded, and is
    // grouped as if the conversation began there.
    const { showDate, showAvatar, spacing } = groupPhoneRow(message, window.data[index - 1], false);
    return (
      <View style={{ marginTop: spacing }}>
        {showDate && (
          <ProductText role="caption" tone="muted" className="py-2 text-center">
            {formatMessageTime(message.created_at, timeZone, currentLocale(), t("message.yesterday"))}
          </ProductText>
        )}
        {message.id === messageId && (
          <ProductText role="caption" tone="accent" numberOfLines={1} className="py-1 text-center">
            {keyword ? t("chat.search.located", { keyword }) : t("phone.search.locatedMessage")}
          </ProductText>
        )}
        <PhoneMessageRow
          message={message}
          being={being}
          menu={menu}
          showAvatar={showAvatar}
          stickerAvailable={stickersOf[message.role].has(message.sticker_id ?? "")}
        />
      </View>
    );
  };
  return (
    <MessageViewport
      {...window}
      actionsRef={actions}
      initialFollow={false}
      initialIntent={intent}
      waitForInitialPosition
      onPosition={onPosition}
      onUserScrollStart={() => {
        menu.close();
        dismissKeyboard();
      }}
      contentContainerStyle={{ paddingHorizontal: 14, paddingVertical: 12 }}
      renderItem={renderItem}
      ListHeaderComponent={
        hasOlder ? (
          <View className="items-center pb-2">
            <ProductButton
              label={t("chat.search.loadEarlier")}
              variant="secondary"
              compact
              action={{ onPress: loadEarlier }}
            />
          </View>
        ) : null
      }
    />
  );
}
