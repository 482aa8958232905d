/*
 * Draws part of a chat's history, placed at a message the search has found. The address names the
 * being, chat, message and keyword; the list of available chats decides whether the chat may be
 * shown, and useChatHistoryMatch supplies the messages with a start index. FoundInChat shows the
 * messages from that index on and asks for earlier ones through the viewport's history or a
 * button. The messages before the index stay in the state, because the day headings are worked out
 * from them too.
 */
import { useMemo, useRef } from "react";
import { ActivityIndicator, View } from "react-native";
import { messageDayKey } from "@/conversation/messages/time/messageTime";
import { MessageViewport, type ViewportActions, type ViewportIntent } from "@/conversation/viewport";
import { VoicePlaybackProvider } from "@/conversation/voice";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import { QUIET_MS, useHasLasted } from "@/core/shared/useHasLasted";
import type { SpokenMessage } from "@/data/queries/messages";
import { useAppNavigation } from "@/session/appNavigation";
import { useAvailableChatsProjection } from "@/session/available";
import { useAccessToken } from "@/session/state";
import { useTimeZone } from "@/session/useTimeZone";
import { useTheme } from "@/slots/theme";
import { ProductButton, ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { DayChip, HistoryMessageRow } from "./HistoryMessageRow";
import { useChatHistoryMatch, type ChatHistoryMatchState } from "./useChatHistoryMatch";

/** Initial position of the found message, as a share of the visible height. */
const FOUND_ALIGNMENT = 0.32;

/** Shows a chat, beginning at a message found by the search. */
export function ChatHistoryMatchPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const goBack = useGoBack("/chat/search");
  const { selectChat } = useAppNavigation();
  const beingId = useParameter("beingId");
  const chatId = useParameter("chatId");
  const messageId = useParameter("messageId");
  const keyword = useParameter("keyword");
  const { chats, status } = useAvailableChatsProjection();
  const chat = chats.find((available) => available.chatId === chatId);
  // Called before it is clear whether the chat is available, as hooks can't be conditional. Its
  // state is used only if the chat is listed.
  const match = useChatHistoryMatch(beingId, chatId, messageId);
  const { scopeKey, loadEarlier } = match;
  // The address may name a chat that minor mode hides.
  const state = chat ? match.state : status === "loading" ? undefined : missing;
  // Until this is true the loading notice is laid out but transparent, so a quick load doesn't
  // flash. A failure is visible at once, because the transparency applies only without a state.
  const isSlow = useHasLasted(QUIET_MS);
  const enter = { onPress: () => selectChat(chatId, beingId) };

  // The scope key gives each scope its own FoundInChat, so the viewport starts anew at the found
  // message instead of keeping the position of another chat. The header falls back from the chat's
  // title to the being's name and then to the search title, and without a listed chat it has no
  // button to enter it.
  return (
    <ProductPage>
      <ProductHeader
        title={chat?.title || chat?.beingName || t("chat.search.title")}
        onBack={goBack}
        right={
          chat && <ProductButton label={t("chat.search.enterChat")} variant="ghost" accent compact action={enter} />
        }
      />
      {state?.status === "ready" ? (
        <FoundInChat
          key={scopeKey}
          state={state}
          messageId={messageId}
          keyword={keyword}
          loadEarlier={loadEarlier}
          beingName={beingNameOf(chat)}
        />
      ) : (
        <View
          className="flex-1 items-center justify-center gap-3 px-10 pb-20"
          style={!state && !isSlow && { opacity: 0 }}
        >
          {!state && <ActivityIndicator color={colors.accent} />}
          <ProductText tone="muted" className="text-center">
            {t(state ? FAILURE_TEXTS[state.status] : "common.loading")}
          </ProductText>
        </View>
      )}
    </ProductPage>
  );
}

/**
 * Replaces the hook's state if the chat isn't listed and the list is no longer loading, which
 * includes a failed load. Its empty messages are never drawn, because only "ready" leads to
 * FoundInChat.
 */
const missing: ChatHistoryMatchState = { scopeKey: "", status: "missing", messages: [], startIndex: 0 };

/**
 * The entry for "ready" only completes the Record type; with that status the messages are drawn
 * and no text is looked up.
 */
const FAILURE_TEXTS: Record<ChatHistoryMatchState["status"], string> = {
  ready: "",
  missing: "chat.search.historyUnavailable",
  error: "chat.search.historyLoadFailed",
};

type FoundInChatProps = {
  state: ChatHistoryMatchState;
  messageId: string;
  keyword: string;
  beingName: string;
  loadEarlier: () => void;
};

function FoundInChat({ state, messageId, keyword, beingName, loadEarlier }: FoundInChatProps) {
  const { t, language } = useTranslation();
  const accessToken = useAccessToken();
  const actions = useRef<ViewportActions>(null);
  const { messages, startIndex } = state;
  // With 50 messages and a startIndex of 20, the last 30 are shown and hasOlder is true. At 0 all
  // are shown, and the button for earlier messages goes away.
  const shown = useMemo(() => messages.slice(startIndex), [messages, startIndex]);
  const hasOlder = startIndex > 0;
  const history = useMemo(() => ({ hasOlder, loadOlder: loadEarlier }), [hasOlder, loadEarlier]);
  // Memoised so that a redraw, for instance after earlier messages load, doesn't hand the viewport
  // a new intent for the same message.
  const intent = useMemo(
    (): ViewportIntent => ({ kind: "message", key: messageId, alignment: FOUND_ALIGNMENT }),
    [messageId],
  );
  const timeZone = useTimeZone();
  // Accepts undefined because the very first message has none before it: with startIndex 0, row 0
  // is compared with messages[-1]. With startIndex 20, row 0 is messages[20] and is compared with
  // messages[19].
  const dayOf = (message?: SpokenMessage) => messageDayKey(message?.createdAt, timeZone, language);
  /**
   * Compares with the previous message even if that isn't shown yet. Otherwise the date would disappear when earlier
   * messages load, and the text would move while the user reads.
   */
  const startsDay = (index: number) => dayOf(shown[index]) !== dayOf(messages[startIndex + index - 1]);
  // The button calls hold on the viewport before it asks for more. Loading that the viewport
  // starts itself goes straight to loadEarlier through history.
  const loadByHand = () => {
    actions.current?.hold();
    loadEarlier();
  };
  const messageIds = useMemo(() => shown.map(keyOf), [shown]);
  // If the first row shown doesn't start its day, it has no date of its own, so the header gives
  // the date above it. Only the found message receives the keyword.
  return (
    <VoicePlaybackProvider accessToken={accessToken} scope={state.scopeKey} messageIds={messageIds}>
      <MessageViewport
        scopeKey={state.scopeKey}
        data={shown}
        itemKey={keyOf}
        initialNumToRender={5}
        initialFollow={false}
        initialIntent={intent}
        waitForInitialPosition
        history={history}
        actionsRef={actions}
        contentContainerStyle={{ paddingHorizontal: 20, paddingTop: 16, paddingBottom: 40 }}
        ListHeaderComponent={
          <>
            {hasOlder && (
              <View className="items-center pb-4">
                <ProductButton
                  label={t("chat.search.loadEarlier")}
                  variant="secondary"
                  compact
                  action={{ onPress: loadByHand }}
                />
              </View>
            )}
            {shown[0] && !startsDay(0) && <DayChip time={shown[0].createdAt} timeZone={timeZone} />}
          </>
        }
        renderItem={({ item, index }) => (
          <HistoryMessageRow
            message={item}
            beingName={beingName}
            timeZone={timeZone}
            startsDay={startsDay(index)}
            foundKeyword={item.id === messageId ? keyword : undefined}
          />
        )}
      />
    </VoicePlaybackProvider>
  );
}

/**
 * Defined outside the component so that its identity is constant across redraws.
 */
const keyOf = (message: SpokenMessage) => message.id;
