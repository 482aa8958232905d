import type { Quiz } from "./quiz";

export const kitchen: Quiz = {
  id: "midnight-kitchen",
  title: ["深夜厨房", "The midnight kitchen"],
  subtitle: ["半夜饿了，谁在掌勺？", "Everyone's hungry. Who's cooking?"],
  roles: [
    {
      name: ["盐", "Salt"],
      line: ["话不多，少了就没味道。", "Not much of it, but nothing tastes right without."],
      strength: ["说真话，而且刚刚好。", "Tells the truth, in the right amount."],
      blindSpot: ["偶尔手抖，多撒了一点。", "Now and then the hand slips."],
      reaction: ["我只是说了实话。", "I only said what was true."],
    },
    {
      name: ["蜂蜜", "Honey"],
      line: ["再苦的一天，也能化开。", "Melts the bitterest day."],
      strength: ["让每个人都觉得被记得。", "Makes everyone feel remembered."],
      blindSpot: ["不太会说“不”。", "Isn't good at saying no."],
      reaction: ["真的吗？那我给你留一勺。", "Really? Then I'll keep you a spoonful."],
    },
    {
      name: ["大火", "High flame"],
      line: ["三分钟，上菜。", "Three minutes, and it's on the table."],
      strength: ["敢开始，也敢重来。", "Dares to begin, and to begin again."],
      blindSpot: ["锅底有点糊。", "The pan is a little burnt."],
      reaction: ["对，就是我！下一道菜是什么？", "Yes, that's me! What's next?"],
    },
    {
      name: ["慢炖", "Slow simmer"],
      line: ["不急，好味道在后面。", "No hurry. The good part comes later."],
      strength: ["等得起，也守得住。", "Can wait, and stays."],
      blindSpot: ["大家都睡着了，汤还没好。", "Everyone's asleep before the soup is done."],
      reaction: ["让我再想想……嗯，是我。", "Let me think about it… yes, that's me."],
    },
  ],
  questions: [
    {
      text: ["你做的汤太咸了。", "The soup you made is too salty."],
      options: [
        [
          ["告诉你，然后一起补救", "I tell you, and we save it together"],
          ["你问我，我就不骗你。", "You asked, so I won't fib."],
        ],
        [
          ["喝完，再要一碗", "I finish it and ask for more"],
          ["你站了一个小时，我看见了。", "You stood there for an hour. I saw."],
        ],
        [
          ["加辣椒，变成新菜", "I add chilli. New dish"],
          ["错误是最好的菜谱。", "Mistakes are the best recipes."],
        ],
        [
          ["加水，再炖一会儿", "More water, and time"],
          ["大多数事情都能这样救回来。", "Most things can be saved that way."],
        ],
      ],
    },
    {
      text: ["冰箱里只剩一个鸡蛋。", "There's one egg left."],
      options: [
        [
          ["说清楚：一人一半", "Half each, fair and square"],
          ["公平，就不用猜。", "When it's fair, nobody has to guess."],
        ],
        [
          ["我不饿，你吃", "I'm not hungry. Have it"],
          ["其实有一点饿。", "I was a little hungry."],
        ],
        [
          ["拿来打赌", "We play for it"],
          ["赢了的人也要分给我。", "The winner still has to share."],
        ],
        [
          ["留到早上", "We keep it for the morning"],
          ["早上的鸡蛋更好吃。", "Eggs taste better in the morning."],
        ],
      ],
    },
    {
      text: ["有人在厨房里哭。", "Someone is crying in the kitchen."],
      options: [
        [
          ["问发生了什么", "I ask what happened"],
          ["说出来，就小了一点。", "Said out loud, it gets smaller."],
        ],
        [
          ["抱一下，递杯热牛奶", "A hug, and warm milk"],
          ["先暖起来，再说话。", "Warm first, then words."],
        ],
        [
          ["拉去楼下走一圈", "We go round the block"],
          ["换个地方，眼泪也会换个样子。", "Tears change when the street does."],
        ],
        [
          ["坐在旁边剥豆子", "I sit down and shell peas"],
          ["不说话也可以在。", "One can be there without a word."],
        ],
      ],
    },
    {
      text: ["菜谱说“适量”。", "The recipe says “to taste”."],
      options: [
        [
          ["尝一口再决定", "I try it, then decide"],
          ["舌头不会说谎。", "The tongue doesn't lie."],
        ],
        [
          ["照你喜欢的味道放", "As much as you like it"],
          ["我记得你不吃香菜。", "I remember about the coriander."],
        ],
        [
          ["整瓶倒进去", "The whole bottle"],
          ["“适量”是说给胆小的人听的。", "“To taste” is for the timid."],
        ],
        [
          ["一点一点加", "A little, then a little more"],
          ["加进去的，就拿不出来了。", "What's in can't be taken out."],
        ],
      ],
    },
    {
      text: ["吃完了，碗还在水池里。", "Dinner's over. The dishes aren't."],
      options: [
        [
          ["说好谁洗，就谁洗", "Whoever said they'd wash, washes"],
          ["我说过的，我来。", "I said I would, so I do."],
        ],
        [
          ["趁你睡着洗好", "I do them while you sleep"],
          ["早上你会笑的。", "You'll smile in the morning."],
        ],
        [
          ["放音乐，比赛谁快", "Music on, and we race"],
          ["输的人擦桌子。", "The loser wipes the table."],
        ],
        [
          ["先泡着，再聊会儿", "Let them soak, and talk on"],
          ["碗不会跑，今晚会。", "Dishes don't run away. Tonight does."],
        ],
      ],
    },
  ],
};
