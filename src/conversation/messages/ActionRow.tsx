import { Pressable, View } from "react-native";
import { PresentationIcon, type MessageActionItem, type MessageRole } from "@/slots/seam";
import { useTheme } from "@/slots/theme";

type ActionRowProps = { items: MessageActionItem[]; role: MessageRole; compact: boolean };

/** The actions below a message, in the built-in look. */
export function ActionRow({ items, role, compact }: ActionRowProps) {
  const fromUser = role === "user";
  const row = fromUser
    ? { alignSelf: "flex-end" as const, gap: 8, marginTop: compact ? 9 : 8 }
    : compact
      ? { gap: 15, height: 16, marginTop: 9 }
      : { gap: 16, height: 28, marginTop: 8 };
  return (
    <View style={[{ flexDirection: "row", alignItems: "center" }, row]}>
      {items.map((item) => {
        const small = compact && !fromUser && ["copy", "regenerate"].includes(item.id);
        return <ActionButton key={item.id} item={item} size={small ? 16 : 28} iconSize={fromUser || small ? 16 : 15} />;
      })}
    </View>
  );
}

type ActionButtonProps = { item: MessageActionItem; size?: number; iconSize?: number };

export function ActionButton({ item, size = 28, iconSize = 16 }: ActionButtonProps) {
  const { colors } = useTheme();
  const { label, icon, disabled, onPress } = item;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      className="items-center justify-center active:opacity-50"
      style={{ width: size, height: size, opacity: disabled ? 0.4 : 1 }}
    >
      <PresentationIcon name={icon} size={iconSize} color={item.color ?? colors.muted} />
    </Pressable>
  );
}
