import { Presentation, type NoticePresentationData } from "@/presentation/seam";
import { useChatSurface } from "@/presentation/surface";
import { useTheme } from "@/presentation/theme";

/** A line between the messages. */
export function ChatNotice({ kind, text }: Pick<NoticePresentationData, "kind" | "text">) {
  const { colors } = useTheme();
  const { enabled, fill } = useChatSurface();
  return <Presentation name="Notice" data={{ kind, text, fill: fill(colors.soft), hasBackground: enabled }} />;
}
