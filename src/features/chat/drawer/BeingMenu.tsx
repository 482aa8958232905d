/*
 * Lists the beings to choose from, with the current one marked, and below them an entry for
 * managing them. It neither closes itself nor checks whether the choice differs from the current
 * being; both are left to the caller's `onSelect`.
 */
import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { ChatAnchoredMenu, MenuCard, MenuEntry } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";

type BeingMenuProps = {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
  beings: BeingIdentity[];
  /**
   * Compared by identity, so it must be the very object from `beings`; a copy with the same id
   * wouldn't be marked.
   */
  current: BeingIdentity | undefined;
  onSelect: (being: BeingIdentity) => void;
  onManage: () => void;
};

/** Whose chats the drawer shows. */
export function BeingMenu({ anchor, container, beings, current, onSelect, onManage }: BeingMenuProps) {
  const { t } = useTranslation();
  return (
    <ChatAnchoredMenu anchor={anchor} container={container} width={250}>
      <MenuCard>
        {beings.map((being) => (
          <MenuEntry
            key={being.beingId}
            label={beingNameOf(being)}
            leading={<IdentityAvatar being={being} size={32} />}
            selected={being === current}
            onPress={() => onSelect(being)}
          />
        ))}
        <MenuEntry icon="users" label={t("phone.manageBeings")} onPress={onManage} />
      </MenuCard>
    </ChatAnchoredMenu>
  );
}
