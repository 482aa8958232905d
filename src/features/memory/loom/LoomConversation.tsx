/*
 * Lets the user ask for changes to a being in a chat and decide on the proposals that come back.
 * The server's turns and the send still under way are merged into rows, which appear as the user's
 * lines and the being's replies. Sending, deciding and retrying go through the shared hippocampus,
 * whose view then brings new rows and the running action back to this screen. Undo takes a detour:
 * a reply only names its turn, and a dialog asks before the decision is sent.
 */
import { useRouter } from "expo-router";
import { useMemo, useRef, useState, type ReactElement } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { ChatComposer } from "@/conversation/composer";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { conversationColumn, messageListContentStyle } from "@/conversation/messages";
import { MessageViewport, type ViewportActions } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import { companionServerReasonMessage } from "@/core/rpc/failureTexts";
import { useClientSettings } from "@/core/settings/clientSettings";
import { loomDraftKey } from "@/data/drafts/draftKeys";
import { useAppStore } from "@/session/store";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { ProductButton, ProductText } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";
import { useHippocampusPalette } from "../frame/palette";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { entryTitle } from "../memories/entryTexts";
import { useHippocampusProgress } from "../runtime";
import { LoomChangeReview, LoomUsageNote } from "./LoomChangeReview";
import { buildLoomRows, loomStageKey, type LoomRow } from "./loomRows";

/**
 * Kept outside the component so that the list gets the same function on every render.
 */
const keyOfRow = ({ key }: LoomRow) => key;

type LoomConversationProps = { beingId: string; name: string; header: ReactElement };

/** The user's requests to change a being, with their results. */
export function LoomConversation({ beingId, name, header }: LoomConversationProps) {
  const { t } = useTranslation();
  const { view, send, decide } = useHippocampus();
  const { data, pendingSend, activeAction, message, messageTab } = view;
  // When this is off, the conversation stays readable, but the composer, the picked memory and the
  // buttons for deciding, retrying and undoing are gone.
  const isEditable = useClientSettings(({ values }) => values.contact.shapeEnabled);
  const userId = useAppStore((state) => state.userId);
  const progress = useHippocampusProgress(({ progress }) => progress);
  // Id of the turn whose undo awaits confirmation. The empty string means none and keeps the
  // dialog closed.
  const [undoTarget, setUndoTarget] = useState("");
  const viewport = useRef<ViewportActions>(null);
  // Depends on `data` and not on the fallback array, which is new on every render and would defeat
  // the memo.
  const rows = useMemo(() => buildLoomRows(data?.turns ?? [], pendingSend), [data, pendingSend]);
  // Sending needs loaded data and no running action. The values in `extraData` influence how rows
  // look without being part of `rows`, so a further value of this kind belongs there too, or rows
  // may keep showing the old one.
  return (
    <>
      <ChatKeyboardLayout
        style={{ flex: 1 }}
        composer={
          <View>
            <View style={conversationColumn} className="gap-2 px-5 pb-1">
              {message !== "" && messageTab === "loom" && (
                <ProductText role="caption" tone="danger" aria-live="polite">
                  {message}
                </ProductText>
              )}
              {isEditable ? (
                <PickedMemory />
              ) : (
                <ProductText role="caption" tone="secondary" className="pb-4 text-center">
                  {t("hippocampus.readOnly")}
                </ProductText>
              )}
            </View>
            {isEditable && (
              <ChatComposer
                draftKey={loomDraftKey(userId, beingId)}
                activeUserId={userId}
                placeholder={t("hippocampus.composer")}
                allowDraftEditing
                canSend={data !== undefined && activeAction === ""}
                sendMessage={(text) => {
                  // Comes before the send, so the list moves to the newest row at once instead of
                  // waiting for the server.
                  viewport.current?.follow();
                  // The promise is handed on because it tells the composer whether the text was
                  // taken.
                  return send(text);
                }}
              />
            )}
          </View>
        }
      >
        <MessageViewport
          scopeKey={`loom ${beingId}`}
          data={rows}
          itemKey={keyOfRow}
          extraData={[activeAction, progress, isEditable, name]}
          actionsRef={viewport}
          initialFollow={rows.length > 0}
          contentContainerStyle={messageListContentStyle}
          ListHeaderComponent={header}
          ListEmptyComponent={
            <View className="items-center gap-2 px-4 py-8">
              <ProductText role="heading" className="text-center">
                {t("hippocampus.introTitle", { name })}
              </ProductText>
              <ProductText tone="secondary" className="text-center">
                {t("hippocampus.introText")}
              </ProductText>
            </View>
          }
          renderItem={({ item }) =>
            item.role === "user" ? (
              <UserLine text={item.text} />
            ) : (
              <ReplyLine
                row={item}
                name={name}
                stage={t(loomStageKey(progress, beingId, item.turnID))}
                isEditable={isEditable}
                beingId={beingId}
                onUndo={setUndoTarget}
              />
            )
          }
          renderReturnToLatest={(onPress) => (
            <Presentation name="ReturnToLatest" data={{ follow: { label: t("roleplay.latest"), onPress } }} />
          )}
        />
      </ChatKeyboardLayout>
      <ConfirmDialog
        visible={undoTarget !== ""}
        title={t("hippocampus.undoTitle")}
        message={t("hippocampus.undoText", { name })}
        confirmLabel={t("hippocampus.undo")}
        onCancel={() => setUndoTarget("")}
        onConfirm={() => {
          // Not awaited: the dialog closes at once, and a failure shows up as the view's message.
          // The call has its id before the next line clears the target.
          void decide("undo", undoTarget);
          setUndoTarget("");
        }}
      />
    </>
  );
}

/** The memory to which the next message refers. */
function PickedMemory() {
  const { t } = useTranslation();
  const palette = useHippocampusPalette();
  const { view, setRevisionEntry } = useHippocampus();
  const { revisionEntry: picked, data } = view;
  // Ids are compared together with the kind, as an id alone doesn't identify an entry. Without a
  // picked memory the first comparison fails, so `picked.kind` isn't reached.
  const entry = data?.entries.find(({ id, kind }) => id === picked?.id && kind === picked.kind);
  // Also covers a picked memory that the latest data no longer lists: the bar disappears although
  // the store still holds the reference.
  if (!entry) return null;
  return (
    <View className="flex-row items-center gap-2 rounded-2xl pl-4" style={{ backgroundColor: palette.soft }}>
      <ProductText role="caption" numberOfLines={1} className="flex-1">
        {t("hippocampus.revising", { text: entryTitle(entry, t) })}
      </ProductText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("hippocampus.stopRevising")}
        onPress={() => setRevisionEntry()}
        className="size-11 items-center justify-center active:opacity-65"
      >
        <PresentationIcon name="x" size={16} color={palette.muted} />
      </Pressable>
    </View>
  );
}

function UserLine({ text }: { text: string }) {
  const { soft } = useHippocampusPalette();
  return (
    <View
      className="mb-6 max-w-[89%] self-end rounded-[22px] rounded-br-md px-4 py-3"
      style={{ backgroundColor: soft }}
    >
      <ProductText selectable>{text}</ProductText>
    </View>
  );
}

function replyText({ undone, failureReason, status = "", text }: LoomRow, t: (key: string) => string): string {
  // Has to be checked before the status, because an undone turn can still have the status
  // "applied" and would otherwise be reported as in force.
  if (undone) return t("hippocampus.undone");
  // A failure also takes precedence over the status. The second argument names the general text
  // for an action that failed.
  if (failureReason) return companionServerReasonMessage(failureReason, "hippocampus.actionFailed");
  if (status === "pending") return t("hippocampus.pendingReply");
  if (status === "applied") return t("hippocampus.appliedReply");
  // Any other status, including a missing one, shows the reply's own text.
  return status === "cancelled" ? t("hippocampus.cancelledReply") : text;
}

type ReplyLineProps = {
  row: LoomRow;
  beingId: string;
  name: string;
  /**
   * Worked out for every reply, but shown only while the row is pending.
   */
  stage: string;
  isEditable: boolean;
  /**
   * Only asks for the undo. The decision is sent after the dialog in `LoomConversation` has been
   * confirmed.
   */
  onUndo: (turnId: string) => void;
};

function ReplyLine({ row, beingId, name, stage, isEditable, onUndo }: ReplyLineProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const palette = useHippocampusPalette();
  const { view, decide, retry } = useHippocampus();
  // Covers any action of the being, not just one on this turn, so the buttons of all replies are
  // disabled together.
  const isBusy = view.activeAction !== "";
  // `retryText` is compared with undefined below, so even an empty text would offer a retry, while
  // an empty `undoID` counts as no undo.
  const { turnID: turnId = "", proposal, retryText, undoID } = row;
  // While the row is pending, a spinner with the stage replaces the reply and the cost is left
  // out. The position of a part travels as text: the first part becomes "0", which isn't empty and
  // therefore passes the reading page's check and turns back into 0.
  return (
    <View className="mb-8 gap-2.5">
      <View className="flex-row items-center gap-2">
        <View className="size-1.5 rounded-full" style={{ backgroundColor: palette.warm }} />
        <ProductText role="caption" tone="secondary">
          {name}
        </ProductText>
      </View>
      {row.pending ? (
        <View aria-live="polite" className="flex-row items-center gap-2.5">
          <ActivityIndicator size="small" color={palette.warm} />
          <ProductText tone="secondary">{stage}</ProductText>
        </View>
      ) : (
        <ProductText selectable>{replyText(row, t)}</ProductText>
      )}
      {proposal && (
        <LoomChangeReview
          proposal={proposal}
          palette={palette}
          beingName={name}
          busy={isBusy}
          readOnly={!isEditable}
          onResolve={(decision) => void decide(decision, turnId)}
          onRead={(part) =>
            router.navigate({
              pathname: "/beings/[beingId]/memories/review",
              params: { beingId, turnId, part: String(part) },
            })
          }
        />
      )}
      {!row.pending && <LoomUsageNote usage={row.usage} />}
      {isEditable && (retryText !== undefined || undoID) && (
        <View className="flex-row gap-2">
          {retryText !== undefined && (
            <ProductButton
              compact
              pill
              variant="secondary"
              icon="rotate-cw"
              label={t("hippocampus.retryFailed")}
              action={{ disabled: isBusy, onPress: () => retry(retryText) }}
            />
          )}
          {undoID && (
            <ProductButton
              compact
              pill
              variant="secondary"
              icon="corner-up-left"
              label={t("hippocampus.undo")}
              action={{ disabled: isBusy, onPress: () => onUndo(undoID) }}
            />
          )}
        </View>
      )}
    </View>
  );
}
