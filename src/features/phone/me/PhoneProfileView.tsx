import type { ReactNode } from "react";
import { useTranslation } from "@/core/i18n";
import { Presentation, PresentationIcon, type PhoneProfileItem } from "@/slots/seam";
import { ScrollArea } from "@/ui/kit";
import { phoneProfileGroups, type PhoneProfileEntry } from "./profileEntries";

type PhoneProfileViewProps = {
  /** The user's name and avatar, with wallet and level. */
  account: ReactNode;
  mailboxUnread: number;
  skinNotice?: ReactNode;
  skinStudioEntryVisible?: boolean;
  onItem: (entry: PhoneProfileEntry) => void;
  onSwitchMode: () => void;
};

/**
 * The user's page on the phone: their account, the entries that lead to other pages, and the way back to long chats.
 */
export function PhoneProfileView(props: PhoneProfileViewProps) {
  const { t } = useTranslation();
  const items = phoneProfileGroups.flatMap(({ title, entries }) => {
    const shown = entries.filter(({ id }) => id !== "skins" || props.skinStudioEntryVisible);
    return shown.map((entry, index): PhoneProfileItem => ({
      id: entry.id,
      label: t(entry.label),
      icon: entry.icon,
      group: t(title),
      first: index === 0,
      last: index === shown.length - 1,
      notice: entry.id === "skins" ? props.skinNotice : undefined,
      badge: entry.id === "inbox" && props.mailboxUnread > 0 ? String(props.mailboxUnread) : "",
      onPress: () => props.onItem(entry),
    }));
  });
  const label = t("phone.switchToChat");
  return (
    <ScrollArea>
      <Presentation
        name="PhoneProfile"
        data={{
          account: props.account,
          items,
          Icon: PresentationIcon,
          switchMode: { label, onPress: props.onSwitchMode },
          switchModeContent: (
            <Presentation
              name="PhoneModeSwitch"
              data={{ label, actionLabel: t("phone.switch"), Icon: PresentationIcon }}
            />
          ),
        }}
      />
    </ScrollArea>
  );
}
