import { SampleConversation } from "../../sampleMessages";

/** An ordinary evening, with the actions of the latest two messages open. */
export default function Talk() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: "Long day. I finally finished the **grant proposal** though!" },
        { role: "user", text: "Tell me something good?" },
        {
          role: "assistant",
          recall_count: 3,
          text: "You did it! You've been carrying that since March, and last week you weren't sure you'd make the deadline.\n\nSomething good: the first swifts are back over the river. They sleep on the wing, did you know? They only land to nest.",
        },
        { role: "assistant", text: "So, tonight: no laptop. Deal?" },
        { role: "user", text: "Deal 😌", row: { actionsVisible: true } },
        {
          role: "assistant",
          recall_count: 1,
          text: "Good. Then put the kettle on, and tell me about the part you're proudest of. Here is [the song](https://example.com) you asked for yesterday.",
          row: { actionsVisible: true },
        },
      ]}
    />
  );
}
