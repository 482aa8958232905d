import { useRouter } from "expo-router";
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { SocialComment, SocialPost } from "@/core/rpc/gen/companion/v1/social_pb";
import { localMoment } from "@/core/shared/zonedDates";
import { useTimeZone } from "@/session/useTimeZone";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconButton, ProductSurface, ProductText } from "@/ui/kit";
import { SocialAvatar } from "@/ui/media/SocialImages";
import { socialName } from "@/ui/media/socialName";
import { Pictures } from "./Pictures";

type SocialContentProps = {
  item: SocialPost | SocialComment;
  /** Leads from the feed to the post; where it's absent, the text can be selected. */
  onOpen?: () => void;
  onDelete?: () => void;
};

/** In the feed a long text ends here; the post itself has the rest. */
const LINES_IN_FEED = 10;
/** A thought without a picture that is no longer than this is written large. */
const SHORT_TEXT = 70;

/** A post, on a card, or a comment below it. Their words are shown as they were typed. */
export function SocialContent({ item, onOpen, onDelete }: SocialContentProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { text, attachments } = item;
  const isPost = "commentCount" in item;
  const isLarge = isPost && attachments.length === 0 && text.length <= SHORT_TEXT;
  const words = (
    <ProductText
      selectable={!onOpen}
      numberOfLines={onOpen && LINES_IN_FEED}
      style={isLarge && { fontSize: 20, lineHeight: 30 }}
    >
      {text}
    </ProductText>
  );
  const body = (
    <>
      {text !== "" &&
        (onOpen ? (
          <Pressable accessibilityRole="button" onPress={onOpen} className="active:opacity-65">
            {words}
          </Pressable>
        ) : (
          words
        ))}
      <Pictures pictures={attachments} />
    </>
  );
  if (!isPost) {
    return (
      <View className="gap-1 px-6 py-3">
        <Author item={item} onDelete={onDelete} />
        <View className="gap-2 ps-[52px]">{body}</View>
      </View>
    );
  }
  return (
    <ProductSurface variant="group" className="mx-4 mb-3 gap-3 p-4">
      <Author item={item} onDelete={onDelete} />
      {body}
      {onOpen && (
        <Pressable
          accessibilityRole="button"
          onPress={onOpen}
          className="-my-2 min-h-11 flex-row items-center gap-2 self-start active:opacity-65"
        >
          <PresentationIcon name="message-circle" size={16} color={colors.muted} />
          <ProductText role="caption" tone="secondary">
            {`${t("social.comments")} · ${item.commentCount}`}
          </ProductText>
        </Pressable>
      )}
    </ProductSurface>
  );
}

/** Who wrote it and when. */
function Author({ item: { author, createdAt }, onDelete }: Pick<SocialContentProps, "item" | "onDelete">): ReactNode {
  const { t } = useTranslation();
  const router = useRouter();
  const openProfile = author && (() => router.navigate({ pathname: "/phone/profile", params: { id: author.id } }));
  const time = localMoment(createdAt, useTimeZone());
  return (
    <View className="flex-row items-center gap-3">
      <SocialAvatar actor={author} size={40} onPress={openProfile} />
      <Pressable accessibilityRole="button" onPress={openProfile} className="flex-1 active:opacity-65">
        <ProductText role="label" tone={author?.deleted ? "muted" : "ink"} numberOfLines={1}>
          {socialName(author, t)}
        </ProductText>
        <ProductText role="caption" tone="muted" numberOfLines={1} style={{ lineHeight: 16 }}>
          {time}
        </ProductText>
      </Pressable>
      {onDelete && (
        <View className="-me-2">
          <IconButton icon="trash-2" label={t("social.deleteContent")} size={18} tone="muted" onPress={onDelete} />
        </View>
      )}
    </View>
  );
}
