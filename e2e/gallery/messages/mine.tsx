import { SampleConversation } from "../../sampleMessages";

const code = "```py\nfor guest in invited_guests: print(f'{guest.name} is coming at {guest.time}')\n```";

/** What a user can paste into a message. */
export default function Mine() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: `Why does this fail?\n\n${code}\n\nIt worked *yesterday*.` },
        { role: "user", text: "| Who | Brings |\n|--|--|\n| Ana | cake |\n| 小林 | 水果和汽水 |" },
        {
          role: "user",
          text: "https://example.com/a/very/long/address/that/never/ends?with=parameters&and=more_of_them",
        },
        {
          role: "user",
          text: "1. first\n2. second, which is long enough to need another line in here\n   - and a detail",
        },
        { role: "user", text: "> quoted\n\n# Loud\nok" },
        { role: "user", text: "👍" },
      ]}
    />
  );
}
