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
  /** Replaces the being's avatar. */
  picture?: ReactElement;
  /** Opens the being's page. Absent if there is none. */
  onPress?: () => void;
};

/** The being's avatar, beside the first of its consecutive messages. */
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
