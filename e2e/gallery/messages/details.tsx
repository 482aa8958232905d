/*
 * Collects hard cases for message rendering in one chat: a sticker, a long Markdown reply, a
 * heading typed by the user, and very long words. The assistant's thinking is drawn on its own
 * below, in the thinking style.
 */
import { MessageMarkdown } from "@/conversation/messages";
import { sampleAttachment, SampleConversation } from "../../sampleMessages";

/**
 * Colours write `#` as `%23`, because a bare `#` would start the fragment of the data address and
 * cut the picture short.
 */
const smile =
  "data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' width='240' height='240'><circle cx='120' cy='120' r='96' fill='%23f2c14e'/><circle cx='88' cy='100' r='10'/><circle cx='152' cy='100' r='10'/><path d='M78 145 Q120 185 162 145' fill='none' stroke='%23000' stroke-width='8'/></svg>";

const sticker = { client_attachment_id: "sticker", file_name: "hi.png", mime_type: "image/png", local_uri: smile };

/**
 * The link runs straight into a Chinese comma, which must not become part of it. The list starts
 * at 9, so its markers grow from one digit to two.
 */
const plan = `**注意：**出发前先看一眼https://example.com/ferry，**周一停航**。React Native版本的\`useEffect\`也一样。

- [x] 订船票
- [ ] 给 Grandma 打电话

9. 带伞
10. 带书，比如:
    \`\`\`sh
    brew install book_reader
    \`\`\`
11. 带上好心情

| 项目 | Monday | Tuesday | Wednesday | Thursday | Friday |
|---|---|---|---|---|---|
| 气温 | 18 | 21 | 22 | 19 | 17 |

> 有人说：
> > 远方除了遥远一无所有。
>
> 我不信。

Rindfleischetikettierungsüberwachungsaufgabenübertragungsgesetz ~~is~~ was a word.`;

const thoughts =
  "The user wants to *travel*, but Monday is out.\n\n1. Check the ferry\n2. Don't promise the weather\n\n`route(home, island)`";

/** What long replies and odd messages are made of. */
export default function Details() {
  return (
    <SampleConversation
      messages={[
        {
          role: "user",
          text: "",
          attachments: [sampleAttachment(sticker)],
        },
        { role: "user", text: "下周去岛上玩，帮我列个单子\n## 要短" },
        { role: "assistant", text: plan },
        { role: "user", text: "Pneumonoultramicroscopicsilicovolcanoconiosis_is_a_word_too" },
      ]}
    >
      <MessageMarkdown thinking selectable text={thoughts} />
    </SampleConversation>
  );
}
