import type { ReactElement } from "react";
import { Pressable } from "react-native";
import { useTranslation } from "@/core/i18n";
import { BeingAvatar } from "@/ui/kit";

type AssistantAvatarProps = {
  beingId: string;
  name: string;
  symbol: string;
  avatarRef: string;
  uiEditable: boolean;
  /** Stands in place of the being's own. */
  picture?: ReactElement;
  /** Leads to the being, where it has a page. */
  onPress?: () => void;
};

/** Who speaks, beside the first of their messages. */
export function AssistantAvatar({ picture, onPress, ...being }: AssistantAvatarProps) {
  const { t } = useTranslation();
  const avatar = picture ?? <BeingAvatar {...being} size={28} />;
  if (!onPress) return avatar;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("message.editAssistant", { name: being.name })}
      hitSlop={8}
      onPress={onPress}
    >
      {avatar}
    </Pressable>
  );
}
