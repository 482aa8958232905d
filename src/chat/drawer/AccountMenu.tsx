/*
 * Shows a menu above its anchor with the settings pages from a fixed table and a logout entry.
 * Each entry first tells the owner through onLeave that the user is going, then navigates or logs
 * out.
 */
import { useRouter, type Href } from "expo-router";
import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useAppNavigation } from "@/core/navigation/appNavigation";
import { ChatAnchoredMenu, MenuCard, MenuEntry } from "../menus";

/**
 * Labels are translation keys, resolved at render. The address is both the route and the React
 * key, so two entries can't share one.
 */
const places = [
  { label: "bubbleAppearance.title", icon: "message-square", address: "/settings/bubble-background" },
  { label: "settings.chatFontSizeTitle", icon: "type", address: "/settings/chat-font-size" },
  { label: "settings.minorModeTitle", icon: "shield", address: "/settings/minor-mode" },
];

type AccountMenuProps = {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
  /** An entry was chosen that leads away. */
  onLeave: () => void;
};

export function AccountMenu({ anchor, container, onLeave }: AccountMenuProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { logout } = useAppNavigation();
  return (
    <ChatAnchoredMenu above anchor={anchor} container={container} width={320}>
      <MenuCard>
        {places.map(({ label, icon, address }) => (
          <MenuEntry
            key={address}
            icon={icon}
            label={t(label)}
            onPress={() => {
              onLeave();
              // The table holds plain strings, hence the cast to the router's type.
              router.push(address as Href);
            }}
          />
        ))}
        <MenuEntry
          icon="log-out"
          label={t("settings.logout")}
          onPress={() => {
            onLeave();
            // The promise isn't awaited; the menu doesn't wait for the logout to finish.
            void logout();
          }}
        />
      </MenuCard>
    </ChatAnchoredMenu>
  );
}
