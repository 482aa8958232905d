/*
 * Gathers notices that appear when something about a chat's past is missing, followed by links to
 * further states of the history pages. The banner is shown while filling, after a failure without
 * a message, and after one with a message.
 */
import { Link } from "expo-router";
import { View } from "react-native";
import { BeingChatBackground } from "@/conversation/background";
import { LegacyFillBanner } from "@/conversation/messages/legacyFill";
import { ProductPage, ProductText } from "@/ui/kit";

/**
 * Each address serves as key, target and label, so it must be unique. The ids in the sample
 * database have three digits, so `messageId=7` finds no message.
 */
const others = [
  "/history/search?beingId=mira",
  "/history/search?beingId=mira&typed=submarine",
  "/history/match?beingId=mira&chatId=1&messageId=7&keyword=boat",
  "/history/background?empty=1",
];

/** The strip above a chat without its earlier messages, a background that didn't load, and links to more states. */
export default function Notices() {
  const nothing = () => {};
  return (
    <ProductPage scroll contentClassName="gap-6 py-6">
      <LegacyFillBanner phase="filling" errorMessage="" onRetry={nothing} />
      <LegacyFillBanner phase="failed" errorMessage="" onRetry={nothing} />
      <LegacyFillBanner
        phase="failed"
        errorMessage="The earlier website can't be reached right now. Please try again in a few minutes."
        onRetry={nothing}
      />
      <View style={{ height: 120 }}>
        <BeingChatBackground backgroundRef="gone" focalX={0.5} focalY={0.5} zoom={1} />
      </View>
      {others.map((address) => (
        <Link key={address} href={address}>
          <ProductText>{address}</ProductText>
        </Link>
      ))}
    </ProductPage>
  );
}
