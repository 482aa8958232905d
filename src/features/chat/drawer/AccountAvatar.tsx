/*
 * Puts a badge on the avatar while the mailbox store counts anything unread, and none at 0. Screen
 * readers get a label with the plain count, while the visible text goes through `countBadge`. That
 * text ignores the system's font scaling, as the badge has a fixed height of 18 pixels.
 */
import { View } from "react-native";
import { countBadge } from "@/conversation/phone/countBadge";
import { useTranslation } from "@/core/i18n";
import { useMailboxStore } from "@/session/account/mailbox";
import { Text, UserAvatar } from "@/ui/kit";

/** The user's avatar with the number of unread letters. */
export function AccountAvatar() {
  const { t } = useTranslation();
  const count = useMailboxStore(({ unreadCount }) => unreadCount);
  return (
    <View>
      <UserAvatar size={40} />
      {count > 0 && (
        <View
          role="img"
          accessibilityLabel={t("chat.accountMenu.unreadMailbox", { count })}
          className="absolute -right-1.5 -top-1 h-[18px] min-w-[18px] items-center justify-center rounded-full border-2 border-ostrel-surface bg-ostrel-accent-solid px-1"
        >
          <Text allowFontScaling={false} className="font-geist-semibold text-[9px]/[12px] text-ostrel-on-accent">
            {countBadge(count)}
          </Text>
        </View>
      )}
    </View>
  );
}
