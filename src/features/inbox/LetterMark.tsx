import { View } from "react-native";
import { letterKind } from "@/core/letterKinds";
import type { MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";

const fills = { accent: "bg-ostrel-accent-soft", info: "bg-ostrel-info-soft", secondary: "bg-ostrel-soft" };

export function LetterMark({ letter, isOpen = false }: { letter: MailboxItem; isOpen?: boolean }) {
  const { colors } = useTheme();
  const { tone, icon, openIcon = icon } = letterKind(letter);
  return (
    <View className={`size-11 items-center justify-center rounded-xl ${fills[tone]}`}>
      <PresentationIcon name={isOpen ? openIcon : icon} size={18} color={colors[tone]} />
    </View>
  );
}
