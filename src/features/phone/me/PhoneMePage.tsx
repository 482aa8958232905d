import { useRouter } from "expo-router";
import { memo, useCallback, useState } from "react";
import { PhoneChrome } from "@/conversation/phone/PhoneChrome";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useMailboxStore } from "@/session/account/mailbox";
import { useAppNavigation } from "@/session/appNavigation";
import { useAvailableBeings } from "@/session/available";
import { SkinStudioNotice } from "@/skins/SkinStudioNotice";
import { PresentationScope } from "@/slots/seam";
import { ProfileBenefitsCard } from "@/ui/growth";
import { ContactSheet } from "@/ui/sheets/ContactSheet";
import { PhoneProfileView } from "./PhoneProfileView";
import type { PhoneProfileEntry } from "./profileEntries";

/** The user's own page on the phone. */
export const PhoneMePage = () => (
  <PresentationScope pageKind="phone-me">
    <PhoneMeContent />
  </PresentationScope>
);

function PhoneMeContent() {
  const [contactOpen, setContactOpen] = useState(false);
  const groups = useClientSettings(({ values }) => values.contact.officialQqGroups);
  return (
    <>
      <PhoneMeBody onContact={useCallback(() => setContactOpen(true), [])} />
      <ContactSheet visible={contactOpen} officialQQGroups={groups} onClose={() => setContactOpen(false)} />
    </>
  );
}

const PhoneMeBody = memo(function PhoneMeBody({ onContact }: { onContact: () => void }) {
  const { t } = useTranslation();
  const router = useRouter();
  const beings = useAvailableBeings();
  const { startNewChat, backToChatList } = useAppNavigation();
  const mailboxUnread = useMailboxStore(({ unreadCount }) => unreadCount);
  const skinStudioEntryVisible = useClientSettings(({ values }) => values.contact.skinStudioEntryVisible);

  const open = ({ id, path }: PhoneProfileEntry) => {
    if (id === "contact") onContact();
    else if (path) router.navigate(path);
  };
  const switchToChat = () => {
    const being = beings.find(({ isCurrent }) => isCurrent) ?? beings[0];
    if (being) startNewChat(being.beingId);
    else backToChatList();
  };
  return (
    <PhoneChrome title={t("phone.meTitle")} activeTab="me">
      <PhoneProfileView
        account={<ProfileBenefitsCard />}
        mailboxUnread={mailboxUnread}
        skinStudioEntryVisible={skinStudioEntryVisible}
        skinNotice={<SkinStudioNotice />}
        onItem={open}
        onSwitchMode={switchToChat}
      />
    </PhoneChrome>
  );
});
