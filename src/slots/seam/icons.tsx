import Feather from "@expo/vector-icons/Feather";
import Ionicons from "@expo/vector-icons/Ionicons";
import type { ComponentProps } from "react";
import type { IconComponent } from "../builtin/types";

type IoniconName = ComponentProps<typeof Ionicons>["name"];
type FeatherName = ComponentProps<typeof Feather>["name"];

/** Names that one icon set lacks or draws too thin, and what is drawn for them. */
const ioniconFor: Partial<Record<string, IoniconName>> = {
  "message-square": "chatbubbles-outline",
  "message-circle": "chatbubble-outline",
  grid: "planet-outline",
  palette: "color-palette-outline",
  user: "person-outline",
  chatbubbles: "chatbubbles",
  person: "person",
  globe: "globe-outline",
  "book-open": "book-outline",
  clock: "time-outline",
  shield: "shield-checkmark-outline",
  lock: "lock-closed-outline",
  "credit-card": "wallet-outline",
  "file-text": "document-text-outline",
};

const phoneIonicons: Partial<Record<string, IoniconName>> = {
  ...ioniconFor,
  "happy-outline": "happy-outline",
  "keypad-outline": "keypad-outline",
  sparkles: "sparkles",
};

const iconFrom =
  (ionicons: Partial<Record<string, IoniconName>>): IconComponent =>
  ({ name, ...icon }) => {
    const ionicon = ionicons[name];
    // Without `aria-hidden`, screen readers would read the icon's character as part of the button's name.
    return ionicon ? (
      <Ionicons aria-hidden name={ionicon} {...icon} />
    ) : (
      <Feather aria-hidden name={name as FeatherName} {...icon} />
    );
  };

export const PresentationIcon = iconFrom(ioniconFor);
export const PhonePresentationIcon = iconFrom(phoneIonicons);
