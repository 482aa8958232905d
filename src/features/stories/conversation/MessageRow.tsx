/*
 * Draws one message of a role-play chat: who speaks, the text, the pictures, and below them how
 * the reply ended and what can be done with it. The role and the status decide which parts appear,
 * and while a reply is running its outcome, versions and actions stay away. The row changes no
 * message itself. A press passes the message to `onToggle` or to a callback in `operations`, and
 * the result comes back as a new `message` prop. The state kept here is whether a picture's prompt
 * is unfolded.
 */
import { memo, useState } from "react";
import { Pressable, View } from "react-native";
import { ActionButton } from "@/conversation/messages/ActionRow";
import { BreathingDots } from "@/conversation/messages/marks/BreathingDot";
import { copyText } from "@/core/feedback/copyText";
import { useTranslation } from "@/core/i18n";
import type { RoleplayImage, RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { useAccessToken } from "@/session/state";
import type { MessageActionItem } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductButton, ProductText } from "@/ui/kit";
import { withoutMarkup } from "../storyMarks";
import { RoleplayIllustration, type IllustrationSource } from "./RoleplayIllustration";
import { StoryText } from "./StoryText";

/** What the user can do with a message. The same object as long as nothing about it changes. */
export interface MessageOperations {
  /**
   * Stands above the messages whose role isn't "user".
   */
  characterName: string;
  /** Nothing can be asked for now. */
  disabled: boolean;
  onEdit: (message: RoleplayMessage) => void;
  onBranch: (message: RoleplayMessage) => void;
  onIllustrate: (message: RoleplayMessage) => void;
  /**
   * `swipeIndex` is the version to show, counted from 0, and not a step from the present one.
   */
  onSelect: (message: RoleplayMessage, swipeIndex: number) => void;
  onRegenerate: (message: RoleplayMessage) => void;
  onRetry: (message: RoleplayMessage) => void;
  onOpenImage: (source: IllustrationSource) => void;
  onImageFailed: () => void;
}

type MessageRowProps = {
  message: RoleplayMessage;
  /**
   * Decides about the version arrows, regenerating and retrying. Older messages get none of these,
   * even if they failed.
   */
  isLatest: boolean;
  /**
   * Whether copying, editing, branching and illustrating are offered. The row doesn't remember
   * being pressed, so the parent has to change this after `onToggle`.
   */
  showsActions: boolean;
  onToggle: (message: RoleplayMessage) => void;
  operations: MessageOperations;
};

/**
 * `memo` compares the props by identity. A row is skipped while `message`, `operations` and
 * `onToggle` are the same objects, so a parent that builds a new `operations` on each render makes
 * all rows render again, also during a reply that arrives piece by piece.
 */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { message, isLatest, showsActions, onToggle, operations } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { text, status, images } = message;
  const isUser = message.role === "user";
  // A reply that has just begun may have no text yet. Its empty text isn't drawn, and the dots
  // alone show that something is coming.
  const isRunning = status === "running";
  const toggle = () => onToggle(message);

  return (
    <View className={`mb-7 ${isUser ? "items-end" : ""}`}>
      <ProductText role="caption" tone={isUser ? "muted" : "accent"} className="mb-1.5 px-0.5">
        {isUser ? t("roleplay.you") : operations.characterName}
      </ProductText>
      {isUser ? (
        <UserLine text={text} onPress={toggle} />
      ) : (
        text !== "" && <StoryText text={text} arriving={isRunning} onPress={toggle} />
      )}
      {isRunning && (
        <View className="mt-2 h-5 flex-row items-center gap-1.5">
          <BreathingDots color={colors.accent} size={5} />
        </View>
      )}
      {images.map((image) => (
        <Illustration key={image.id} image={image} operations={operations} />
      ))}
      {!isRunning && (
        <>
          <Outcome message={message} canRetry={isLatest} operations={operations} />
          <View className="mt-2 flex-row flex-wrap items-center gap-x-3">
            {!isUser && isLatest && <Versions message={message} operations={operations} />}
            {showsActions && <Actions message={message} operations={operations} />}
          </View>
        </>
      )}
    </View>
  );
});

/**
 * The user's own words in a bubble. `arriving` isn't passed, because this text is complete from
 * the start. Without `onPress` it serves as plain display.
 */
export const UserLine = ({ text, onPress }: { text: string; onPress?: () => void }) => (
  <View className="max-w-[88%] rounded-[20px] rounded-tr-md border border-ostrel-accent-solid/25 bg-ostrel-accent-soft px-4 py-2.5">
    <StoryText text={text} onPress={onPress} />
  </View>
);

/**
 * Builds the list of actions and draws what is left of it: for the user's own messages the last
 * entry is `false`, which the rendering skips. Copying has no `disabled`, so it still works while
 * the other actions are blocked. It takes the text without its markup, and not the raw text of the
 * message.
 */
function Actions({ message, operations }: Pick<MessageRowProps, "message" | "operations">) {
  const { t } = useTranslation();
  const { disabled } = operations;
  const actions: (MessageActionItem | false)[] = [
    { id: "copy", icon: "copy", label: t("common.copy"), onPress: () => void copyText(withoutMarkup(message.text)) },
    {
      id: "edit",
      icon: "edit-2",
      label: t("roleplay.editMessage"),
      disabled,
      onPress: () => operations.onEdit(message),
    },
    {
      id: "branch",
      icon: "git-branch",
      label: t("roleplay.branchChat"),
      disabled,
      onPress: () => operations.onBranch(message),
    },
    message.role !== "user" && {
      id: "illustrate",
      icon: "image",
      label: t("roleplay.generateImage"),
      disabled,
      onPress: () => operations.onIllustrate(message),
    },
  ];
  return (
    <View className="flex-row gap-2">
      {actions.map((item) => item && <ActionButton key={item.id} item={item} size={32} iconSize={17} />)}
    </View>
  );
}

/** The saved versions of the latest reply, and the way to another one. */
function Versions({ message, operations }: Pick<MessageRowProps, "message" | "operations">) {
  const { t } = useTranslation();
  // `swipeIndex` starts at 0 and the label at 1, so index 2 of 3 versions is given to the label as
  // current 3, total 3.
  const { swipeIndex, swipeCount } = message;
  const { disabled, onSelect, onRegenerate } = operations;
  // Makes the part in which the two arrows differ. With 3 versions and index 2, a step of 1 leads
  // to 3, which isn't below 3, so "next" is disabled, while a step of -1 leads to 1 and "previous"
  // works. At index 0 the step back gives -1 and is disabled.
  const neighbour = (step: number): Pick<MessageActionItem, "disabled" | "onPress"> => ({
    disabled: disabled || swipeIndex + step < 0 || swipeIndex + step >= swipeCount,
    onPress: () => onSelect(message, swipeIndex + step),
  });
  return (
    <View className="flex-row items-center">
      {swipeCount > 1 && (
        <>
          <ActionButton
            item={{ id: "previous", icon: "chevron-left", label: t("roleplay.previousReply"), ...neighbour(-1) }}
            size={36}
            iconSize={20}
          />
          <ProductText role="caption" tone="secondary">
            {t("roleplay.replyVersion", { current: swipeIndex + 1, total: swipeCount })}
          </ProductText>
          <ActionButton
            item={{ id: "next", icon: "chevron-right", label: t("roleplay.nextReply"), ...neighbour(1) }}
            size={36}
            iconSize={20}
          />
        </>
      )}
      <ActionButton
        item={{
          id: "regenerate",
          icon: "refresh-cw",
          label: t("roleplay.regenerateReply"),
          disabled,
          // This button stands outside the check for more than one version, so a reply with a
          // single version can be regenerated too.
          onPress: () => onRegenerate(message),
        }}
        size={36}
        iconSize={16}
      />
    </View>
  );
}

/** How a reply ended that didn't end well. */
function Outcome({
  message,
  canRetry,
  operations,
}: Pick<MessageRowProps, "message" | "operations"> & { canRetry: boolean }) {
  const { t } = useTranslation();
  const { status, errorKey } = message;
  // A stopped reply gets a quiet note, without a reason and without a retry button.
  if (status === "stopped") {
    return (
      <ProductText role="caption" tone="muted" className="mt-1.5">
        {t("roleplay.stopped")}
      </ProductText>
    );
  }
  // From here on the status is "failed" or "interrupted". With any other one nothing is drawn.
  if (status !== "failed" && status !== "interrupted") return null;
  // The general reason for the status. It's shown when the message has no `errorKey`, and is the
  // default text for a key that has no translation.
  const reason = t(status === "failed" ? "roleplay.generationFailed" : "roleplay.interrupted");
  return (
    <View className="mt-2 flex-row flex-wrap items-center gap-3">
      <ProductText role="caption" tone="danger" className="shrink">
        {errorKey ? t(errorKey, { defaultValue: reason }) : reason}
      </ProductText>
      {canRetry && (
        <ProductButton
          compact
          pill
          variant="secondary"
          label={t("common.retry")}
          action={{ disabled: operations.disabled, onPress: () => operations.onRetry(message) }}
        />
      )}
    </View>
  );
}

/**
 * One picture with its notes. The row keys it by the image's id, so an unfolded prompt stays with
 * its picture when others are added.
 */
function Illustration({ image, operations }: { image: RoleplayImage; operations: MessageOperations }) {
  const { t } = useTranslation();
  const [isWhole, setWhole] = useState(false);
  // Read here and not handed down as a prop: a new token then renders the pictures again, although
  // `memo` holds the rows back because their props are the same.
  const accessToken = useAccessToken();
  const { id, width, height, prompt, stale } = image;
  return (
    <View className="mt-3 w-full gap-1.5">
      <RoleplayIllustration
        accessToken={accessToken}
        id={id}
        width={width}
        height={height}
        onOpen={operations.onOpenImage}
        onFail={operations.onImageFailed}
      />
      {stale && (
        <ProductText role="caption" tone="muted">
          {t("roleplay.imageStale")}
        </ProductText>
      )}
      {prompt !== "" && (
        <Pressable accessibilityRole="button" aria-expanded={isWhole} onPress={() => setWhole(!isWhole)}>
          <ProductText role="caption" tone="muted" numberOfLines={isWhole ? undefined : 1}>
            {`${t("roleplay.imagePrompt")} · ${prompt}`}
          </ProductText>
        </Pressable>
      )}
    </View>
  );
}
