/** In English, then in Chinese. */
type Both = [english: string, chinese: string];

/**
 * Countries stand in lower case because capitalFor lowercases the question and compares the
 * English name for equality. An entry with a capital letter would not be found. The capitals are
 * printed as they stand here.
 */
const capitals: [country: Both, capital: Both][] = [
  [
    ["argentina", "阿根廷"],
    ["Buenos Aires", "布宜诺斯艾利斯"],
  ],
  [
    ["australia", "澳大利亚"],
    ["Canberra", "堪培拉"],
  ],
  [
    ["austria", "奥地利"],
    ["Vienna", "维也纳"],
  ],
  [
    ["belgium", "比利时"],
    ["Brussels", "布鲁塞尔"],
  ],
  [
    ["brazil", "巴西"],
    ["Brasília", "巴西利亚"],
  ],
  [
    ["canada", "加拿大"],
    ["Ottawa", "渥太华"],
  ],
  [
    ["chile", "智利"],
    ["Santiago", "圣地亚哥"],
  ],
  [
    ["china", "中国"],
    ["Beijing", "北京"],
  ],
  [
    ["cuba", "古巴"],
    ["Havana", "哈瓦那"],
  ],
  [
    ["denmark", "丹麦"],
    ["Copenhagen", "哥本哈根"],
  ],
  [
    ["egypt", "埃及"],
    ["Cairo", "开罗"],
  ],
  [
    ["finland", "芬兰"],
    ["Helsinki", "赫尔辛基"],
  ],
  [
    ["france", "法国"],
    ["Paris", "巴黎"],
  ],
  [
    ["germany", "德国"],
    ["Berlin", "柏林"],
  ],
  [
    ["greece", "希腊"],
    ["Athens", "雅典"],
  ],
  [
    ["hungary", "匈牙利"],
    ["Budapest", "布达佩斯"],
  ],
  [
    ["iceland", "冰岛"],
    ["Reykjavík", "雷克雅未克"],
  ],
  [
    ["india", "印度"],
    ["New Delhi", "新德里"],
  ],
  [
    ["ireland", "爱尔兰"],
    ["Dublin", "都柏林"],
  ],
  [
    ["italy", "意大利"],
    ["Rome", "罗马"],
  ],
  [
    ["japan", "日本"],
    ["Tokyo", "东京"],
  ],
  [
    ["kenya", "肯尼亚"],
    ["Nairobi", "内罗毕"],
  ],
  [
    ["malaysia", "马来西亚"],
    ["Kuala Lumpur", "吉隆坡"],
  ],
  [
    ["mexico", "墨西哥"],
    ["Mexico City", "墨西哥城"],
  ],
  [
    ["mongolia", "蒙古"],
    ["Ulaanbaatar", "乌兰巴托"],
  ],
  [
    ["morocco", "摩洛哥"],
    ["Rabat", "拉巴特"],
  ],
  [
    ["nepal", "尼泊尔"],
    ["Kathmandu", "加德满都"],
  ],
  [
    ["new zealand", "新西兰"],
    ["Wellington", "惠灵顿"],
  ],
  [
    ["nigeria", "尼日利亚"],
    ["Abuja", "阿布贾"],
  ],
  [
    ["norway", "挪威"],
    ["Oslo", "奥斯陆"],
  ],
  [
    ["peru", "秘鲁"],
    ["Lima", "利马"],
  ],
  [
    ["poland", "波兰"],
    ["Warsaw", "华沙"],
  ],
  [
    ["portugal", "葡萄牙"],
    ["Lisbon", "里斯本"],
  ],
  [
    ["russia", "俄罗斯"],
    ["Moscow", "莫斯科"],
  ],
  [
    ["south korea", "韩国"],
    ["Seoul", "首尔"],
  ],
  [
    ["spain", "西班牙"],
    ["Madrid", "马德里"],
  ],
  [
    ["sweden", "瑞典"],
    ["Stockholm", "斯德哥尔摩"],
  ],
  [
    ["switzerland", "瑞士"],
    ["Bern", "伯尔尼"],
  ],
  [
    ["thailand", "泰国"],
    ["Bangkok", "曼谷"],
  ],
  [
    ["turkey", "土耳其"],
    ["Ankara", "安卡拉"],
  ],
  [
    ["ukraine", "乌克兰"],
    ["Kyiv", "基辅"],
  ],
  [
    ["united kingdom", "英国"],
    ["London", "伦敦"],
  ],
  [
    ["united states", "美国"],
    ["Washington, D.C.", "华盛顿"],
  ],
  [
    ["vietnam", "越南"],
    ["Hanoi", "河内"],
  ],
];
/**
 * Tested against the trimmed, lowercased name. The right side must be spelled exactly as in
 * `capitals`. The anchors matter: without them "north korea" would match the last pattern and be
 * answered with Seoul.
 */
const sameCountries: [RegExp, string][] = [
  [/^(the )?(uk|great britain|britain|england)$/, "united kingdom"],
  [/^(the )?(usa?|america|states)$/, "united states"],
  [/^korea$/, "south korea"],
];

/**
 * The first matching question wins, so a broad pattern placed early hides the later ones. The
 * patterns carry no g flag, which would make `test` remember its position from one message to the
 * next.
 */
const known: [question: RegExp, answer: Both][] = [
  [
    /why is the sky blue|天(空)?为什么(是|会)?蓝/i,
    [
      "Because air scatters blue light far more than red, so blue reaches you from everywhere at once.",
      "因为空气把蓝光散射得比红光厉害得多，所以四面八方照过来的都是蓝色。",
    ],
  ],
  [
    /how far (away )?is the moon|(月亮|月球).{0,6}多远/i,
    ["About 384,000 km. Light needs a bit more than a second for it.", "大约 38 万公里，光要走一秒多一点。"],
  ],
  [
    /how far (away )?is the sun|太阳.{0,6}多远/i,
    [
      "About 150 million km. The light on your hand left it eight minutes ago.",
      "大约 1.5 亿公里。现在照在你手上的光，是八分钟前出发的。",
    ],
  ],
  [/speed of light|光速/i, ["Just under 300,000 km a second.", "每秒将近 30 万公里。"]],
  [
    /how many planets|几(大|个)行星|多少(颗|个)行星/i,
    ["Eight, since Pluto was let go in 2006.", "八颗。冥王星 2006 年被请出去了。"],
  ],
  [/(highest|tallest) mountain|最高的(山|峰)/i, ["Mount Everest, 8,849 metres.", "珠穆朗玛峰，8848.86 米。"]],
  [
    /longest river|最长的河/i,
    ["Usually the Nile gets the title, with the Amazon arguing.", "一般说是尼罗河，亚马孙河不太服气。"],
  ],
  [
    /deepest (part of the )?(ocean|sea)|最深的海/i,
    ["The Mariana Trench, nearly 11 kilometres down.", "马里亚纳海沟，将近 1.1 万米。"],
  ],
  [
    /how many bones|多少块骨头/i,
    [
      "206 in a grown-up. Babies start with nearly 300, and some grow together.",
      "成年人 206 块。刚出生时将近 300 块，后来有些长到了一起。",
    ],
  ],
  [
    /(how long|how do i|how to).{0,12}boil (an )?eggs?|(鸡蛋|水煮蛋|溏心蛋).{0,6}(煮)?(几|多少|多久)/i,
    [
      "From boiling water: six to seven minutes for soft, ten for hard. Then straight into cold water.",
      "水开后下锅：溏心六到七分钟，全熟十分钟，然后马上过冷水。",
    ],
  ],
  [
    /(how long|how do i|how to).{0,12}cook rice|(米饭|煮饭).{0,8}(水|比例)/i,
    [
      "One cup of rice, one and a half of water, lid on, twelve minutes low, ten minutes off. No peeking.",
      "米和水大约一比一点二，煮好以后再焖十分钟，中间别掀盖。",
    ],
  ],
  [
    /hiccups?|打嗝/i,
    [
      "Breathe in, hold it for ten seconds, and swallow twice before you let go. It works more often than it should.",
      "深吸一口气，憋十秒，中间咽两下再呼出来。管用的次数比想的多。",
    ],
  ],
  [
    /why do leaves (change|turn|fall)|树叶为什么/i,
    [
      "The green is taken back into the tree for winter. The yellow was there all along.",
      "入冬前树把绿色收了回去，黄色其实一直都在。",
    ],
  ],
  [
    /why do cats purr|猫为什么.{0,4}(呼噜|咕噜)/i,
    [
      "Mostly because they're content, sometimes to comfort themselves. Kittens do it so that their mother finds them.",
      "多半是舒服，有时是安慰自己。小猫打呼噜，是为了让妈妈找到它。",
    ],
  ],
  [
    /who painted the mona lisa|蒙娜丽莎.{0,4}谁/i,
    [
      "Leonardo da Vinci. He carried it about for years and never handed it over.",
      "达·芬奇。他带在身边很多年，一直没交货。",
    ],
  ],
  [
    /how many (days|weeks) .{0,10}year|一年(有)?(多少|几)(天|周)/i,
    ["365 days, 366 in a leap year. Fifty-two weeks and a bit.", "365 天，闰年 366 天，52 周多一点。"],
  ],
  [
    /how many (time )?zones|多少(个)?时区/i,
    [
      "Twenty-four in theory. Nearly forty in practice, because people are people.",
      "理论上 24 个，实际将近 40 个，毕竟是人定的。",
    ],
  ],
];

function capitalFor(text: string, zh: boolean): string | undefined {
  // The Chinese capture is lazy and leaves an optional 的 outside, but it starts where the run of
  // characters starts: "请问法国的首都" gives "请问法国". The English one stops at punctuation, so "france?"
  // gives "france".
  const named = zh ? /([\p{Script=Han}]+?)的?首都/u.exec(text)?.[1] : /capital (?:city )?of ([a-z ]+)/i.exec(text)?.[1];
  if (!named) return undefined;
  const asked = named.trim().toLowerCase();
  // A name without an alias goes on unchanged.
  const country = sameCountries.find(([other]) => other.test(asked))?.[1] ?? asked;
  // Chinese matches by ending, since polite words may still stand before the country: "请问法国" ends
  // with "法国". English needs the whole name. A country that isn't listed gives undefined, and
  // factFor tries `known` next.
  const found = capitals.find(([names]) => (zh ? country.endsWith(names[1]) : names[0] === country));
  return found && (zh ? `${found[1][1]}。` : `${found[1][0]}.`);
}

/** "12 x 3 + 4" or "15% of 80", worked out as at school. */
function sumIn(text: string): string | undefined {
  // The two languages put the numbers in opposite order: "15% of 80" has the share first, "80的15%"
  // has it last. No match leaves the names undefined.
  const [, share, whole] = /([\d.]+) ?% of ([\d.]+)/i.exec(text) ?? [];
  const [, chineseWhole, chineseShare] = /([\d.]+)的([\d.]+)%/.exec(text) ?? [];
  const percent = share ?? chineseShare;
  // 15 × 80 / 100 is "12.0000" after toFixed, and the unary plus turns that into 12. A share of
  // "0" is a non-empty string, so it passes the check.
  if (percent) return String(+((Number(percent) * Number(whole ?? chineseWhole)) / 100).toFixed(4));
  const signs: [RegExp, string][] = [
    [/\s*(plus|加上?)\s*/gi, "+"],
    [/\s*(minus|减去?)\s*/gi, "-"],
    [/\s*(times|multiplied by|乘以?|[x×*])\s*/gi, "*"],
    [/\s*(divided by|除以|[÷/])\s*/gi, "/"],
  ];
  // Thousands separators go first, so "1,200 plus 50" becomes "1200+50". A comma goes when a digit
  // stands before it and three digits follow. The words for signs then become the four plain
  // operators that the next pattern reads.
  const written = signs.reduce((sum, [sign, plain]) => sum.replace(sign, plain), text.replace(/(\d),(?=\d{3})/g, "$1"));
  // The sum has to open the message, apart from a phrase such as "what is". Bare text with + or *
  // counts as a sum, while bare - or / needs that phrase or an ending such as "?".
  const [, asked = "", sum, end = ""] =
    /^\s*(what(?:'s| is)|how much is|calculate|算一下)?\s*(\d[\d.]*(?:\s*[-+*/]\s*\d[\d.]*)+)\s*(=|\?|？|等于|是多少|得)?/i.exec(
      written,
    ) ?? [];
  // 10/12 and 2026-12-24 are dates.
  if (!sum || (!asked && !end && !/[+*]/.test(sum))) return undefined;
  // Cuts before each plus or minus and keeps the sign with its term, so that products are worked
  // out before sums: "10-4/2" gives "10" and "-4/2", then 10 + (-2) = 8. The sum starts with a
  // digit, so there is at least one match.
  const terms = sum.replace(/\s/g, "").match(/[-+]?[^-+]+/g)!;
  const total = terms.reduce((result, term) => {
    const [first, ...factors] = term.match(/[*/]?[-+]?[\d.]+/g)!;
    // Works from left to right: 12/4*3 is 3 * 3 = 9. The first factor carries the term's sign.
    const value = factors.reduce(
      (product, factor) => (factor[0] === "*" ? product * Number(factor.slice(1)) : product / Number(factor.slice(1))),
      Number(first),
    );
    return result + value;
  }, 0);
  // Division by zero gives no answer instead of "Infinity". Rounding to four places also hides
  // binary remainders: 0.1 + 0.2 gives 0.3.
  return Number.isFinite(total) ? String(Math.round(total * 10_000) / 10_000) : undefined;
}

/** Node's own dates will do here. A zone that they don't know counts as UTC. */
function inZone(now: Date, timeZone: string, locale: string, options: Intl.DateTimeFormatOptions): string {
  // `timeZone` comes last so that the options can't replace it. With h23, midnight is written as
  // 00, not 24.
  const write = (zone: string) =>
    // eslint-disable-next-line no-restricted-properties -- The server runs on no phone.
    new Intl.DateTimeFormat(locale, { hourCycle: "h23", ...options, timeZone: zone }).format(now);
  try {
    return write(timeZone);
  } catch {
    // An unknown zone throws a RangeError above. An invalid date would throw here again and reach
    // the caller.
    return write("UTC");
  }
}

function timeFor(text: string, zh: boolean, now: Date, timeZone: string): string | undefined {
  const asksTime = /what('?s| is) the time|what time is it|现在(是)?几点|^几点/i.test(text);
  const asksDay =
    /what day is|what('?s| is) (the|today'?s) date|今天(是)?(星期几|周几|礼拜几|几号|几月几|多少号)/i.test(text);
  if (!asksTime && !asksDay) return undefined;
  const tell = (options: Intl.DateTimeFormatOptions) => inZone(now, timeZone, zh ? "zh-CN" : "en-GB", options);
  if (asksTime) {
    // "what time is it in New York now?" gives "new_york", the form in which zone names end.
    const city = /\bin ([a-z ]+?)( now)?\??$/i.exec(text)?.[1]?.replace(/ /g, "_").toLowerCase();
    // The slash makes the whole last part match: "york" doesn't find America/New_York. Without a
    // city the search is for "/undefined", which finds nothing, and the user's own zone is used
    // below.
    const zone = Intl.supportedValuesOf("timeZone").find((name) => name.toLowerCase().endsWith(`/${city}`));
    if (zone)
      return `It's ${inZone(now, zone, "en-GB", { hour: "2-digit", minute: "2-digit" })} in ${zone.split("/").at(-1)!.replaceAll("_", " ")}.`;
    const time = tell({ hour: "2-digit", minute: "2-digit" });
    return zh ? `你那边现在 ${time}。` : `It's ${time} where you are.`;
  }
  const day = tell({ weekday: "long", day: "numeric", month: "long" });
  return zh ? `今天是${day}。` : `It's ${day}.`;
}

/** An answer that can be looked up or worked out, if the text asks for one. */
export function factFor(text: string, zh: boolean, now: Date, timeZone: string): string | undefined {
  // Each step returns undefined to pass the question on. A sum that comes to "0" is still an
  // answer, here and in the caller's truthiness check, because it is a string.
  return (
    timeFor(text, zh, now, timeZone) ??
    sumIn(text) ??
    capitalFor(text, zh) ??
    known.find(([question]) => question.test(text))?.[1][zh ? 1 : 0]
  );
}

/** The two things to choose from in a question such as "Tea or coffee?". */
export function choiceIn(text: string, zh: boolean): [string, string] | undefined {
  // An option may begin after punctuation, so "Which is better, tea or coffee?" gives "tea" and
  // "coffee" without the opening clause.
  const options = zh
    ? /(?:^|[，,。：: ])([^，,。：: ]+?)还是([^，,。？?]+?)(?:呢|啊|呀|好|比较好)*[？?]?$/u.exec(text)
    : /(?:^|[,:;.]\s*)([^,:;.?]+?),? or ([^,:;.?]+)\?*$/i.exec(text);
  if (!options || (zh ? !/[？?呢好啊呀]$/.test(text) : !text.trim().endsWith("?") && !/^(should|which)/i.test(text))) {
    return undefined;
  }
  const before = zh
    ? /^(?:(?:那|所以|你说|你觉得|你喜欢|你|我|我们|今天|今晚|晚上|中午|明天|周末|到底|应该|该|要|想|是|吃|喝|去|选|买|看|穿)+)/
    : /^.*\b(?:should (?:i|we)|shall (?:i|we)|do you (?:like|prefer|want)|would you rather|which is better|better|prefer|choose)\b\s*/i;
  // In English a verb is dropped when something follows it: "have tea" becomes "tea", but in "eat
  // or drink?" both words stay.
  const verbs = zh
    ? /^(?:去|吃|喝|选|买|看|穿|是)(?=.)/
    : /^(?:(?:have|eat|wear|buy|take|get|order|watch|drink|go for)\s+)+/i;
  const [one, other] = options.slice(1, 3).map((option) => option.trim().replace(before, "").replace(verbs, "").trim());
  // Long options are clauses, not names. "Are you coming or not?" fails on "not", and an option
  // that was stripped to nothing fails, too. Spreading the string counts characters, not UTF-16
  // units.
  const isName = (option?: string) =>
    Boolean(option) &&
    (zh ? [...option!].length <= 8 : option!.split(/\s+/).length <= 4) &&
    !/^(not|no|不|what)$/i.test(option!);
  return isName(one) && isName(other) ? [one!, other!] : undefined;
}
