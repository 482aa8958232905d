/*
 * Draws the screen on which a chat begins, with a greeting and starter texts or, once a first
 * message is on its way, that message. The upper part switches between the two while the composer
 * below stays mounted. Text lives in the draft store under `draftKey`, where the composer, the
 * starters and the taken-back text meet. The message on its way comes from the parent or, failing
 * that, from the stored open send, and while there is one, nothing else can be sent.
 */
import type { ReactElement } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, { FadeInUp } from "react-native-reanimated";
import { ChatFileUploadMenuItem } from "@/conversation/attachments/ChatFileUploadMenuItem";
import { ChatComposer, useReturnedAttachments } from "@/conversation/composer";
import { MenuBackdrop } from "@/conversation/menus";
import {
  ChatMessageBubble,
  formatMessageDate,
  messageListContentStyle,
  useChatFontSize,
} from "@/conversation/messages";
import { ChatSpeechInput, VoicePlaybackProvider } from "@/conversation/voice";
import { showFeedback } from "@/core/feedback/feedback";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { buildPendingUserMessage } from "@/data/realtime/realtimeStore";
import { Presentation, useChatLayout } from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import type { ChatTextInputProps } from "@/ui/input";
import { PageFooter, ScrollArea, Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { usePendingTextRecovery } from "../exchange/usePendingTextRecovery";
import { breakHeadline } from "./headline";
import { noteTypingAtHome } from "./typing";

type ChatHomeProps = {
  /** Key under which the first message is stored while it is written and until its chat exists. */
  draftKey: string;
  /**
   * Must belong to the same being as `draftKey`, since speech input receives both.
   */
  beingId: string;
  /** How the user likes to be called; empty when unknown. */
  preferredName: string;
  /** The first message on its way to this being. */
  pendingMessage: ChatMessage | null;
  accessToken: string;
  activeUserTimeZone: string;
  chatBubbleSkin: string;
  onUserAvatarPress: () => void;
  /** A being is chosen, and no chat with it is being made. */
  canStart: boolean;
  /**
   * While true, speech input is disabled and the composer shows no syncing placeholder, even
   * though `canStart` is false then.
   */
  creating: boolean;
  /**
   * Also decides whether speech input is active, not just whether files can be added.
   */
  attachmentsEnabled: boolean;
  /**
   * The parent owns this state. The menu shows only if sending is possible too, so true here
   * doesn't guarantee an open menu.
   */
  attachmentMenuOpen: boolean;
  onAttachmentMenuOpenChange: (open: boolean) => void;
  /** Resolves with true once the message has been sent. */
  onStart: (text: string, attachments: ChatAttachmentDraft[]) => Promise<boolean>;
};

/**
 * Taken once, outside of React, so these calls cause no subscription. This relies on the store
 * keeping the same actions for its whole life.
 */
const { setDraft, restoreDraft } = useChatDraftStore.getState();

/**
 * Holds translation keys such as "chat.homeStarters.today", not texts. They are translated on use,
 * so they follow the current language.
 */
const STARTERS = ["today", "clarify", "anything"].map((name) => `chat.homeStarters.${name}`);

/** A being's home: what the user sees before there is a chat, and from where they start one. */
export function ChatHome(props: ChatHomeProps) {
  const { draftKey, beingId, pendingMessage, canStart, creating, attachmentsEnabled, onStart } = props;
  const { attachmentMenuOpen, onAttachmentMenuOpenChange } = props;
  const { t } = useTranslation();
  const layout = useChatLayout();
  // After a restart, the first message is only known from the stored open send, until its chat opens.
  const open = usePendingTextRecovery(draftKey);
  // The parent's message wins. One rebuilt from the open send has an empty chat id, as no chat
  // exists yet, and no attachments, so only its text shows. It is a new object on each render, so
  // don't use it as an effect's dependency.
  const pending = pendingMessage ?? (open && buildPendingUserMessage(open.requestId, open.beingId, "", open.text, []));
  // A message on its way blocks the next one, so that one home can't start two chats.
  const canSend = canStart && !pending;
  // When sending becomes impossible, the menu disappears without a call to the parent, whose own
  // state stays as it was.
  const menuOpen = attachmentMenuOpen && canSend;
  const closeMenu = () => onAttachmentMenuOpenChange(false);
  // Holds speech input back until the store reports its drafts as ready. `usePendingTextRecovery`
  // above starts the loading.
  const draftsReady = useChatDraftStore((state) => state.ready);
  const startWith = (starter: string) => {
    // Read when the starter is pressed instead of subscribed to, so that typing doesn't redraw the
    // whole home.
    const draft = useChatDraftStore.getState().drafts[draftKey] ?? "";
    // A starter replaces another starter, but never text that the user wrote.
    const isChoice = STARTERS.some((key) => t(key) === draft.trim());
    // A starter with spaces around it still counts as one and is overwritten. After any other edit
    // it counts as the user's text and goes through `restoreDraft`, as does an empty draft.
    if (isChoice) setDraft(draftKey, starter);
    else restoreDraft(draftKey, starter);
  };

  // The composer sends through this wrapper around `onStart`, while speech input calls `onStart`
  // directly.
  const { send, stageRef } = useReturnedAttachments(draftKey, onStart);

  // The composer is keyed by `draftKey`, so another key mounts a fresh one and no local state
  // passes from one draft to the next. It stays outside the switch above it, because moving it
  // into a branch would remount it, and lose the focus, as soon as the first message is sent.
  return (
    <VoicePlaybackProvider accessToken={props.accessToken} scope={draftKey} messageIds={pending ? [pending.id] : []}>
      <View style={[styles.fill, layout.conversation]}>
        {pending ? (
          <FirstMessage {...props} message={pending} />
        ) : (
          <Greeting preferredName={props.preferredName} onStarter={canStart ? startWith : undefined} />
        )}
        {menuOpen && <MenuBackdrop label={t("chat.closeAttachmentMenu")} onPress={closeMenu} />}
        {/* Above the backdrop, so that the composer and its menu still receive touches. */}
        <PageFooter plain className="z-30">
          <ChatComposer
            key={draftKey}
            uiEditable
            draftKey={draftKey}
            canSend={canSend}
            sendMessage={send}
            stageRef={stageRef}
            allowDraftEditing
            placeholder={creating || canStart ? undefined : t("chat.syncing")}
            attachmentsEnabled={attachmentsEnabled}
            attachmentMenuOpen={menuOpen}
            onAttachmentMenuOpenChange={onAttachmentMenuOpenChange}
            onInputFocus={() => noteTypingAtHome(true)}
            onInputBlur={() => noteTypingAtHome(false)}
            renderInput={(input) => (
              <ChatSpeechInput
                beingId={beingId}
                draftKey={draftKey}
                active={attachmentsEnabled}
                disabled={!draftsReady || !canSend || creating}
                onStart={closeMenu}
                onSend={onStart}
              >
                {input as ReactElement<ChatTextInputProps>}
              </ChatSpeechInput>
            )}
            extraItems={(imageCount, onSelected) => (
              <ChatFileUploadMenuItem disabled={!canSend} imageCount={imageCount} onAttachmentsSelected={onSelected} />
            )}
          />
        </PageFooter>
      </View>
    </VoicePlaybackProvider>
  );
}

/**
 * Without `onStarter`, the starter buttons aren't drawn at all, which is the case while no chat
 * can be started.
 */
type GreetingProps = { preferredName: string; onStarter?: (text: string) => void };

function Greeting({ preferredName, onStarter }: GreetingProps) {
  const { t } = useTranslation();
  const surface = useChatSurface();
  const { colors } = useTheme();
  // Uses `||` because an unknown name arrives as an empty string, which `??` would let through.
  const name = preferredName || t("chat.defaultPreferredName");
  return (
    <ScrollArea style={styles.fill} contentContainerStyle={styles.greeting}>
      <Animated.View entering={FadeInUp.duration(500).springify().damping(18)} style={styles.greetingBlock}>
        <OstrelLogo size={64} />
        <Text className="mt-5 font-geist text-[14px]/[20px] text-ostrel-ink opacity-85">{t("chat.homeGreeting")}</Text>
        <Text
          accessibilityRole="header"
          className="mt-2 text-center font-newsreader text-[26px]/[36px] text-ostrel-ink"
        >
          {breakHeadline(t("chat.homeWaiting", { name }))}
        </Text>
        <Text
          className={`mt-2 text-center font-geist text-[14px]/[22px] ${
            surface.enabled ? "text-ostrel-ink opacity-85" : "text-ostrel-secondary"
          }`}
        >
          {t("chat.homeIntro")}
        </Text>
        {onStarter && (
          <View className="mt-6 w-full gap-2">
            {STARTERS.map((key) => {
              // The same translated text is shown and put into the draft. `startWith` recognizes
              // an earlier choice by comparing with it, so both must use the same key.
              const text = t(key);
              return (
                <Pressable
                  key={key}
                  accessibilityRole="button"
                  onPress={() => onStarter(text)}
                  className="min-h-12 items-center justify-center rounded-2xl border border-ostrel-border px-4 py-2.5 active:opacity-65"
                  style={{ backgroundColor: surface.mist(colors.surfaceRaised) }}
                >
                  <Text className="text-center font-geist-medium text-[14px]/[20px] text-ostrel-ink">{text}</Text>
                </Pressable>
              );
            })}
          </View>
        )}
      </Animated.View>
    </ScrollArea>
  );
}

/**
 * The message that will open the chat. It can no longer be stopped, but the user can copy its text back into the
 * composer.
 */
function FirstMessage(props: ChatHomeProps & { message: ChatMessage }) {
  const { message, activeUserTimeZone } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const surface = useChatSurface();
  const { level } = useChatFontSize();
  // Only copies the text; the send itself goes on. The message stays on screen and sending stays
  // blocked, so the user can edit the copy but can't send it while the first one is pending. The
  // feedback tells them that the stop isn't confirmed.
  const takeTextBack = () => {
    restoreDraft(props.draftKey, message.text);
    showFeedback({ kind: "error", text: t("chat.recovery.stopUnconfirmed") });
  };
  // The bubble's usual actions are switched off, and the handlers it still requires do nothing.
  // Taking the text back is offered only if there is text, because a message with attachments
  // alone has nothing to copy.
  return (
    <ScrollArea style={styles.fill} contentContainerStyle={messageListContentStyle}>
      <Presentation
        name="Notice"
        data={{
          kind: "date",
          text: formatMessageDate(message.created_at, activeUserTimeZone, currentLocale()),
          fill: surface.fill(colors.soft),
          hasBackground: surface.enabled,
        }}
      />
      <ChatMessageBubble
        uiEditable
        item={message}
        spacing="mb-6"
        assistantLabel=""
        assistantAvatarRef=""
        assistantAvatarSymbol=""
        actionsVisible={false}
        canEdit={false}
        canDelete={false}
        showRegenerate={false}
        showTime={false}
        mutationsDisabled
        showAvatar
        fontSizeLevel={level}
        bubbleSkin={props.chatBubbleSkin}
        timeZone={activeUserTimeZone}
        onUserAvatarPress={props.onUserAvatarPress}
        onEditSending={message.text ? takeTextBack : undefined}
        onEdit={nothing}
        onToggleActions={nothing}
        onDeleteMessage={nothing}
        onRegenerateMessage={nothing}
      />
    </ScrollArea>
  );
}

/**
 * One shared function keeps the bubble's props the same between renders. It may stand below its
 * use, since components run only after the module has loaded.
 */
const nothing = () => undefined;

/**
 * `flexGrow` lets a short greeting fill the height and be centered, while a taller one, for
 * example with large type, grows past it and scrolls.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  greeting: { flexGrow: 1, justifyContent: "center", alignItems: "center", paddingHorizontal: 28, paddingVertical: 24 },
  greetingBlock: { width: "100%", maxWidth: 360, alignItems: "center" },
});
