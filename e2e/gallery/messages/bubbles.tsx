/*
 * Turns each bubble skin into a pair of messages, a user's question naming the skin and an
 * assistant's answer, so both sides of it appear together.
 */
import { chatBubbleSkins } from "@/conversation/messages";
import { SampleConversation, type SampleMessage } from "../../sampleMessages";

/** Every bubble skin, from both speakers. */
export default function Bubbles() {
  return (
    <SampleConversation
      messages={chatBubbleSkins.flatMap(({ id, name }): SampleMessage[] => [
        { role: "user", text: `Do you like ${name}?`, row: { bubbleSkin: id } },
        { role: "assistant", text: "它很适合你。 Yes.", row: { bubbleSkin: id, showAvatar: false } },
      ])}
    />
  );
}
