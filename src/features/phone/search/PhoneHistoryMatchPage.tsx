import { useLocalSearchParams } from "expo-router";
import { useEffect, useMemo, useRef, useState } from "react";
import { ActivityIndicator, View } from "react-native";
import { formatMessageTime } from "@/conversation/messages";
import { MessageActionMenuScope, type MessageMenuController } from "@/conversation/phone/menu";
import { phoneMessageKey } from "@/conversation/phone/phoneMessageOrder";
import { PhoneMessageRow } from "@/conversation/phone/PhoneMessageRow";
import { useMessageWindow } from "@/conversation/phone/useMessageWindow";
import { MessageViewport, type ViewportActions, type ViewportIntent } from "@/conversation/viewport";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { useLocalBeingStickers, useLocalPhoneStickers } from "@/data/projections/stickers";
import { dismissKeyboard } from "@/platform/keyboard";
import { ProductButton, ProductHeader, ProductPage, ProductText, useGoBack } from "@/presentation/kit";
import { beingNameOf } from "@/presentation/kit/IdentityAvatar";
import { useScreenFocused } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";
import { useAppStore } from "@/session/store";
import { usePhoneModeBeings } from "../usePhoneModeBeings";
import { readPhoneHistory } from "./phoneHistory";

/** Where in the readable height the found message stands at first. */
const FOUND_ALIGNMENT = 0.32;
const TIME_GAP_MS = 20 * 60_000;

/** A phone conversation at a found message. */
export function PhoneHistoryMatchPage() {
  const { t } = useTranslation();
  const params = useLocalSearchParams<{ being_id?: string; message_id?: string; keyword?: string }>();
  const { being_id: beingId = "", message_id: messageId = "", keyword = "" } = params;
  const userId = useAppStore((state) => state.userId ?? "");
  const being = usePhoneModeBeings().find((one) => one.beingId === beingId);
  const goBack = useGoBack(
    being ? { pathname: "/phone/chat/search", params: { being_id: beingId, keyword } } : "/phone",
  );
  const isKnown = userId !== "" && being !== undefined && messageId !== "";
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

type PhoneHistoryProps = { scopeKey: string; being: BeingIdentity; messageId: string; keyword: string };

function PhoneHistory(props: PhoneHistoryProps) {
  const { being, messageId } = props;
  const { beingId } = being;
  const { t } = useTranslation();
  const focused = useScreenFocused();
  const [messages, setMessages] = useState<PhoneModeMessage[] | "failed">();
  useEffect(() => {
    let isShown = true;
    readPhoneHistory(beingId).then(
      (read) => isShown && setMessages(read),
      (failure: unknown) => {
        console.warn("[history search] conversation not read", { error: String(failure) });
        if (isShown) setMessages("failed");
      },
    );
    return () => void (isShown = false);
  }, [beingId]);

  if (!messages) return <Status text={t("common.loading")} isLoading />;
  if (messages === "failed") return <Status text={t("chat.search.historyLoadFailed")} />;
  const found = messages.find(({ id }) => id === messageId);
  if (!found || found.withdrawn) return <Status text={t("chat.search.historyUnavailable")} />;
  return (
    <MessageActionMenuScope active={focused}>
      {(menu) => <FoundMessages {...props} messages={messages} menu={menu} />}
    </MessageActionMenuScope>
  );
}

type FoundMessagesProps = PhoneHistoryProps & { messages: PhoneModeMessage[]; menu: MessageMenuController };

const idOf = ({ id }: PhoneModeMessage) => id;

function FoundMessages({ scopeKey, being, messageId, keyword, messages, menu }: FoundMessagesProps) {
  const { t } = useTranslation();
  const actions = useRef<ViewportActions>(null);
  const timeZone = useAppStore((state) => state.me?.timeZone?.trim()) || "UTC";
  const ofBeings = useLocalBeingStickers();
  const own = useLocalPhoneStickers();
  const stickersOf = useMemo(() => {
    const ids = (stickers: { id: string }[]) => new Set(stickers.map(({ id }) => id));
    return { user: ids(own), assistant: ids(ofBeings), system: new Set<string>() };
  }, [own, ofBeings]);
  const { viewport: window, targetKey } = useMessageWindow({
    data: messages,
    scopeKey,
    itemKey: phoneMessageKey,
    itemId: idOf,
    targetId: messageId,
  });
  const { hasOlder, loadOlder } = window.history!;
  const intent = useMemo(
    (): ViewportIntent => ({ kind: "message", key: targetKey, alignment: FOUND_ALIGNMENT }),
    [targetKey],
  );
  const loadEarlier = () => {
    actions.current?.hold();
    loadOlder();
  };

  const renderItem = ({ item: message, index }: { item: PhoneModeMessage; index: number }) => {
    const previous = window.data[index - 1];
    const startsTime = !previous || message.created_at - previous.created_at >= TIME_GAP_MS;
    const isNewSpeaker = previous?.role !== message.role;
    return (
      <View style={{ marginTop: isNewSpeaker ? 10 : 3 }}>
        {startsTime && (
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
          showAvatar={isNewSpeaker}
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
