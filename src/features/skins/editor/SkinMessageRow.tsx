/*
 * Draws one group of the conversation as a row: a bubble on the right for the user, a timeline for
 * the designer, followed by images, a question and previews. Question drafts aren't stored here.
 * They come down through `Answering`, and changes go back up through its callbacks under the
 * question's id.
 */
import { View } from "react-native";
import { MessageMarkdown } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import type { SkinAnswer, SkinQuestionGroup } from "@/skins/designer/conversation.types";
import type { SkinMessageGroup } from "@/skins/designer/timeline";
import { ProductText } from "@/ui/kit";
import { SkinMessageImage, SkinMessagePreview } from "./SkinPictures";
import { SkinQuestionCard, startAnswers, type QuestionDraft } from "./SkinQuestionCard";
import { previewPageId, SkinAssistantTimeline, SkinInterruptedAttempts } from "./SkinTimeline";

/** The user's choices in the designer's questions, and how to send them. */
type Answering = {
  drafts: Record<string, QuestionDraft>;
  change: (id: string, draft: QuestionDraft) => void;
  submit: (id: string, answers: SkinAnswer[]) => Promise<void>;
  canSubmit: boolean;
};

type SkinMessageRowProps = { group: SkinMessageGroup; titles: Record<string, string>; answering: Answering };

/** One message of the user or the designer, with its pictures and questions. */
export function SkinMessageRow({ group, titles, answering }: SkinMessageRowProps) {
  const { t } = useTranslation();
  const { role, text, images, previews, question, interruptions, endStatus } = group;
  const isOwn = role === "user";
  // Interrupted attempts replace the whole body, so such a group shows no text, images or
  // question, though its end status can still follow. Previews that carry an event id are left out
  // of the list at the bottom. An image without a media reference is keyed by its position.
  return (
    <View className="mb-6 gap-3">
      {interruptions ? (
        <SkinInterruptedAttempts messages={interruptions} />
      ) : (
        <View
          className={isOwn ? "max-w-[82%] gap-2 self-end rounded-2xl bg-ostrel-accent-soft px-3.5 py-2.5" : "gap-3"}
        >
          {isOwn ? (
            text !== "" && <MessageMarkdown trimTrailingParagraphSpacing text={text} />
          ) : (
            <SkinAssistantTimeline message={group} titles={titles} />
          )}
          {images.map((image, index) => (
            <SkinMessageImage key={image.media?.mediaRef ?? index} image={image} />
          ))}
          {question && <Question group={question} answering={answering} />}
          {previews
            .filter(({ eventId }) => !eventId)
            .map((preview) => {
              // The same id serves as the key and for finding the title, with a general title for
              // pages that aren't in `titles`. Two listed previews of one page would therefore
              // share a key.
              const id = previewPageId(preview);
              return <SkinMessagePreview key={id} preview={preview} title={titles[id] ?? t("skinStudio.preview")} />;
            })}
        </View>
      )}
      {endStatus && (
        <View className="flex-row items-center gap-3" aria-live="polite">
          <View className="h-px flex-1 bg-ostrel-border" />
          <ProductText role="caption" tone="muted">
            {t(`skinStudio.runStatus.${endStatus}`)}
          </ProductText>
          <View className="h-px flex-1 bg-ostrel-border" />
        </View>
      )}
    </View>
  );
}

function Question({ group, answering }: { group: SkinQuestionGroup; answering: Answering }) {
  const { drafts, change, submit, canSubmit } = answering;
  // Once the group has answers, they decide what the card shows and any leftover draft is ignored.
  // A pending question uses the user's draft, or a fresh start if nothing has been chosen yet.
  const draft = group.answers ? startAnswers(group) : (drafts[group.id] ?? startAnswers(group));
  // The key changes from pending to answered, which mounts a new card, so nothing the old card
  // kept internally survives the submission.
  return (
    <SkinQuestionCard
      key={`${group.id}:${group.answers ? "answered" : "pending"}`}
      group={group}
      draft={draft}
      onChange={(next) => change(group.id, next)}
      onSubmit={(answers) => submit(group.id, answers)}
      canSubmit={canSubmit}
    />
  );
}
