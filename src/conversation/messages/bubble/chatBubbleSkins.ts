import type { ViewStyle } from "react-native";
import { withAlpha, type ThemeColors } from "@/slots/theme";
import { growthBubble, growthBubbleOptions } from "./growthBubbles";

/** `name` ends the key of the text that the settings show for it. */
type ChatBubbleSkinOption = { id: string; name: string };

const defaultSkin: ChatBubbleSkinOption = { id: "", name: "default" };

export const chatBubbleSkins: readonly ChatBubbleSkinOption[] = [
  defaultSkin,
  { id: "check_in_pass", name: "checkInPass" },
  { id: "check_in_pass_sage", name: "sage" },
  { id: "check_in_pass_mist", name: "mist" },
  { id: "check_in_pass_paper", name: "paper" },
  { id: "check_in_pass_outline", name: "outline" },
];

/** The option with this id; an id that no table knows counts as the default. */
export function chatBubbleSkinOption(id: string): ChatBubbleSkinOption {
  const builtin = chatBubbleSkins.find((skin) => skin.id === id);
  if (builtin) return builtin;
  return growthBubbleOptions.some((option) => option.id === id) ? { id, name: id } : defaultSkin;
}

/** Whether the id stands for the plain bubble, which has no skin. */
export const isPlainBubble = (id: string): boolean => chatBubbleSkinOption(id).id === "";

type Fill = (color: string) => string;

/** The shape and colours of a bubble. `fill` makes its colour as see-through as the surfaces of the chat around. */
export function chatBubbleSkinStyle(
  id: string,
  colors: ThemeColors,
  fill: Fill = (color) => color,
  role = "user",
): ViewStyle {
  return growthBubble(id, colors, fill, role) ?? builtinStyle(id, colors, fill, role === "user");
}

function builtinStyle(id: string, colors: ThemeColors, fill: Fill, fromUser: boolean): ViewStyle {
  const { sage, mist, paper } = colors.bubbleSkins;
  const base: ViewStyle = { borderRadius: 18, borderWidth: 0, backgroundColor: fill(colors.soft) };
  const bordered = (look: { fill: string; border: string }): ViewStyle => ({
    ...base,
    borderWidth: 1,
    borderColor: look.border,
    backgroundColor: fill(look.fill),
  });
  switch (id) {
    case "check_in_pass":
      return {
        ...bordered({ fill: colors.accentSoft, border: withAlpha(colors.accentSolid, 0x40 / 0xff) }),
        [fromUser ? "borderBottomRightRadius" : "borderBottomLeftRadius"]: 5,
      };
    case "check_in_pass_sage":
      return {
        ...bordered(sage),
        ...(fromUser
          ? { borderTopLeftRadius: 6, borderBottomRightRadius: 6 }
          : { borderTopRightRadius: 6, borderBottomLeftRadius: 6 }),
      };
    case "check_in_pass_mist":
      return { ...bordered(mist), borderRadius: 25 };
    case "check_in_pass_paper":
      return { ...bordered(paper), borderRadius: 6, borderStyle: "dashed" };
    case "check_in_pass_outline":
      return { ...bordered({ fill: colors.surface, border: colors.secondary }), borderRadius: 12 };
    default:
      return fromUser ? { ...base, backgroundColor: fill(colors.plainBubble.user) } : base;
  }
}
