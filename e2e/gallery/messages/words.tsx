import { SampleConversation } from "../../sampleMessages";

/** Texts whose marks are easily taken for markdown, and some that no screen has room for. */
export default function Words() {
  return (
    <SampleConversation
      messages={[
        { role: "user", text: "Is List<String> right? And what does the <b> tag do? 5*3=15*2" },
        {
          role: "assistant",
          text: "[Ada]: Hi!\n\n<Ada> hello <u>again</u>, [smiles](softly)\n\n<div>\nIn a box\n</div>",
        },
        { role: "user", text: "看看这个!www.x.org很好，“https://x.org”也是" },
        { role: "assistant", text: "**https://x.org**。\n\n* one\n* two" },
        { role: "assistant", text: `${"- ".repeat(200)}a list in a loop` },
        { role: "assistant", text: `${">".repeat(120)}a quote in a loop` },
        { role: "assistant", text: `wow${"*".repeat(60)}` },
        { role: "assistant", text: `${"*so _very ".repeat(12)}in a loop` },
        { role: "user", text: `https://www.ostrel.example/${"a-long-way/".repeat(20)}` },
        {
          role: "assistant",
          text: "| Place | Why we go | When | How | What it costs | Who comes along |\n|-|-|-|-|-|-|\n| Ferry pier | The best view of the whole evening | Friday | On foot, along the river | Nothing | You, me and Robin |\n| 茶馆 | 安静，可以坐很久，老板会讲故事 | 周六下午 | 地铁二号线 | 三十块 | 你和我 | and more |",
        },
      ]}
    />
  );
}
