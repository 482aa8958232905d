/*
 * Shows a fixed chat in Chinese, with lists, bold text, a quote and emoticons full of Markdown
 * characters. The doubled backslash in the source leaves one in the text, where Markdown reads it
 * as an escape.
 */
import { SampleConversation } from "../../sampleMessages";

export default function Chinese() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: "今天加班到九点，好累 (T_T)" },
        {
          role: "assistant",
          recall_count: 2,
          text: "辛苦了。你上周说过，忙完这个版本就去海边走走，还记得吗？\n\n先别想工作了，给自己煮碗热汤面：\n\n1. 水开后下面，**两分钟**就好\n2. 加一个荷包蛋\n3. 最后撒一把葱花\n\n吃完告诉我味道怎么样。",
        },
        { role: "user", text: "你怎么知道我冰箱里还有鸡蛋" },
        { role: "user", text: "哈哈哈哈" },
        {
          role: "assistant",
          text: "因为你周日买了一盒，还跟我抱怨只剩一盒是土鸡蛋的价格。¯\\_(ツ)_/¯\n\n> 生活明朗，万物可爱。\n\n这句话是你去年冬天写在日记里的，今晚送还给你。",
        },
        { role: "user", text: "好，我去煮面了", row: { actionsVisible: true } },
      ]}
    />
  );
}
