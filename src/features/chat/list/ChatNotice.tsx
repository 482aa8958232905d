/*
 * Draws a notice through the `Notice` presentation, filled from the theme's soft colour, with a
 * background only if the chat surface is enabled.
 */
import { Presentation, type NoticePresentationData } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { useChatSurface } from "@/ui/surface";

/** A line between the messages. */
export function ChatNotice({ kind, text }: Pick<NoticePresentationData, "kind" | "text">) {
  const { colors } = useTheme();
  const { enabled, fill } = useChatSurface();
  return <Presentation name="Notice" data={{ kind, text, fill: fill(colors.soft), hasBackground: enabled }} />;
}
