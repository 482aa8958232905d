import { isAssistant } from "@/core/assistant";
import type { BeingIdentity } from "@/data/projections/chats";
import { BeingAvatar } from ".";

/** What a being is called; one without a name is "Being" in every language. */
export const beingNameOf = (being: Pick<BeingIdentity, "beingName"> | null | undefined) => being?.beingName || "Being";

type IdentityAvatarProps = {
  being: BeingIdentity | null | undefined;
  size: number;
  /** Drawn by the user's skin, also outside presentation scopes. */
  uiEditable?: boolean;
};

/** The round picture by which the chat's header and drawers name a being. */
export const IdentityAvatar = ({ being, size, uiEditable }: IdentityAvatarProps) => (
  <BeingAvatar
    beingId={being?.beingId}
    name={beingNameOf(being)}
    symbol={being?.avatarSymbol}
    avatarRef={being?.avatarRef}
    size={size}
    shape="circle"
    fallback={isAssistant(being) ? "brand" : undefined}
    uiEditable={uiEditable}
  />
);
