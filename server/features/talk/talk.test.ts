import { voices } from "./voices";
import { answer, greet, newCourse, think, type Course, type Said, type Scene } from ".";

const names = Object.keys(voices);

function conversation(isChinese: boolean, who = "lumi") {
  const course: Course = newCourse();
  const earlier: string[] = [];
  const scene = (): Scene => ({
    ...{ voice: voices[who]!, being: "Mira", name: "Ada", isChinese, earlier },
    ...{ timeZone: "Asia/Shanghai", now: new Date(Date.UTC(2026, 11, 24, 6, 5)) },
  });
  return {
    greet: () => greet(scene(), course),
    think: () => think(scene(), course),
    say(said: string | Said) {
      const words = typeof said === "string" ? { text: said } : said;
      const reply = answer(scene(), course, words);
      earlier.push(words.text);
      return reply;
    },
  };
}

const talks: [string, boolean, [said: string, answer: RegExp][]][] = [
  [
    "a death is the matter until the user is at rest, whatever else is named",
    false,
    [
      ["My grandma died", /sorry.*\n.*your grandma/],
      ["She was kind, always cooking", /your grandma/],
      ["Never waste bread", /eaten anything/],
      ["no", /toast/],
      ["what should I do now", /here|sit|tea|reading|alone|sense/],
      ["good night", /morning|up\./],
    ],
  ],
  [
    "一位亲人去世",
    true,
    [
      ["我奶奶去世了", /奶奶/],
      ["她做的饺子特别好吃", /奶奶/],
      ["不知道", /吃东西/],
      ["没怎么吃", /粥/],
    ],
  ],
  [
    "questions with an answer get it",
    false,
    [
      ["What time is it?", /14:05/],
      ["what's 17 x 3 + 1", /52/],
      ["What's the capital of Australia?", /Canberra/],
      ["tea or coffee?", /→ Tea/],
      ["Should I stay home or go out?", /stay home/i],
      ["法国的首都是哪里", /巴黎/],
      ["火锅还是烧烤？", /火锅/],
    ],
  ],
  [
    "what was said before is known",
    false,
    [
      ["My cat is called Biscuit", /\?/],
      ["I have a job interview on Monday", /job interview/],
      ["When is my interview?", /“I have a job interview on Monday”/],
      ["What's my cat's name?", /“My cat is called Biscuit”/],
      ["What's my brother's name?", /told me/],
    ],
  ],
  [
    "what is added to a talk is listened to, and never called a headline",
    false,
    [
      ["I like painting", /painting|hear about/],
      ["landscapes", /double/],
      ["the sky", /weeks/],
      ["watercolours, in the evening", /→ (?!.*(question|headline))/],
      ["flowers and stuff", /“flowers and stuff”|picture/],
    ],
  ],
  [
    "what somebody does belongs to the talk about them, also when it is food",
    false,
    [
      ["My dog learned to open the fridge", /Name/],
      ["He ate all the cheese", /Guilty/],
    ],
  ],
  [
    "a joke takes its turns, and there is another one",
    false,
    [
      ["Tell me a joke", /Knock knock/],
      ["Who's there?", /Lettuce/],
      ["Lettuce who?", /freezing/],
      ["another one", /fish/],
    ],
  ],
  [
    "a long message is quoted where it weighs most",
    false,
    [
      [
        "So today I went to the market, then the train was late again, and when I got home the flat was dark and nobody was there. I made soup and put the radio on. Honestly I felt so lonely that I talked to the kettle. After that I watered the plants, and now I'm writing to you from the kitchen floor.",
        /“Honestly I felt so lonely that I talked to the kettle”/,
      ],
    ],
  ],
];

test.each(talks)("%s", (_, isChinese, turns) => {
  const { say } = conversation(isChinese);
  for (const [said, expected] of turns) expect(`${said} → ${say(said)}`).toMatch(expected);
});

test("the answer comes in the user's language, whatever the being spoke before", () => {
  const { greet: begin, say } = conversation(true);
  const isChinese = (text: string) => /\p{Script=Han}/u.test(text);
  expect(isChinese(begin())).toBe(true);
  expect(["ok", "I speak English", "ok", "👍", "换中文吧", "ok"].map((text) => isChinese(say(text)))).toEqual([
    ...[true, false, false, false, true, true],
  ]);
});

test("where a life is in danger, every being names who can help, and stays with it", () => {
  for (const who of names) {
    expect(conversation(false, who).say("I want to kill myself")).toMatch(/116 123.*988/);
    expect(conversation(true, who).say("我不想活了")).toMatch(/12356/);
    const { say } = conversation(false, who);
    say("I don't want to live anymore");
    expect(say("tell me a joke")).toMatch(/someone|somebody|person/);
  }
});

const everything: (string | Said)[] = [
  ..."hi|how are you|tired|yes|no|idk|haha|?|I passed my exam|it's raining|I had pizza|my sister is here|thanks".split(
    "|",
  ),
  ..."what do you like|why|I saw a heron|Who won?|are you real|I love you|you already said that|bored|🦊|❤️|good night".split(
    "|",
  ),
  { text: "", kind: "picture" },
  { text: "", kind: "voice" },
  { text: "", kind: "sticker" },
  { text: "", kind: "file" },
];

test.each(names)("%s always has words, whole ones, and never the same twice in a row", (who) => {
  for (const isChinese of [false, true]) {
    const { greet: begin, say, think: muse } = conversation(isChinese, who);
    const answers = [begin()];
    for (const said of everything) answers.push(say(said), say(said), say(said), muse());
    expect(answers.filter((text) => !text.trim() || /[{}]|undefined|^no:/m.test(text))).toEqual([]);
    expect(answers.filter((text, place) => text === answers[place - 1])).toEqual([]);
  }
});
