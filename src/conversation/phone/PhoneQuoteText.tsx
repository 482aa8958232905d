import { useTranslation } from "@/core/i18n";
import { useAppStore } from "@/session/store";
import { Text } from "@/ui/kit";

type PhoneQuoteTextProps = { text: string; role?: "user" | "assistant"; beingName: string };

/** The quoted message, in one line. */
export function PhoneQuoteText({ text, role, beingName }: PhoneQuoteTextProps) {
  const { t } = useTranslation();
  const ownName = useAppStore((state) => state.me?.preferredName);
  const name = role === "user" ? ownName : role === "assistant" ? beingName : "";
  const line = text.replace(/\s*\r?\n\s*/g, " ");
  return (
    <Text numberOfLines={1} className="shrink font-geist text-[12px]/[18px] text-ostrel-muted">
      {name ? t("phone.quoteWithAuthor", { name, text: line }) : line}
    </Text>
  );
}
