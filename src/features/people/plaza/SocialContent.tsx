import { useRouter } from "expo-router";
import { Pressable, View } from "react-native";
import { socialName } from "@/conversation/social/contactItems";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { SocialComment, SocialPost } from "@/core/rpc/gen/companion/v1/social_pb";
import { ProductSurface, ProductText } from "@/presentation/kit";
import { SocialAvatar, SocialPublicImage } from "@/presentation/media/SocialImages";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type SocialContentProps = {
  item: SocialPost | SocialComment;
  /** Leads from the feed to the post; where it's absent, the text can be selected. */
  onOpen?: () => void;
  onDelete?: () => void;
};

/** A post or a comment. Its words are shown as they were typed. */
export function SocialContent({ item, onOpen, onDelete }: SocialContentProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const { author, text, attachments, createdAt } = item;
  const name = socialName(author, t);
  const openProfile = author && (() => router.push({ pathname: "/phone/profile", params: { id: author.id } }));
  const time = new Date(Number(createdAt)).toLocaleString(currentLocale(), { dateStyle: "medium", timeStyle: "short" });
  const words = (
    <ProductText selectable={!onOpen} className="leading-6">
      {text}
    </ProductText>
  );
  return (
    <ProductSurface variant="group" className="mx-4 mb-3 gap-3 p-4">
      <View className="flex-row items-center gap-3">
        <SocialAvatar actor={author} size={40} onPress={openProfile} />
        <Pressable accessibilityRole="button" onPress={openProfile} className="flex-1 active:opacity-65">
          <ProductText role="label" numberOfLines={1}>
            {name}
          </ProductText>
          <ProductText role="caption" tone="muted">
            {time}
          </ProductText>
        </Pressable>
        {onDelete && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t("social.deleteContent")}
            onPress={onDelete}
            className="-me-2 size-11 items-center justify-center active:opacity-65"
          >
            <PresentationIcon name="trash-2" size={18} color={colors.muted} />
          </Pressable>
        )}
      </View>
      {text !== "" &&
        (onOpen ? (
          <Pressable accessibilityRole="button" onPress={onOpen} className="active:opacity-65">
            {words}
          </Pressable>
        ) : (
          words
        ))}
      {attachments.map((attachment) => (
        <SocialPublicImage key={attachment.id} attachment={attachment} />
      ))}
      {"commentCount" in item && onOpen && (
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
