import { View } from "react-native";
import { MailboxItemKind, type MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";

export const isSystemLetter = ({ kind }: Pick<MailboxItem, "kind">) => kind === MailboxItemKind.SYSTEM_NOTIFICATION;

/** Who wrote a letter, as a text key and a colour. */
export const letterKind = (letter: MailboxItem) =>
  isSystemLetter(letter)
    ? ({ label: "inbox.systemLetter", tone: "accent" } as const)
    : ({ label: "inbox.sentFeedback", tone: "info" } as const);

export function LetterMark({ letter, systemIcon }: { letter: MailboxItem; systemIcon: string }) {
  const { colors } = useTheme();
  const isSystem = isSystemLetter(letter);
  return (
    <View
      className={`size-11 items-center justify-center rounded-xl ${isSystem ? "bg-ostrel-accent-soft" : "bg-ostrel-info-soft"}`}
    >
      <PresentationIcon
        name={isSystem ? systemIcon : "send"}
        size={18}
        color={isSystem ? colors.accent : colors.info}
      />
    </View>
  );
}
