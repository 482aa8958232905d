import { Redirect, useRouter } from "expo-router";
import { useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { useStore } from "zustand";
import { ChatComposer } from "@/conversation/composer";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { conversationColumn, messageListContentStyle } from "@/conversation/messages";
import { BreathingDots } from "@/conversation/messages/marks/BreathingDot";
import { MessageViewport, type ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import type { RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { modelDisplayName } from "@/core/shared/modelLabels";
import { useLocalModelCatalog } from "@/data/projections/modelCatalog";
import { useServerChanges } from "@/session/server/serverData";
import { useAccessToken } from "@/session/state";
import {
  Presentation,
  PresentationIcon,
  PresentationScope,
  shadowStyle,
  usePresentationEnvironment,
} from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { TextEditBottomSheet } from "@/ui/input";
import { BeingAvatar, ProductText } from "@/ui/kit";
import { FullscreenImageViewer } from "@/ui/media/FullscreenImageViewer";
import { useInFront } from "@/ui/page";
import { useBackButton } from "@/ui/page/useBackButton";
import { ChatCanvas } from "@/ui/surface";
import { useCardFace } from "../covers";
import type { Conversation } from "./conversation";
import { MessageRow, UserLine, type MessageOperations } from "./MessageRow";
import { ModelSheet } from "./ModelSheet";
import { lineKey, openConversation } from "./openConversations";
import type { RoleplayPending } from "./pending";
import { authorised, type IllustrationSource } from "./RoleplayIllustration";
import { canAsk, hasLineInDoubt, isHeldUp, isReplyRunning, type ConversationState } from "./story";

type ConversationScreenProps = {
  cardId: string;
  chatId: string;
  /** Until the story itself has been read. */
  cardName: string;
  /** True if the chat was branched off another chat of this card. */
  isBranch: boolean;
  /** The host is creating a chat, and takes no further request for one. */
  creating: boolean;
  onChats: () => void;
  onNew: () => void;
  onBranch: (throughMessageId: bigint) => void;
};

/** One story, as it is played. */
export function ConversationScreen(props: ConversationScreenProps) {
  const { cardId, chatId, creating, onChats } = props;
  const router = useRouter();
  const [conversation] = useState(() => openConversation(cardId, chatId));
  const state = useStore(conversation.store);
  const { isGone, card, edited, savingEdit } = state;
  const busy = state.busy || isReplyRunning(state);
  const { t } = useTranslation();
  const [isChoosingModel, setChoosingModel] = useState(false);
  const [image, setImage] = useState<IllustrationSource>();
  const accessToken = useAccessToken();
  const viewport = useRef<ViewportActions>(null);
  const openImage = useCallback(
    (source: IllustrationSource) => {
      setImage(source);
      // Reading the chat renews an expired session, which the full-screen picture needs.
      void conversation.refreshConversation("newest");
    },
    [conversation],
  );
  useFollowing(conversation);
  useBackButton(onChats);

  const modelId = card?.modelId ?? "";
  const model = useLocalModelCatalog().find(({ id }) => id === modelId);
  if (isGone) return <Redirect href="/theater" />;
  return (
    <PresentationScope pageKind="chat">
      <ChatCanvas>
        <StoryHeader
          cardId={cardId}
          isBranch={props.isBranch}
          name={card?.name ?? props.cardName}
          modelName={model ? modelDisplayName(model.displayName, t) : ""}
          onBack={onChats}
          onModel={() => setChoosingModel(true)}
        >
          <HeaderButton
            icon="feather"
            label={t("roleplay.authorNote")}
            onPress={() => router.navigate({ pathname: "/theater/author-note", params: { cardId, chatId } })}
          />
          <HeaderButton icon="plus" label={t("roleplay.newChat")} disabled={creating} onPress={props.onNew} />
        </StoryHeader>
        <ChatKeyboardLayout
          style={styles.fill}
          composer={
            <StoryComposer
              conversation={conversation}
              draftKey={lineKey(cardId, chatId)}
              onSend={() => viewport.current?.follow()}
            />
          }
        >
          <Messages {...props} conversation={conversation} viewport={viewport} onOpenImage={openImage} />
        </ChatKeyboardLayout>
      </ChatCanvas>
      <ModelSheet
        visible={isChoosingModel}
        modelId={modelId}
        disabled={busy}
        onChoose={(chosen) => void conversation.select(chosen).then((isChosen) => isChosen && setChoosingModel(false))}
        onClose={() => setChoosingModel(false)}
      />
      {edited && (
        <TextEditBottomSheet
          visible
          key={String(edited.id)}
          value={edited.text}
          typed={state.unsavedEdit?.messageId === edited.id ? state.unsavedEdit.text : undefined}
          isSaving={savingEdit}
          title={t("roleplay.editMessage")}
          contentLabel={t("roleplay.messageText")}
          confirmLabel={t(savingEdit ? "common.saving" : "common.save")}
          disabled={savingEdit || busy || isHeldUp(state)}
          onConfirm={conversation.saveEdit}
          onClose={() => conversation.edit(undefined)}
        />
      )}
      {image && (
        <FullscreenImageViewer visible {...authorised(image, accessToken)} onClose={() => setImage(undefined)} />
      )}
    </PresentationScope>
  );
}

/** Reads the story again whenever the screen comes to the front, and when something has changed on the server. */
function useFollowing(conversation: Conversation): void {
  const isInFront = useInFront();
  const revision = useServerChanges("roleplay");
  useEffect(() => (isInFront ? conversation.show() : undefined), [conversation, isInFront]);
  const known = useRef(revision);
  useEffect(() => {
    if (known.current !== revision) void conversation.refreshConversation();
    known.current = revision;
  }, [conversation, revision]);
}

type StoryHeaderProps = {
  cardId: string;
  isBranch: boolean;
  name: string;
  modelName: string;
  onBack: () => void;
  onModel: () => void;
  children: ReactNode;
};

function StoryHeader({ cardId, isBranch, name, modelName, onBack, onModel, children }: StoryHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const face = useCardFace(cardId);
  const label = t("roleplay.selectModel");
  return (
    <Presentation
      name="Header"
      data={{
        name,
        modelName: modelName || label,
        memoryLabel: isBranch ? t("roleplay.branchLabel") : "",
        memoryColor: colors.accent,
        staticIdentity: !name,
        avatar: <BeingAvatar name={name} previewUri={face} size={30} shape="circle" />,
        avatarAction: { label: name, onPress: onModel },
        modelAction: { label, onPress: onModel },
        history: { label: t("common.back"), icon: "chevron-left", onPress: onBack },
        accessory: children,
        backgroundColor: "transparent",
        Icon: PresentationIcon,
      }}
    />
  );
}

type HeaderButtonProps = { icon: string; label: string; disabled?: boolean; onPress: () => void };

function HeaderButton({ icon, label, disabled, onPress }: HeaderButtonProps) {
  const ui = usePresentationEnvironment();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={2}
      onPress={onPress}
      className="size-10 items-center justify-center rounded-full bg-ostrel-surface-raised active:opacity-70"
      style={{ boxShadow: shadowStyle(ui, "card"), opacity: disabled ? 0.5 : undefined }}
    >
      <PresentationIcon name={icon} size={18} color={ui.colors.secondary} />
    </Pressable>
  );
}

type Row = { key: string; message?: RoleplayMessage; line?: string };

/** A line that was sent here keeps its row when the server's copy comes. */
function rowsOf({ messages, takenLine }: Pick<ConversationState, "messages" | "takenLine">): Row[] {
  const keyOf = ({ role, requestId, id }: RoleplayMessage) => (role === "user" && requestId ? requestId : String(id));
  const rows: Row[] = messages.map((message) => ({ key: keyOf(message), message }));
  const isNew = takenLine && !messages.some(({ requestId }) => requestId === takenLine.requestId);
  if (isNew) rows.push({ key: takenLine.requestId, line: takenLine.text });
  return rows;
}

const keyOfRow = ({ key }: Row) => key;

type MessagesProps = ConversationScreenProps & {
  conversation: Conversation;
  viewport: React.RefObject<ViewportActions | null>;
  onOpenImage: (source: IllustrationSource) => void;
};

function Messages({ chatId, creating, onBranch, conversation, viewport, onOpenImage }: MessagesProps) {
  const { t } = useTranslation();
  const state = useStore(conversation.store);
  const { card, messages, takenLine, hasOlder, initialReady, imageRunning } = state;
  const [chosenId, setChosenId] = useState<bigint>();
  const rows = useMemo(() => rowsOf({ messages, takenLine }), [messages, takenLine]);
  const characterName = card?.name ?? "";
  const disabled = !canAsk(state);
  const latestBranch = useRef(onBranch);
  useEffect(() => {
    latestBranch.current = onBranch;
  });
  const operations = useMemo((): MessageOperations => {
    const follow = () => viewport.current?.follow();
    return {
      characterName,
      disabled: disabled || creating,
      onEdit: conversation.edit,
      onBranch: ({ id }) => latestBranch.current(id),
      onIllustrate: (message) => void conversation.generateImage(message),
      onSelect: (message, swipeIndex) => void conversation.selectReply(message, swipeIndex),
      onRegenerate(message) {
        follow();
        void conversation.send("", "", message);
      },
      onRetry({ requestId }) {
        follow();
        void conversation.send("", requestId);
      },
      onOpenImage,
      // Reading the chat renews an expired session, and the picture is then loaded again by itself.
      onImageFailed: () => void conversation.refreshConversation("newest"),
    };
  }, [characterName, disabled, creating, conversation, viewport, onOpenImage]);
  const toggle = useMemo(
    () =>
      ({ id }: RoleplayMessage) =>
        setChosenId((chosen) => (chosen === id ? undefined : id)),
    [],
  );
  const latestId = takenLine ? undefined : messages.at(-1)?.id;

  return (
    <MessageViewport
      scopeKey={chatId}
      data={rows}
      itemKey={keyOfRow}
      extraData={[operations, chosenId, latestId]}
      actionsRef={viewport}
      initialReady={initialReady}
      waitForInitialPosition={rows.length > 1}
      history={{ hasOlder, loadOlder: () => void conversation.older() }}
      contentContainerStyle={messageListContentStyle}
      ListEmptyComponent={
        <ProductText tone="muted" className="py-16 text-center">
          {t("roleplay.emptyChat")}
        </ProductText>
      }
      ListFooterComponent={imageRunning ? <Working text={t("roleplay.imageGenerating")} /> : null}
      renderItem={({ item: { message, line = "" } }) =>
        message ? (
          <MessageRow
            message={message}
            isLatest={message.id === latestId}
            showsActions={message.id === chosenId || message.id === latestId}
            onToggle={toggle}
            operations={operations}
          />
        ) : (
          <View className="mb-7 items-end">
            <ProductText role="caption" tone="muted" className="mb-1.5 px-0.5">
              {t("roleplay.you")}
            </ProductText>
            <UserLine text={line} />
          </View>
        )
      }
      renderReturnToLatest={(onPress) => (
        <Presentation name="ReturnToLatest" data={{ follow: { label: t("roleplay.latest"), onPress } }} />
      )}
    />
  );
}

function Working({ text }: { text: string }) {
  const { colors } = useTheme();
  return (
    <View aria-live="polite" className="min-h-8 flex-row items-center gap-2">
      <View className="flex-row gap-1">
        <BreathingDots color={colors.accent} />
      </View>
      <ProductText role="caption" tone="secondary">
        {text}
      </ProductText>
    </View>
  );
}

const unconfirmed: Record<RoleplayPending["kind"], string> = {
  send: "roleplay.deliveryUnknown",
  draft: "roleplay.draftDeliveryUnknown",
  selection: "roleplay.swipeDeliveryUnknown",
  image: "roleplay.imageDeliveryUnknown",
};

type StoryComposerProps = { conversation: Conversation; draftKey: string; onSend: () => void };

function StoryComposer({ conversation, draftKey, onSend }: StoryComposerProps) {
  const { t } = useTranslation();
  const state = useStore(conversation.store);
  const { busy, pending, awaitingRetry, draftRunning, loadError } = state;
  const isRunning = isReplyRunning(state);
  return (
    <View>
      <View style={conversationColumn} className="flex-row flex-wrap items-center gap-2 px-5 pt-1">
        {loadError !== "" && (
          <Chip icon="refresh-cw" label={loadError} onPress={() => void conversation.refreshConversation()} />
        )}
        {awaitingRetry && pending ? (
          <Chip
            icon="refresh-cw"
            label={t(unconfirmed[pending.kind])}
            disabled={busy}
            onPress={() => void conversation.retryPending()}
          />
        ) : draftRunning ? (
          <Working text={t("roleplay.draftGenerating")} />
        ) : (
          <Chip
            icon="edit-3"
            label={t("roleplay.helpReply")}
            disabled={!canAsk(state)}
            onPress={() => void conversation.helpReply()}
          />
        )}
      </View>
      <ChatComposer
        draftKey={draftKey}
        uiEditable
        placeholder={t("roleplay.composer")}
        allowDraftEditing
        canSend={canAsk(state) || (hasLineInDoubt(state) && !busy)}
        sendMessage={(text) => {
          onSend();
          return conversation.send(text);
        }}
        showStopReply={isRunning}
        canStopReply={!busy}
        stopPending={false}
        stopReply={async () => {
          await conversation.stop();
          return true;
        }}
      />
    </View>
  );
}

type ChipProps = { icon: string; label: string; disabled?: boolean; onPress: () => void };

function Chip({ icon, label, disabled, onPress }: ChipProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={6}
      onPress={onPress}
      className="min-h-8 shrink flex-row items-center gap-1.5 rounded-full border border-ostrel-border bg-ostrel-surface-raised px-3 py-1 active:opacity-65"
      style={disabled && { opacity: 0.5 }}
    >
      <PresentationIcon name={icon} size={14} color={colors.accent} />
      <ProductText role="caption" tone="secondary" className="shrink">
        {label}
      </ProductText>
    </Pressable>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
