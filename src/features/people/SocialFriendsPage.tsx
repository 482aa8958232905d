import { useRouter } from "expo-router";
import { ActivityIndicator, View } from "react-native";
import { useObserveNotificationCount } from "@/conversation/unread/notificationCounts";
import { useTranslation } from "@/core/i18n";
import type { SocialFriend } from "@/core/rpc/gen/companion/v1/social_pb";
import { useClientSettings } from "@/core/settings/clientSettings";
import { Presentation, PresentationScope, type PhoneListItem } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppFeedback } from "@/ui/feedback";
import { IconBadge, LoadFailure, ProductButton, ProductHeader, ProductPage, ScrollArea, useGoBack } from "@/ui/kit";
import { SocialAvatar } from "@/ui/media/SocialImages";
import { socialName } from "@/ui/media/socialName";
import { usePageData } from "@/ui/page";

/** The user's friends and the open friend requests. */
export const SocialFriendsPage = () => (
  <PresentationScope pageKind="phone-list">
    <SocialFriendsContent />
  </PresentationScope>
);

function SocialFriendsContent() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const goBack = useGoBack("/phone");
  const showsPlaza = useClientSettings(({ values }) => values.contact.showSocialEntry);
  useObserveNotificationCount("friend_requests");
  const { data, failure, toast, reload } = usePageData({
    key: ["social", "friends"],
    load: (client) => client.listSocialFriends({}),
    failureKey: "social.failed",
  });

  const { friends = [], me } = data ?? {};
  const groups = [
    {
      title: "social.incoming",
      preview: "social.requests",
      entries: friends.filter(({ state, requesterId }) => state === "pending" && requesterId !== me?.id),
    },
    {
      title: "social.outgoing",
      preview: "social.requestSent",
      entries: friends.filter(({ state, requesterId }) => state === "pending" && requesterId === me?.id),
    },
    {
      title: "social.friends",
      preview: "social.profile",
      entries: friends.filter(({ state }) => state === "accepted"),
    },
  ].filter(({ entries }) => entries.length > 0);

  const row = ({ id, peer }: SocialFriend, preview: string): PhoneListItem => {
    const name = socialName(peer, t);
    const openProfile = () => router.navigate({ pathname: "/phone/profile", params: { id: peer?.id } });
    return {
      id,
      name,
      preview,
      assistant: false,
      time: "",
      unread: "",
      avatar: <SocialAvatar actor={peer} size={44} onPress={openProfile} />,
      open: { label: name, onPress: openProfile },
    };
  };
  return (
    <ProductPage>
      <ProductHeader title={t("social.friends")} onBack={goBack} />
      <ScrollArea>
        {groups.map(({ title, preview, entries }) => (
          <Presentation
            key={title}
            name="PhoneList"
            data={{
              title: t(title),
              count: String(entries.length),
              items: entries.map((entry) => row(entry, t(preview))),
            }}
          />
        ))}
        {!data && !failure && <ActivityIndicator color={colors.accent} className="py-16" />}
        {data && groups.length === 0 && showsPlaza && !failure && (
          <View className="items-center gap-6 px-6 py-14">
            <IconBadge name="users" />
            <ProductButton
              variant="secondary"
              label={t("social.emptyFriends")}
              action={{ onPress: () => router.navigate("/phone/plaza") }}
            />
          </View>
        )}
        <LoadFailure text={failure} onRetry={reload} />
      </ScrollArea>
      <AppFeedback {...toast} />
    </ProductPage>
  );
}
