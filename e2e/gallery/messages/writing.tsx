import { SampleConversation } from "../../sampleMessages";

const letter = `## A weekend in Lisbon

Two days are enough if you **walk slowly**. Here is what I'd do:

- Saturday
  - Coffee at the market, *early*
  - The old tram up to Graça
- Sunday: the river, and nothing else

| Place | Why | Cost |
| :-- | :-- | --: |
| Miradouro | The whole city at dusk | free |
| Tile museum | Quiet on Sundays | €8 |
| Ferry | Best view of the bridge | €1.40 |

### If it rains

> Then it rains. Take a book to the café by the station.

Set the alarm with \`alarm 07:30\`, or let this do it:

\`\`\`ts
export function wakeUp(hour: number, minute = 0): string {
  const time = [hour, minute].map((part) => String(part).padStart(2, "0")).join(":");
  return \`Good morning, it is \${time}\`;
}
\`\`\`

---

Shall I book the ferry?`;

export default function Writing() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: "Plan my weekend?\n\n- museums\n- no crowds" },
        { role: "assistant", text: letter },
      ]}
    />
  );
}
