import type { Quiz } from "./quiz";

export const rain: Quiz = {
  id: "sudden-rain",
  title: ["一场急雨", "A sudden rain"],
  subtitle: ["下雨的时候，会是谁？", "Who are they when it pours?"],
  roles: [
    {
      name: ["屋檐", "The awning"],
      line: ["自己淋着半边，也要让你站进来。", "Stands half in the rain so that you don't have to."],
      strength: ["让人安心，不用开口就懂。", "Makes people feel safe before they've said a word."],
      blindSpot: ["忘了自己也会冷。", "Forgets that awnings get cold too."],
      reaction: ["原来我一直站在门口等人。", "So I've been standing at the door, waiting for someone."],
    },
    {
      name: ["天气预报", "The forecast"],
      line: ["包里永远多一把伞。", "Always has one umbrella more."],
      strength: ["事情还没乱，已经有了办法。", "Has an answer before there's a question."],
      blindSpot: ["晴天也在等雨。", "Waits for rain on sunny days."],
      reaction: ["我早就猜到了。开玩笑的，我猜了三种。", "I saw it coming. Well, I saw three things coming."],
    },
    {
      name: ["水坑", "The puddle jumper"],
      line: ["鞋已经湿了，那就跳吧。", "The shoes are wet anyway, so jump."],
      strength: ["把倒霉的一天变成故事。", "Turns a bad day into a good story."],
      blindSpot: ["常常忘了带伞，也忘了带钥匙。", "Forgets the umbrella. And the keys."],
      reaction: ["哈，被发现了。你要不要一起跳？", "Ha, you've found me out. Will you jump too?"],
    },
    {
      name: ["窗边", "The window seat"],
      line: ["别人赶路，他听雨。", "Others hurry. This one listens to the rain."],
      strength: ["看得见别人错过的小事。", "Sees the small things that others miss."],
      blindSpot: ["想好了，却没有说出口。", "Thinks it through, and then doesn't say it."],
      reaction: ["嗯。我坐在这里，一直看得见你。", "Mm. I can see you from here, you know."],
    },
  ],
  questions: [
    {
      text: ["突然下大雨，两个人只有一把伞。", "It starts to pour. Two people, one umbrella."],
      options: [
        [
          ["伞给你，我快到了", "You take it, I'm nearly home"],
          ["我宁可淋湿，也不想看你发抖。", "I'd rather be wet than watch you shiver."],
        ],
        [
          ["我包里还有一把", "There's another one in my bag"],
          ["早上我看过天了。", "I looked at the sky this morning."],
        ],
        [
          ["别打伞了，跑吧", "Leave it closed. Let's run"],
          ["这件事我们能讲好多年。", "We'll be telling this for years."],
        ],
        [
          ["在这儿等一会儿吧", "Let's wait here a while"],
          ["停下来，雨声就不一样了。", "Rain sounds different when you stand still."],
        ],
      ],
    },
    {
      text: ["有个陌生人错过了末班车。", "A stranger has missed the last bus."],
      options: [
        [
          ["陪着等到有车来", "I wait with them until a car comes"],
          ["谁都不该一个人站在黑夜里。", "Nobody should stand in the dark alone."],
        ],
        [
          ["帮忙查别的路线", "I look up another way home"],
          ["几乎总有另一条路。", "There's nearly always another line."],
        ],
        [
          ["问要不要去吃碗面", "I ask if they like noodles"],
          ["夜晚不是才刚开始吗？", "The night has only just begun, hasn't it?"],
        ],
        [
          ["问原本要去哪里", "I ask where they were going"],
          ["在车站，人会说出很多事。", "People tell you a lot at bus stops."],
        ],
      ],
    },
    {
      text: ["和你一起迷路了。", "The two of you are lost."],
      options: [
        [
          ["先问你脚疼不疼", "I ask if your feet hurt"],
          ["路可以等，你不行。", "The way can wait. You can't."],
        ],
        [
          ["在手心画张地图", "I draw a map on my hand"],
          ["走错一次，也是线索。", "A wrong turn is a clue too."],
        ],
        [
          ["走闻起来最香的那条街", "I take the street that smells best"],
          ["这招从没失败过，差不多吧。", "It has never failed me. Almost never."],
        ],
        [
          ["记得刚才路过一扇蓝门", "I remember a blue door we passed"],
          ["我总会记得门。", "I always remember doors."],
        ],
      ],
    },
    {
      text: ["朋友临时说来不了。", "A friend cancels at the last minute."],
      options: [
        [
          ["问一句：你还好吗", "I ask if they're all right"],
          ["背后常常有别的事。", "There's often something behind it."],
        ],
        [
          ["我有第二个计划", "I have a second plan"],
          ["还有第三个，不过是秘密。", "And a third, but that one's a secret."],
        ],
        [
          ["照样去，认识新朋友", "I go anyway and make a new friend"],
          ["空着的座位就是邀请。", "An empty seat is an invitation."],
        ],
        [
          ["一个人过这个晚上", "I keep the evening to myself"],
          ["安静也是一种陪伴。", "Quiet is a kind of company too."],
        ],
      ],
    },
    {
      text: ["多出一个小时，谁也不知道。", "You're given an hour that nobody knows about."],
      options: [
        [
          ["给最需要的人", "It goes to whoever needs it"],
          ["一个小时是很好的礼物。", "An hour is a good present."],
        ],
        [
          ["做完一直拖着的事", "I finish what I keep putting off"],
          ["这样明天会轻一点。", "Then tomorrow weighs less."],
        ],
        [
          ["学一件还不会的事", "I try what I can't do yet"],
          ["一个小时，够我学得很糟了。", "An hour is enough to be bad at something new."],
        ],
        [
          ["看窗外", "I look out of the window"],
          ["平时没有人给你时间做这个。", "Nobody ever gives you time for that."],
        ],
      ],
    },
    {
      text: ["给明年写一封信，放进什么？", "What goes into a letter to next year?"],
      options: [
        [
          ["“要互相照顾。”", "“Look after each other.”"],
          ["我真正想要的只有这个。", "It's all I really wish for."],
        ],
        [
          ["一张可以打勾的清单", "A list, with boxes to tick"],
          ["明年的我会谢谢我。", "Next year's me will thank me."],
        ],
        [
          ["一张大家都在笑的照片", "A photo where everyone is laughing"],
          ["话会旧，笑不会。", "Words grow old. That doesn't."],
        ],
        [
          ["今天是什么气味", "What today smelled like"],
          ["这是最先忘掉的东西。", "It's the first thing one forgets."],
        ],
      ],
    },
  ],
};
