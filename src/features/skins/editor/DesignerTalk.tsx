/*
 * Shows the conversation as a windowed list, or a centred message when there is nothing to list.
 * Items are grouped into rows, the groups pass through `useMessageWindow`, and each row is drawn
 * by `SkinMessageRow`. Unsent answers to the designer's questions live here and reach the rows
 * together with the submit callback.
 */
import { useMemo, useState, type RefObject } from "react";
import { View } from "react-native";
import { messageListContentStyle } from "@/conversation/messages";
import { useMessageWindow } from "@/conversation/phone/useMessageWindow";
import { MessageViewport, type ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import type { SkinAnswer, SkinConversationItem } from "@/skins/designer/conversation.types";
import { groupSkinMessages, type SkinMessageGroup } from "@/skins/designer/timeline";
import { previewScenes, skinPreviewPages } from "@/skins/previews/scenes";
import { ProductText } from "@/ui/kit";
import { Pill } from "./Pill";
import { SkinMessageRow } from "./SkinMessageRow";
import type { QuestionDraft } from "./SkinQuestionCard";

/**
 * A user's message is keyed by its run and not by its id, so run "r1" gives "user:r1" whatever id
 * the message has. This requires at most one user group per run, since list keys must be unique.
 */
const itemKey = ({ role, runId, id }: SkinMessageGroup) => (role === "user" ? `user:${runId}` : id);

type DesignerTalkProps = {
  /** Identifies the conversation, so that the list can remember its position. */
  scopeKey: string;
  items: SkinConversationItem[];
  /**
   * Only consulted when there are no groups to show.
   */
  history: { isLoaded: boolean; hasFailed: boolean; retry: () => void };
  viewport: RefObject<ViewportActions | null>;
  onAnswer: (questionId: string, answers: SkinAnswer[]) => Promise<void>;
  canAnswer: boolean;
};

/** The conversation between the user and the designer, or the reason why it can't be shown. */
export function DesignerTalk({ scopeKey, items, history, viewport, onAnswer, canAnswer }: DesignerTalkProps) {
  const { t } = useTranslation();
  // Keyed by question id. Kept above the list so that a draft survives when its row is unmounted
  // by scrolling.
  const [drafts, setDrafts] = useState<Record<string, QuestionDraft>>({});
  const groups = useMemo(() => groupSkinMessages(items), [items]);
  const { viewport: window } = useMessageWindow({ data: groups, scopeKey, itemKey });
  // Maps page ids to titles for the previews in the rows. The scenes are module constants, so one
  // computation is enough.
  const titles = useMemo(
    () => Object.fromEntries(skinPreviewPages(previewScenes).map(({ id, title }) => [id, title])),
    [],
  );
  const answering = {
    drafts,
    // Builds on the previous state, so two changes in quick succession to different questions are
    // both kept.
    change: (id: string, draft: QuestionDraft) => setDrafts((all) => ({ ...all, [id]: draft })),
    submit: onAnswer,
    canSubmit: canAnswer,
  };

  // Messages win over the loading state: what is there stays visible while the history loads or
  // after it failed. `extraData` names the values that rows depend on besides their own item, so
  // that a changed draft or permission redraws them.
  if (groups.length > 0) {
    return (
      <MessageViewport
        window={window}
        initialIntent={{ kind: "latest" }}
        waitForInitialPosition
        actionsRef={viewport}
        extraData={[drafts, canAnswer]}
        contentContainerStyle={messageListContentStyle}
        renderItem={({ item }) => <SkinMessageRow group={item} titles={titles} answering={answering} />}
      />
    );
  }
  // Loaded without any messages, so this is a new conversation and gets an introduction.
  if (history.isLoaded) {
    return (
      <View className="flex-1 items-center justify-center gap-2 px-10">
        <ProductText role="heading" className="text-center">
          {t("skinStudio.editorEmpty")}
        </ProductText>
        <ProductText tone="secondary" className="text-center">
          {t("skinStudio.editorDescription")}
        </ProductText>
      </View>
    );
  }
  // Not loaded yet, or loading failed. Only a failure offers the retry pill.
  return (
    <View className="flex-1 items-center justify-center gap-4" aria-live="polite">
      <ProductText tone="secondary">
        {t(history.hasFailed ? "skinStudio.historyLoadFailed" : "skinStudio.historyLoading")}
      </ProductText>
      {history.hasFailed && <Pill icon="refresh-cw" label={t("skinStudio.retryHistory")} onPress={history.retry} />}
    </View>
  );
}
