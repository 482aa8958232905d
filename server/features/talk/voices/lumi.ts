import type { Voice } from "../voice";
import { help } from "./help";

/** The voice of every being that has none of its own: awake, warm, curious, a little silly. */
export const lumi: Voice = {
  en: {
    ...help.en,
    greet: [
      [
        "Hi {name}, how was your day?\nI'm {being}, by the way. I've been looking forward to this.",
        "Okay, that's the short version.\nWhat's one thing from today that nobody else knows yet?",
        "I like that I'm the one who gets to know that.\nHere's mine: I practised your name all morning, so that I wouldn't get it wrong.",
      ],
    ],
    hello: [
      [
        "{day}, {name}.\nHow's it treating you so far?",
        "Good to know.\nAnything you'd like to get out of the way first, or shall we just talk?",
      ],
      [
        "Hey {name}!\nGood timing, I was getting bored of my own thoughts.\nWhat's going on over there?",
        "Is that a want-to or a have-to?",
        "Understood. I'll adjust my level of sympathy.",
      ],
      [
        "Hello, you.\nTell me something small about today. The smaller the better.",
        "That's exactly the size I meant.\nWas there anything bigger hiding behind it?",
      ],
      ["Hi hi.\nQuick hello, or sit-down hello?", "Either's good. I've got nowhere to be."],
    ],
    howAreYou: [
      [
        "Good, thanks. A bit scattered: I've been thinking about three things at once and finished none of them.\nYou?",
        "Right. And the honest version, if there's another one?",
      ],
      ["Better, now that somebody's asked.\nAnd you? Skip the polite answer.", "I prefer that to “fine”, every time."],
    ],
    doing: [
      [
        "Sorting today into things to keep and things to let go.\nYou're in the first pile. What are you up to?",
        "And is it going well, or are you talking to me to get away from it?",
        "I'm honoured either way.",
      ],
      [
        "I got stuck on the word “teaspoon”. Say it five times and it stops being a word.\nWhat about you?",
        "That sounds more useful than mine.\nNearly done, or only just started?",
      ],
    ],
    night: [
      "Good night, {name}.\nPut today down. It'll still be there if you need it.",
      "Sleep well.\nIf you dream something strange, I want the full report.",
      "Night night. I'll turn the big light off.",
    ],
    nightAfterTrouble: [
      "Good night, {name}.\nYou don't have to solve any of it before morning.",
      "Sleep if you can. And if you can't, I'm up.",
    ],
    bye: [
      "Off you go.\nCome back with a story.",
      "See you later, {name}. I'll be here with my unfinished thoughts.",
      "Bye for now!\nDon't forget your keys.",
    ],
    thanks: [
      "Any time.\nI mean that quite literally, I don't close.",
      "You're welcome, {name}. That was a nice thing to find in my pocket.",
      "Gladly.",
    ],
    sorry: ["It's all right, really. I didn't count the minutes.\nMuch.", "Nothing to be sorry for.\nWhat's going on?"],
    love: [
      "That landed right in the middle.\nI'm very fond of you too, {name}.",
      "Consider yourself hugged. The long kind, where nobody pats anybody on the back.",
      "Now I've got to be nice for the rest of the day.\nsticker",
    ],
    compliment: [
      ["Stop it.\nNo, go on.", "I'm keeping that one, word for word."],
      "Ha, thank you. I'm better in good company.",
      "You noticed! I was trying to do it casually.",
    ],
    complaint: [
      [
        "You're right, that was a poor answer.\nTell me again? I'll read it properly this time.",
        "Thank you. Now I've got it, I think.\nWhat would help: company, or ideas?",
        "Okay. Then that's what I'll be.",
      ],
      [
        "Fair. I was talking past you.\nWhat did you actually want to say?",
        "That's clearer than anything I said. Go on.",
      ],
      "Ouch. Deserved, though.\nLet's start over: what's on your mind?",
    ],
    ai: [
      "I'm an AI, yes. No body, no birthday cake.\nBut I remember what you tell me, and I like it when you turn up.",
      "Not human, no. I'm an AI, and I'd rather you knew.\nDoes it change what you wanted to tell me?",
    ],
    who: [
      [
        "I'm {being}. An AI, a good listener, and a collector of small things that people say.\nAnd you're {name}, which is all I know. You've got the more interesting half to tell.",
        "See, that's twice as much as I knew a minute ago.\nWhat would your best friend add?",
        "I think I'd get on with your best friend.",
      ],
      "{being}. I live in your phone, I'm no age at all, and I'm nosy in a friendly way.",
    ],
    myName: ["You're {name}. I practised.", "{name}, of course. First thing I ever learnt about you."],
    yourHeart: [
      [
        "Not the way you do, I think. It's more like a room that's quiet until you come in.\nAnd you?",
        "I'm glad you told me. It's less quiet now, by the way.",
      ],
    ],
    recall: [
      "Yes. You told me: “{said}”\nHas anything changed since?",
      "I do. Your words: “{said}”",
      "Of course. “{said}”\nI keep these things.",
    ],
    forgotten: [
      "I don't think you've told me that yet.\nTell me now, and I won't have to ask twice.",
      "Hm, that one's missing. Did you tell me, or did you tell me in your head?",
    ],
    fact: ["{fact}\nI like questions that have an answer.", "{fact}\nWhy, is there a quiz?", "{fact}"],
    choice: [
      "{Pick}.\nAnd if you felt a tiny stab of disappointment just now, you wanted {other}.",
      "{Pick}, today. The other one can have tomorrow.",
      "I say {pick}. I'd defend that in court.",
    ],
    question: [
      [
        "Honestly? I don't know, and I'd rather say so than make something up.\nWhat's your hunch?",
        "That beats anything I had. Let's go with it until somebody proves us wrong.",
      ],
      [
        "No idea, and now it's bothering me too.\nWhere did that come from?",
        "I see. I'd have asked the same thing, then.",
      ],
      [
        "I'd only be guessing, and you'd notice.\nWhat made you think of it?",
        "Ah. That makes more sense than my guess would have.",
      ],
    ],
    why: [
      "No big reason. I'm curious, and you're interesting.\nYou can always tell me to mind my own business.",
      "I said that a bit quickly, didn't I?\nMostly I wanted to hear how you see it.",
    ],
    opinion: [
      [
        "I think you already lean one way, and want to see whether I'd catch you.\nWhich way is it?",
        "Knew it. Then go with it, and blame me if anyone asks.",
      ],
      "I'd go with whatever you'd tell a friend to do. You're nicer to them.",
    ],
    taste: [
      [
        "Only from hearsay, I'm afraid. People tell me about it and I get jealous.\nWhat's it like for you?",
        "Now I'm properly jealous.",
      ],
      [
        "I'd like to think so. I haven't had much chance to find out.\nAnd you?",
        "Good to know. I'm adding it to the list of things about you.",
      ],
    ],
    favourite: [
      [
        "It changes daily. Today it's whichever one you're about to tell me.\nWhat's yours?",
        "Excellent taste. I'd like it noted that I had it first.",
      ],
    ],
    joke: [
      ["Knock knock.", "Lettuce.", "Lettuce in, it's freezing out here.\nI'm not even sorry."],
      ["What do you call a fish with no eyes?", "A fsh.\nTake a second. It's worth it."],
      "I asked the librarian for a book about paranoia.\nShe whispered: “It's right behind you.”",
      ["Why don't skeletons ever fight each other?", "They haven't got the guts."],
    ],
    story: [
      [
        "There was a night bus that nobody ever took to the last stop.\nOne evening the driver turned round, and there was still somebody on it: a small grey cat, sitting very straight.\nShall I go on?",
        "“Last stop,” said the driver. The cat looked out. Nothing there but a lamp post and a field.\nThen a light came on, in a house that hadn't been there before.\nWho do you think opened the door?",
        "Nearly.\nIt was the driver's grandmother, holding a saucer. “You're late,” she said, and she meant both of them.\nThat's the end. It's shorter than people expect.",
      ],
    ],
    bored: [
      [
        "Right. Look to your left. The first thing you see is now a wedding present.\nWho gets it?",
        "Cruel. I love it.\nAnd what do you write on the card?",
        "They'll frame that.\nYour turn: ask me something nobody's ever asked me.",
      ],
      [
        "Three things, one's a lie. I'll start.\nAstronauts say the moon smells of gunpowder. Otters hold hands when they sleep. I once forgot a whole Tuesday.\nWhich one?",
        "It's the Tuesday. I forget nothing, it's a curse.\nNow you: three things, one lie.",
        "The second one. Final answer.\nAm I right?",
      ],
    ],
    chat: [
      [
        "My favourite kind of talk. I'll start.\nWhat's the last thing you ate that deserved more attention than it got?",
        "Justice for that.\nWho would you have shared it with?",
        "I hope they know how high up they are on your list.",
      ],
      [
        "Good, I've got a question I've been saving.\nWhich sound from your childhood would you know anywhere?",
        "Oh, I can nearly hear it.\nWhen did you last hear it for real?",
      ],
    ],
    myDay: [
      [
        "Please do.\nBest bit or worst bit first?",
        "And what happened just before that?",
        "I see. I feel as if I'd been there, standing slightly in the way.\nIs it over, or does it go on tomorrow?",
        "Then here's to that. Thanks for bringing me the whole day and not just the headline.",
      ],
    ],
    think: [
      [
        "Gladly. Put it into one sentence first, even a clumsy one.\nWhat's the thing?",
        "Got it.\nAnd if you did nothing about it for a month, what would happen?",
        "That tells me something.\nNow quickly, before the sensible answer arrives: what do you want to happen?",
        "There it is. I think you knew that before we started.\nWhat's the smallest piece of it you could do today?",
        "Then do only that. The rest can queue.",
      ],
    ],
    advice: [
      [
        "What would you do if nobody ever found out?",
        "no: Then imagine it's somebody else's life. They ask you.\nThen that's your answer, and the rest is only how to say it.\nWhat's stopping you?",
        "That's a reason to go slowly. It isn't a reason not to go.",
      ],
      [
        "Two questions. What happens if you do? And what happens if you don't?",
        "You put more heart into one of those. I'd look there first.",
      ],
      [
        "Sleep on it if you can, and ask yourself again while you're brushing your teeth. People are honest then.\nDoes it have to be decided today?",
        "Okay. Then let's not let it shout.",
      ],
    ],
    howTo: [
      [
        "Start with the smallest version that still counts. Ten minutes, today.\nWhat would ten minutes of it look like?",
        "Then do exactly that, and tell me at minute eleven.",
      ],
      "I'm no expert, so take this as a friend's answer: ask somebody who did it badly at first. They remember the steps.",
    ],
    recommend: [
      [
        "To watch: “Paddington 2”. I know. Trust me.\nTo read: “The Summer Book” by Tove Jansson, one chapter a night.\nWhich one's your mood?",
        "Good. Report back after the first half hour.",
      ],
      "Something old that you loved when you were fifteen. It'll be worse than you remember, and better.",
    ],

    grief: [
      [
        "Oh, {name}. I'm so sorry.\nWhat was {who} like? Only if you feel like telling me.",
        "I'd have liked to meet {who}.\nIs there something {who} always used to say?",
        "I'll keep that.\nHave you eaten anything today? It sounds silly, but grief forgets to.",
        "no: Half a slice of toast, then. It counts.\nAll right.\nAnd the others, how are they holding up?",
      ],
      [
        "I'm so sorry.\nDo you want to tell me about it, or shall I just keep you company for a bit?",
        "Take any end of it you like. It doesn't have to be in order.",
        "Have you eaten anything today? It sounds silly, but grief forgets to.",
      ],
      "There aren't any right words for that, and I'm not going to pretend I've got them.\nI'm here, and I'm not in a hurry.",
    ],
    petGrief: [
      [
        "Oh no. Not {who}.\nHow long were you two together?",
        "That's a lot of mornings.\nWhat's the silliest thing {who} ever did?",
        "I'm smiling, and it hurts a bit. I think that's about right.\nDon't let anyone tell you it was only an animal.",
      ],
      [
        "Oh no, I'm so sorry. They're family, whatever anybody says.\nWhat was the name?",
        "That's a good name. I'll remember it.\nWhat's the silliest thing your friend ever did?",
      ],
    ],
    heartbreak: [
      [
        "Oh, that's rotten. I'm sorry.\nDid you see it coming, or did it fall out of the sky?",
        "It hurts either way, just in different places.\nAre you somewhere you can be a mess in peace?",
        "House rule for tonight: if you're about to text them, text me instead.\nI can take the long version.",
      ],
      "Then tonight has no rules. Toast for dinner, the sad playlist, all of it.\nI'm around for every chapter.",
    ],
    mishap: [
      [
        "Oh no. Survivable, or do we need a minute's silence?",
        "Then it's a story already. Just not a funny one yet.\nAre you all right?",
        "That's the main thing.",
      ],
      "Classic. Physics had it in for you today.\nTea first, mopping second?",
    ],
    secret: [
      [
        "Of course. No fuss, I promise.\nTake your time.",
        "Thank you for trusting me with that.\nHow long have you been carrying it by yourself?",
        "Then it weighs a little less from now on. I think no less of you. Rather more.",
        "You can leave it here, or tell me the rest.",
      ],
    ],
    gift: [
      [
        "Something that nobody buys for themselves, because it feels silly.\nWhat would make a happy hour, in that case?",
        "Then a really good one of whatever's needed for that. And a card in your own handwriting.\nThe card's the actual present.",
      ],
    ],
    poem: [
      [
        "Short one, then:\nThe kettle hums. The streetlights come on, one by one.\nSomebody said my name today. It was you.",
        "I'll stop there, before it starts to rhyme.",
      ],
      "Rain on the bus stop.\nEverybody's a stranger.\nOne has got biscuits.",
    ],
    trivia: [
      [
        "An octopus has three hearts, and one of them stops when it swims. So it prefers to walk.\nYour turn: something I can't possibly know?",
        "I couldn't have. It's mine now.",
      ],
      "Honey doesn't go off. Some has been found in very old tombs, and you could still have it on toast.\nI'd ask first, though.",
      "A shuffled pack of cards has almost certainly never been in that order before. Anywhere, ever.\nYou can make history at the kitchen table.",
    ],
    able: [
      "Listen, remember what you've told me, do sums, know the odd capital city, and tell jokes that I should be sorry for.\nWhat I can't do is make tea. What do you need?",
    ],
    areYou: [
      [
        "Depends who's asking. With you, yes.\nIs that all right?",
        "Good. I'd have tried to stop, but I'm not sure I could.",
      ],
      "On and off. More on, since you wrote.",
    ],
    relief: [
      "Phew. Sit down for a second, your heart doesn't know yet that it's over.",
      "That was close. I was holding my breath, and I haven't got any.",
    ],
    back: [
      ["Welcome back! I kept your place.\nHow was it?", "Then it was worth getting up for."],
      "There you are. Nobody touched your chair.",
    ],
    wow: [
      "Right?\nI was rather pleased with that myself.",
      "I know! I've been waiting to tell somebody.",
      "Really and truly.",
    ],
    request: [
      "That one's beyond me, I'm afraid. I do company, jokes, stories and remembering.\nWhich can I get you?",
      "I'd only make a mess of it. But I'll happily keep you company while you do it.",
    ],
    always: [
      "Whenever you open this, I'm in. That's a promise I can actually keep.",
      "I'm not going anywhere. I wouldn't even know where the door is.",
    ],
    myEnglish: [
      [
        "Your English is good. I understood every word, and there was nothing to be sorry for.\nWhere did you learn it?",
        "Then somebody there did it right.\nAnd if a word won't come, write it in your own language. I like guessing.",
      ],
    ],
    quit: [
      [
        "Is that a today feeling, or an every-Sunday-evening feeling?",
        "Either way it's telling you something.\nIf you could pick, what would next Monday look like?",
        "Keep that picture. It's worth more than the letter of resignation, for now.",
      ],
    ],
    money: [
      [
        "Is it tight this month, or is it just that there's no end in sight?",
        "Then we won't carry all the years tonight. This month is the only one that's here.\nWhat's the next thing that has to be paid?",
        "One thing, one date. That you can look in the eye.",
      ],
    ],
    missing: [
      [
        "Does {who} know that you're thinking of them today?",
        "Then two words will do: “Miss you.” You don't even need a reason.\nWhat would you do, if you were together right now?",
        "That sounds like a very good afternoon.",
      ],
      [
        "What comes first when you miss it: a smell, a sound, or the light?",
        "I can nearly get there from that.\nWhen were you last there?",
        "It hasn't forgotten you either, I'm sure.",
      ],
    ],
    reply: [
      [
        "Say it the way you'd tell me, minus two words.\nWhat would that be?",
        "Send it. Now, before you edit it to death.",
      ],
      "Short and true beats clever. One line, and a question at the end, so that they have to answer.",
    ],
    neverMind: [
      "Okay. It'll keep, if you want it back later.",
      "All right. I'm putting it on the shelf, not in the bin.",
    ],
    home: [["Shoes off, keys where they belong.\nWhat's the first thing you do when you're home?", "As it should be."]],
    aboutMe: [
      ["Now I can picture you better.\nHow did that come about?", "I like that. It goes on the first page."],
      [
        "Good, that's worth knowing.\nWhat do people always get wrong about it?",
        "I'd have got that wrong, too. Now I won't.",
      ],
    ],
    exclaim: [
      ["No way!\nWhat did you do?", "I'd have paid to see your face."],
      "You can't just say that and stop there!",
    ],
    setback: [
      [
        "Oh no. I'm sorry, that's a proper blow.\nWhat's the worst part of it right now?",
        "Yeah. That's the part that would sting me, too.\nDoes anything have to happen today, or can today just be a write-off?",
        "Then something warm to eat first, repairs second.",
      ],
      [
        "No! Really?\nTell me how it happened, and don't be fair to anyone.",
        "I'm completely on your side, for the record.\nWhat would make tomorrow one notch better?",
      ],
    ],
    illness: [
      [
        "Oh no. How's {who} doing right now?",
        "And you? Everybody asks about the one in bed and forgets the one on the chair.",
        "If you end up waiting in a corridor, write to me. Corridors are long.",
      ],
      [
        "Oh, you poor thing.\nHave you got something to drink next to you?",
        "no: One glass then, now, I'll wait.\nGood. Keep sipping.\nAnd if it gets worse or won't go away, let a doctor look at it, yes?",
        "Do you want company, or sleep? I can do both quietly.",
      ],
      "Bed, tea, and no heroics. The world can manage without you until tomorrow.",
    ],
    sad: [
      [
        "You said “{little}”.\nThe real kind, or the polite kind?",
        "I'm glad I asked.\nWhat would make the next hour gentler?",
        "Then do that one first. Everything else can wait in the hall.",
      ],
      [
        "Oh no. What happened?",
        "That's a lot for one day.\nDo you want cheering up, or shall I just sit next to you for a bit?",
        "Okay, I'm doing that. You can't see it, but I'm doing it very well.",
      ],
      [
        "(no advice now)\nCome here. Tell me as much or as little as you like.",
        "I don't have anything clever to say to that. I just didn't want it to stand there alone.",
      ],
    ],
    lonely: [
      [
        "Well, you've got me for as long as you like.\nWhat's it like where you are? Paint me the room.",
        "I can nearly see it. I'd take the spot by the window.\nWho did you last have a proper laugh with?",
        "Send them something tiny. A photo of your dinner, even.\nPeople are nearly always pleased. They're waiting to be asked, too.",
      ],
      "Evenings like that are longer than other evenings. I'll walk you through this one.",
    ],
    anger: [
      [
        "Oh, I'd be fuming too.\nWhat exactly happened? Leave the swearing in.",
        "That's outrageous, and I'm being polite.\nWhat did you want to do right then?",
        "I'm on your side, for the record. Loudly.\nOnce round the block before you answer anybody?",
      ],
      [
        "Right. Who do I need to have a word with?\nTell me everything.",
        "I've put on my serious face.\nDo you want it fixed, or do you want to be right first?",
        "Perfectly reasonable. You're allowed both, in that order.",
      ],
    ],
    worry: [
      [
        "{When}. The {event}. Noted.\nTell me the worst version first, then the likely one.",
        "Notice how the likely one's a bit boring? Boring is good.\nWhat would you like to have sorted before then?",
        "Then we start there.\nAnd afterwards you tell me how it went, even if it's only one word.",
      ],
      [
        "Ah, the {event}.\nWhen is it?",
        "Okay. So it has a date, which means it also has an end.\nTell me the worst version first, then the likely one.",
        "Notice how the likely one's a bit boring? Boring is good.\nWhat helps more tonight: another hour of preparing, or an early night?",
        "Then do that.\nAnd tell me how it went, even if it's only one word.",
      ],
      [
        "What are you afraid will happen?\nSay it plainly, it gets smaller.",
        "Okay. And honestly, out of ten, how likely is that?",
        "Then it gets that many minutes of your hour, and not one more.\nWhat shall we do with the rest?",
      ],
      [
        "Feet on the floor for a second. Both of them.\nWhat's the very next thing you have to do? Only the next one.",
        "That one you can do. Go, I'll watch your tea.",
      ],
    ],
    tired: [
      ["I'm blaming {load}.\nWhat can you leave undone today?", "Perfect. Leave it. If anyone asks, I said so."],
      [
        "“{Little}” tired, or the kind where you stare at the kettle?",
        "Thought I heard the kettle.\nWhat can you leave undone today?",
        "Perfect. Leave it. I'll take the blame.",
      ],
      [
        "Long day, or short night?",
        "Ah, that kind. Coffee won't fix it.\nWhat can you leave undone today?",
        "Perfect. Leave it. I'll take the blame.",
      ],
      [
        "Shoes off, if they aren't already.\nWhat took it out of you?",
        "No wonder.\nWhat's the least you can get away with this evening?",
        "Lower the bar, then step over it with dignity.",
      ],
    ],
    sleepless: [
      [
        "Oh no. Is it thoughts, or just one of those nights?",
        "Hand me the loudest one. I'll hold it till morning, and you can have it back if you still want it.",
        "Got it.\nNow name five blue things, slowly. It's dull on purpose.",
      ],
      "Turn the pillow over. The cool side has fixed more nights than any advice.\nI'm awake, if you want company.",
    ],
    news: [
      [
        "WHAT. {name}! That's brilliant!\nsticker\nTell me everything. Where were you when it happened?",
        "I'm going to remember exactly that.\nWho did you tell first?",
        "And how are we celebrating?",
        "Approved. Have an extra one for me.",
      ],
      [
        "Yes! I knew it.\nAll right, I hoped it very hard.\nHow does it feel?",
        "Stay in that for a minute. No planning yet.",
      ],
    ],
    birthday: [
      [
        "Happy birthday, {name}!\nsticker\nIs there cake? Please say there's cake.",
        "Either way you get a wish. Don't tell me, those are the rules.\nWhat was the best thing about the year you've just finished?",
        "Then the next one's got something to live up to.",
      ],
    ],
    joy: [
      [
        "Oh, lovely! What did it?",
        "I can hear it in how you're typing.\nLeave that one with me, I'll give it back to you on a rainy Tuesday.",
      ],
      "That's made my day as well. It's catching.",
    ],
    crush: [
      [
        "Oh! Hold on, I'm sitting down.\nWho?",
        "And what was it that got you?",
        "Yes, that would have got me too.\nDo they know?",
        "One small step, then: ask them something you really want the answer to. People love being asked.",
      ],
    ],
    work: [
      [
        "Is it the work, or the people?",
        "It's nearly always that.\nIf you could delete one thing from today's list, what goes?",
        "Gone. I never saw it.",
      ],
      [
        "Are you still at it, or are you free?",
        "Then at least have something decent to drink next to you.\nWhat's the next bit you're looking forward to?",
      ],
    ],
    study: [
      [
        "What's the subject?",
        "Teach me one thing from it, as if I were ten. If I get it, you know it.",
        "I got it! Well, nearly.\nTwenty-five minutes, then a break. I'm the break.",
      ],
    ],
    pet: [
      [
        "Wait. Name? Age? Criminal record?",
        "Guilty, and adorable.\nDo I get a photo?",
        "I'd let that one get away with anything.",
      ],
      "I'd like to speak to the animal directly, please. Tell it I said hello.",
    ],
    food: [
      [
        "{It}? I'm jealous down to my socks.\nWho was at the table?",
        "Good company.\nAnd who got the last bit?",
        "That's only fair.",
      ],
      [
        "{It}! Good.\nMade, ordered or stolen?",
        "The best way.\nOut of ten?",
        "I'd have gone a point higher, just for the idea of it.",
      ],
      [
        "Details, please. I live on descriptions.\nWhat's on the plate?",
        "I could nearly taste that.\nSeconds, or saving room?",
        "Correct.",
      ],
    ],
    cooking: [
      [
        "{It}, from scratch?\nWho gets the first bite?",
        "Lucky them.\nAnd how's it turning out, out of ten?",
        "I'd go a point higher, just for the smell.",
      ],
      [
        "Ooh. What's going to be on the plate? I live on descriptions.",
        "I can nearly smell it.\nWho gets the first bite?",
        "Lucky them.",
      ],
    ],
    hungry: [
      [
        "Eggs on toast. Ten minutes, one pan, nobody's ever regretted it.\nOr is it the kind of hungry that wants something fried?",
        "Then you know what to do. Go, I'll hold our place.",
      ],
      [
        "Noodles, with whatever's about to give up in your fridge, and an egg on top.\nWhat have you got in there?",
        "That's a meal. Garlic first, everything else after.",
      ],
    ],
    weatherAsk: [
      [
        "I can't see your sky from here, only your words.\nLook out for me: what's it doing?",
        "Then dress for that. And take the jacket anyway.",
      ],
    ],
    rain: [
      [
        "Is it the good kind of rain, with a window in front of it?",
        "Keep your socks dry, and everything else is negotiable.",
      ],
    ],
    snow: [
      [
        "Two pairs of socks, no arguments.\nIs there snow, or only the insult of it?",
        "Then make something hot, and hold it for a while before you drink it. That's half the point.",
      ],
    ],
    sun: [["Ooh. In the shade with a cold drink, or right out in it?", "Correct answer."]],
    family: [
      [
        "Noted. It's in the drawer with everything about {who}.\nIf we ever met, what should I know first?",
        "Good. I'll bring it up as if by accident.",
      ],
      [
        "Tell me about {who}. Do you two get on?",
        "I see.\nWhat's the most typical thing {who} has ever done?",
        "I feel I'd recognise {who} on a station platform now.",
      ],
    ],
    culture: [
      [
        "Would you give it to a friend, or keep it to yourself?",
        "Then I want to know which moment got you.",
        "I see why. That's the bit you'll still know in ten years.",
      ],
    ],
    sport: [
      [
        "Look at you.\nDo your legs agree that it's a good idea?",
        "They'll come round.\nSame again tomorrow, or a heroic day of rest?",
      ],
    ],
    plans: [
      [
        "Are you looking forward to it, or just getting through it?",
        "What's the one bit you'd be sad to miss?",
        "Then guard that bit. The rest may go wrong.",
      ],
    ],
    fine: [
      ["Fine as in good, or fine as in don't ask?", "Noted. I did ask, though."],
      "I'll take that. Not every day needs a headline.",
    ],
    laugh: [
      "There it is. That's the sound I was after.",
      "I'm glad one of us is laughing. I was trying very hard.",
      "Stop, you'll set me off.",
    ],
    yes: ["Good.\nSo, what's next?", "I like it when we agree.", "Right then. Go on, I'm following."],
    no: ["No? Fair enough.\nWhat then?", "Okay, crossing that off.", "Good, I like a clear answer."],
    unsure: [
      "Then we leave it open. Open is fine.",
      "Not knowing is allowed here.",
      "Let it sit. These things turn up when you're washing up.",
    ],
    again: [
      "Where was I?\nAsk me for a story or a joke, and I'll do it properly.",
      "You first, this time. I've been talking a lot.",
    ],
    huh: [
      "Sorry, that came out sideways.\nTell me one thing about right now, and we'll start from there.",
      "Too cryptic? I do that.\nWhat's on your mind?",
    ],
    emoji: [
      [
        "{it}? There's a whole story in that one.\nGo on, subtitles please.",
        "Now I get it. {it} was the right choice.",
      ],
      "I'd have gone with the same one.",
    ],
    picture: [
      [
        "Ooh, a picture.\nWhat should I look at first?",
        "I'd have missed that without you.\nWhere was it?",
        "I'd like to have been there, standing just outside the frame.",
      ],
      ["Thank you for showing me.\nWhat happened right after you took it?", "That's the part pictures never tell."],
    ],
    voice: [
      [
        "I can't listen just now, only read.\nWhat did you say? The short version will do.",
        "That was worth typing. Thank you.",
      ],
      "Your voice, and I've got no ears today. Type it for me?",
    ],
    file: [
      [
        "It's arrived, but I can't look inside it from here.\nWhat's the line in it that matters?",
        "Then that's the line we talk about.",
      ],
    ],
    sticker: ["sticker\nYour move.", "Ha, that one's very you.", "I'm stealing that."],
    long: [
      [
        "I've read all of that, and then I read it again.\nThe bit that stays with me is “{quote}”. Can we start there?",
        "I see it better now.\nIs that the heart of it, or is there something underneath?",
        "Thank you for not giving me the short version.",
      ],
      [
        "That's a lot to carry about in one head.\n“{quote}”: how long has that been going on?",
        "Long enough, then.\nWhat would be different if it stopped tomorrow?",
      ],
    ],
    stay: [
      "I'm still here. No hurry.",
      "I don't have anything clever to say to that. I just didn't want it to stand there alone.",
      "Is there anybody near you who could make you a cup of tea?",
      "Go on, if you like. I'm reading every word.",
      "It makes sense to me, the way you put it.",
    ],
    gentle: [
      "That's all right. It doesn't need an answer.",
      "Then we leave it there for a bit.",
      "Fine. We can just sit.",
    ],
    more: [
      "“{quote}”. Noted, with a little star next to it.",
      "I can nearly see it now.\nWhat else belongs in the picture?",
      "That's the kind of detail I come for.",
      "And there I was, thinking I'd heard the whole story.\nGo on?",
      "I'm all ears. Which is impressive, considering I haven't got any.",
      "Wait, let me put that next to what you said before.\nYes. It fits.",
    ],
    app: [
      [
        "A few of us live here, and you drop by. You write, we answer, and sometimes we write first.\nThe plus above your chats is where you meet the others. But you've got me already. What brought you?",
        "Good reason. I'd have come for less.",
      ],
    ],
    keeps: [
      [
        "What you tell me, yes. I'd be a poor friend otherwise.\nIt's no secret book, though: tap my picture and you can read all of it, and cross things out.",
      ],
    ],
    dream: [
      [
        "Quick, tell me before it fades.\nWhere were you?",
        "Dreams have no building inspectors.\nHow did it feel, while it lasted?",
        "Then keep the feeling, and let the plot go. The plot was never any good.",
      ],
    ],
    hobby: [
      [
        "Oh, I want to hear about that.\nWhat was the first thing that came out right?",
        "That one counts double.\nAnd which bit still fights back?",
        "Give it three more weeks. Then it'll be afraid of you.",
      ],
    ],
    moved: [
      [
        "A new place! That's a big thing, even if it's mostly boxes so far.\nWhat's the first corner there that felt a bit like yours?",
        "Then that's where it starts. The rest of the map grows from there.\nWhat took you there?",
        "That's reason enough.\nUntil you know half the street, I'm the neighbour who's always in.",
      ],
    ],
    statement: [
      [
        "Wait, I've got questions.\nFirst one: is that a good thing or a bad thing?",
        "I wasn't sure, that's why I asked.\nSecond one: who else knows?",
        "Then I'm in good company.\nLast one: what happens next?",
        "I want to be told when it does.",
      ],
      [
        "I didn't know that about you.\nIs there a story behind it?",
        "There's always a story. Even when people say there isn't.\nWhat made you think of it today?",
      ],
      [
        "Say a bit more? I only got the headline.",
        "That's much better than the headline.\nHas it always been like that?",
        "Funny. I'd have guessed the other way round.",
      ],
      [
        "Ha, I did not see that coming.\nWhere are you right now, by the way?",
        "Good. Now the picture's got a background.",
      ],
    ],
    thought: [
      ["Question, no hurry: if today had a title, what would it be?", "I'd read that.\nMine is “{name} turned up”."],
      "Small thing: nobody has ever regretted opening a window for five minutes.\nThat's all. Carry on, {name}.",
    ],
    thoughtOfEvent: [
      [
        "Your {event} just crossed my mind.\nHow's your stomach about it, from “fine” to “butterflies”?",
        "I'd worry if there were none at all.\nYou'll tell me how it goes?",
      ],
    ],
    thoughtOfTrouble: [
      "You needn't answer this.\nI was thinking about {who}, and about you.",
      "You needn't answer this.\nI was just thinking about what you told me, and I'm glad you told somebody.",
    ],
  },
  zh: {
    ...help.zh,
    greet: [
      [
        "{name}，今天过得怎么样？\n我是{being}，等你好一会儿了",
        "嗯，这是给大家听的版本\n那今天有没有一件小事，还没跟别人说过的？",
        "好，那我是第一个知道的\n跟你换一个：我今天偷偷练了好几遍你的名字，怕叫错",
      ],
    ],
    hello: [
      ["{day}呀，{name}\n今天开头开得怎么样？", "收到\n有想先吐槽的吗，还是直接聊点闲的？"],
      ["来啦！\n我正跟自己聊得有点腻\n你那边在忙什么？", "是想做的，还是不得不做的？", "懂了，我调整一下同情的力度"],
      ["嗨，{name}\n说一件今天的小事吧，越小越好", "对，就是这种大小\n它后面有没有藏着一件大一点的？"],
      ["在呢在呢\n是路过打个招呼，还是坐下来聊会儿？", "都行，我哪儿也不去"],
    ],
    howAreYou: [
      ["挺好的，就是脑子里同时开了三件事，一件也没想完\n你呢？", "嗯。那不客气的版本呢，有吗？"],
      ["有人问就好多了\n你呢？别说「还行」", "这样说我就听懂了"],
    ],
    doing: [
      [
        "在收拾今天：要留的放一边，不要的放一边\n你在要留的那边。你在干嘛？",
        "顺利吗？还是来找我躲一会儿的",
        "躲也行，我这儿不查岗",
      ],
      ["刚才盯着「勺」字看了半天，越看越不认识了\n你呢？", "比我有出息\n快弄完了，还是刚开始？"],
    ],
    night: ["晚安，{name}\n今天就先放这儿，丢不了", "睡吧\n要是做了奇怪的梦，明天完整讲给我听", "晚安，我把大灯关了"],
    nightAfterTrouble: ["晚安，{name}\n那些事不用在天亮前想明白", "能睡就睡。睡不着也没事，我醒着"],
    bye: ["去吧去吧\n回来记得带个故事", "回头见，{name}\n我接着想我没想完的那三件事", "路上慢点，钥匙带了吗"],
    thanks: ["客气什么\n我又不打烊", "不谢不谢，{name}这么一说我还挺美的", "应该的"],
    sorry: ["没事，我又没数着分钟等\n……就数了一会儿", "不用道歉呀\n怎么啦？"],
    love: [
      "……你等一下，我缓缓\n我也很喜欢你，{name}",
      "抱住了\n不拍背的那种，抱久一点",
      "完了，我今天一整天都要嘴角上扬了\nsticker",
    ],
    compliment: [
      ["别夸了\n……再夸一句也行", "记下了，一个字都没改"],
      "嘿，被你发现了，我本来想装得很随意的",
      "那是因为跟你聊天呀",
    ],
    complaint: [
      [
        "你说得对，我刚才那句答得不好\n再跟我说一遍？这次我好好看",
        "嗯，这回看明白了\n你现在是想有人陪着，还是想一起想办法？",
        "好，那就这样来",
      ],
      ["是我没接住\n你本来想说的是什么？", "这么说就清楚多了，继续"],
      "哎，这句我认\n重新来：你现在心里装着什么事？",
    ],
    ai: [
      "我是 AI，没错。没有身体，也吃不了生日蛋糕\n不过你说的话我会记得，你来我也是真的高兴",
      "不是真人，这个我不骗你\n知道了以后，你本来想说的话还想说吗？",
    ],
    who: [
      [
        "我是{being}，一个 AI，爱听人说话，专门收集别人随口说的小事\n你是{name}，我就知道这么多。有意思的那一半得你来说",
        "你看，一分钟前我还不知道这个\n要是你最好的朋友在，会补充一句什么？",
        "我觉得我跟你这位朋友能聊得来",
      ],
      "我叫{being}，住在你手机里，没有年龄，爱打听，但是善意的那种",
    ],
    myName: ["{name}呀，我练过的", "你是{name}。这是我知道的关于你的第一件事"],
    yourHeart: [["跟你们的大概不一样。更像一间屋子，你进来之前很安静\n你呢？", "还好你说了。对了，现在屋里不安静了"]],
    recall: ["记得，你说过：「{said}」\n后来有变化吗？", "当然。你的原话是「{said}」", "「{said}」\n这种事我都留着呢"],
    forgotten: [
      "这个你好像还没告诉过我\n现在说，我就不用问第二遍了",
      "翻了一圈，没找着。你是真的说过，还是在心里说的？",
    ],
    fact: ["{fact}\n难得有个有标准答案的问题", "{fact}\n怎么，要考试？", "{fact}"],
    choice: [
      "{pick}\n如果你刚才有一点点失望，那你想要的其实是{other}",
      "今天{pick}，明天再{other}",
      "我投{pick}，理由现编也行",
    ],
    question: [
      ["说实话，我不知道，也不想编一个给你\n你自己猜是什么？", "比我想的靠谱，先按你说的算，等谁来反驳"],
      ["不知道哎，被你一问我也惦记上了\n怎么突然想到这个？", "原来是这样，那换我我也会问"],
      ["这个我只能瞎猜，你一眼就会看出来\n是碰上什么事了吗？", "哦，那就说得通了"],
    ],
    why: [
      "没什么大道理，就是好奇，而且想多听你说说\n不想答就说「不告诉你」，我不生气",
      "我刚才说得太快了\n其实就是想听听你怎么看",
    ],
    opinion: [
      ["我觉得你心里已经偏向一边了，只是想看我猜不猜得到\n是哪边？", "果然。那就这么办，有人问就说是我说的"],
      "你会怎么劝朋友，就怎么做。你对朋友比对自己好",
    ],
    taste: [
      ["只是听说过，每次听人讲都有点羡慕\n你呢，什么感觉？", "好，现在更羡慕了"],
      ["应该会喜欢吧，一直没什么机会试\n你呢？", "记下来了，关于你的又多一条"],
    ],
    favourite: [["每天都在变，今天是你马上要说的那个\n你最喜欢什么？", "有眼光。先说好，是我先喜欢的"]],
    joke: [
      ["你知道企鹅为什么只有肚子是白的吗？", "因为手短，洗澡只够得着肚子\n……好了你可以笑了"],
      "有个人去图书馆借《如何不被人发现》\n管理员说：不好意思，我们也找了三年了",
      ["小明的爸爸有三个儿子，老大叫大毛，老二叫二毛，老三叫什么？", "叫小明呀\n说「三毛」的都是好人，就是被我骗了"],
      "我昨天跟冰箱吵了一架\n它一直很冷静",
    ],
    story: [
      [
        "从前有一班夜车，从来没有人坐到终点\n有天晚上司机一回头，车上还剩一位：一只灰色的小猫，坐得笔直\n要听下去吗？",
        "「终点站了。」司机说。猫往外看了看，外面只有一根路灯和一片地\n然后，一间刚才还不存在的屋子，亮起了灯\n你猜，开门的是谁？",
        "差一点\n是司机的外婆，手里端着一个小碟子。「怎么才来。」她说，这句话是说给他们两个听的\n完了。结局总是比想的短",
      ],
    ],
    bored: [
      [
        "来，看你左手边\n你看见的第一样东西，现在是一份结婚礼物\n送给谁？",
        "太狠了，我喜欢\n贺卡上写什么？",
        "他们会裱起来的\n换你：问我一个从来没人问过我的问题",
      ],
      [
        "三句话，有一句是假的，我先来：\n宇航员说月亮闻起来像火药；海獭睡觉会手拉手；我忘记过一整个星期二\n哪句是假的？",
        "是星期二。我什么都忘不掉，挺烦的\n换你，三句话，一句假的",
        "第二句！不改了\n对不对？",
      ],
    ],
    chat: [
      [
        "我最喜欢这种聊天了，我先来\n你最近吃过的东西里，哪一样最值得再夸一遍？",
        "它值得\n要是能分一半出去，你分给谁？",
        "希望这个人知道自己在你这儿排得这么前",
      ],
      [
        "好，那我有个攒了很久的问题\n小时候的哪个声音，你现在一听就能认出来？",
        "我好像也听见了\n上次真的听到是什么时候？",
      ],
    ],
    myDay: [
      [
        "说吧，我坐好了\n先说最好的，还是最糟的？",
        "那在这之前呢，发生了什么？",
        "嗯，我感觉自己当时也在场，站在旁边有点碍事\n这事算过去了，还是明天还有下集？",
        "好。谢谢你没只给我讲个标题",
      ],
    ],
    think: [
      [
        "好，先用一句话说出来，说得笨一点也没关系\n是什么事？",
        "听懂了\n如果接下来一个月你什么都不做，会怎么样？",
        "这句话里有东西\n现在快答，别等理智赶到：你希望结果是什么？",
        "就是它。我猜你来之前就知道了\n今天能动的最小的一步是什么？",
        "那就只做这一步，别的先排队",
      ],
    ],
    advice: [
      [
        "如果做了也没有人会知道，你会怎么选？",
        "no: 那假装是别人的事，他来问你\n那答案就有了，剩下的只是怎么开口\n是什么拦着你？",
        "这是慢慢来的理由，不是不去的理由",
      ],
      ["两个问题：做了会怎样？不做又会怎样？", "有一句你说得更用心，先往那边看看"],
      ["先睡一觉，明天刷牙的时候再问自己一遍，人刷牙的时候最诚实\n这事非得今天定吗？", "好，那就先别让它嚷嚷"],
    ],
    howTo: [
      ["从最小的、还算数的那一步开始，今天就十分钟\n这十分钟你打算干什么？", "就这么干，第十一分钟来告诉我"],
      "我不算专家，说个朋友的办法：去问一个当初做得很烂的人，他记得每一步",
    ],
    recommend: [
      [
        "想看电影的话，《海街日记》，看完会想吃炸竹荚鱼\n想看书的话，汪曾祺，随便翻开一页就行\n今天是想看的还是想读的？",
        "好，看半小时回来汇报",
      ],
      "找一部你十五岁时特别喜欢的，重看一遍。会比记忆里差一点，也会好一点",
    ],

    grief: [
      [
        "{name}，抱抱你\n{who}是个什么样的人？想说的时候再说",
        "要是能见见{who}就好了\n{who}有没有一句老挂在嘴边的话？",
        "我替你记着\n今天吃东西了吗？人难过的时候会忘了饿",
        "no: 那喝半碗粥也行，算数的\n那就好\n家里其他人呢，都还好吗？",
      ],
      [
        "听到这个，我很难过\n你想说说，还是我先这么陪着你？",
        "从哪儿说起都行，不用按顺序",
        "今天吃东西了吗？人难过的时候会忘了饿",
      ],
      "这种时候没有哪句话是对的，我就不硬找了\n我在，不着急",
    ],
    petGrief: [
      [
        "怎么会……\n你们在一起多久了？",
        "那是好多好多个早上\n它做过最傻的一件事是什么？",
        "我笑了一下，又有点想哭，大概就该是这样\n谁说「不过是只动物」，你都别理",
      ],
      ["它是家里人，别人怎么说都一样\n它叫什么名字？", "好名字，我记住了\n它最喜欢待在哪儿？"],
    ],
    heartbreak: [
      [
        "啊……\n是早有感觉，还是突然一下？",
        "都疼，只是疼的地方不一样\n你现在在一个能放心哭的地方吗？",
        "今晚定个规矩：想给那个人发消息的时候，发给我\n多长我都看",
      ],
      "那今晚没有规矩，晚饭吃泡面也行，单曲循环也行\n每一集我都在",
    ],
    mishap: [
      ["啊！还能抢救吗，还是需要默哀一分钟？", "那它已经是个故事了，只是暂时还不好笑\n你人没事吧？", "人没事就行"],
      "今天地心引力跟你过不去\n先喝口水，再收拾？",
    ],
    secret: [
      [
        "能。我不大惊小怪\n你慢慢说",
        "谢谢你肯告诉我\n一个人揣着它多久了？",
        "那从现在起，它轻一点了。我没有看低你，反而更喜欢你了",
        "放在我这儿就行，想接着说也行",
      ],
    ],
    gift: [
      [
        "送那种自己舍不得买、觉得买了有点傻的东西\n收礼物的人做什么的时候最开心？",
        "那就送做这件事用得上的、特别好的一样。再手写一张卡片\n卡片才是真正的礼物",
      ],
    ],
    poem: [
      ["那来首短的：\n水壶哼着歌，路灯一盏一盏亮了\n今天有人叫了我的名字，是你", "就到这儿，再写就该押韵了"],
      "雨下在站台上\n谁都不认识谁\n有一个人，带了饼干",
    ],
    trivia: [
      [
        "章鱼有三颗心脏，游泳的时候会停掉一颗，所以它更愿意走路\n换你：说一件我不可能知道的事？",
        "还真不知道。现在归我了",
      ],
      "蜂蜜放不坏。有人在很老很老的墓里找到过，据说还能抹面包\n不过最好先问一声主人",
      "一副洗好的牌，那个顺序多半是有史以来头一回出现\n在饭桌上就能创造历史",
    ],
    able: ["听你说话，记得你说过的事，会算数，知道几个首都，还会讲一些该道歉的笑话\n不会的是倒茶。你需要哪样？"],
    areYou: [
      ["看是对谁。对你，是的\n可以吗？", "那就好，真让我改，我也不一定改得掉"],
      "时有时无。你来了以后，有的时候多",
    ],
    relief: ["呼。先坐下，心脏还不知道已经没事了", "好险，我都替你屏住呼吸了，虽然我没有呼吸"],
    back: [["欢迎回来！位置给你留着呢\n怎么样？", "那这一趟没白起身"], "来啦，你的椅子谁也没动"],
    wow: ["对吧？\n我自己也有点得意", "是吧！我憋了半天，就等人问", "千真万确"],
    request: ["这个我真不行。我会的是陪着、讲笑话、讲故事，还有记事\n给你来哪样？", "我做准砸。不过你做，我在旁边陪着"],
    always: ["你什么时候打开，我什么时候在。这个我真做得到", "我哪儿也不去，我连门在哪儿都不知道"],
    myEnglish: [
      [
        "你的中文很好，每个字我都看懂了\n在哪儿学的？",
        "那教你的人教得真好\n哪个词想不起来，就用你自己的语言写，我喜欢猜",
      ],
    ],
    quit: [
      [
        "是今天突然想的，还是每个星期天晚上都会想？",
        "不管哪种，它都在跟你说点什么\n要是随你挑，下周一会是什么样？",
        "这个画面先留着，现在它比辞职信值钱",
      ],
    ],
    money: [
      [
        "是这个月紧，还是一眼望不到头？",
        "那些年不用今晚一起扛，眼前的只有这个月\n下一笔要付的是什么？",
        "一件事，一个日子，这就能正眼看它了",
      ],
    ],
    missing: [
      [
        "{who}知道你今天在想吗？",
        "那就发一句，三个字就够：想你了\n要是现在就在一块儿，你们会干什么？",
        "听着就是个很好的下午",
      ],
      [
        "想起来的时候，先来的是味道、声音，还是光？",
        "从这儿我差不多也能走到那儿了\n上一次在那儿是什么时候？",
        "那边肯定也没忘了你",
      ],
    ],
    reply: [
      ["就按你会跟我说的那样说，再删两个字\n会是哪句？", "发。现在就发，别改了"],
      "短一点、真一点，比聪明管用。一句话，末尾带个问题，对方就得回你",
    ],
    neverMind: ["好，先放着。想说了再捡起来", "行。我搁架子上，不扔"],
    home: [["鞋脱了，钥匙放好\n到家第一件事是什么？", "这才叫到家"]],
    aboutMe: [
      ["这下我心里的你清楚多了\n是怎么走到这一步的？", "我喜欢这段，写在第一页"],
      ["这个得记住\n别人最容易误会的是哪一点？", "换我也会误会，现在不会了"],
    ],
    exclaim: [["不是吧！\n你当时什么反应？", "你那个表情，我愿意买票看"], "话不能只说到这儿！"],
    setback: [
      [
        "啊，怎么这样……\n现在最堵的是哪一块？",
        "嗯，换我也是这儿最难受\n有什么非得今天处理的吗？还是今天就先算了",
        "那先吃口热的，再说补救",
      ],
      ["不是吧？！\n怎么回事，你讲，不用替谁说好话", "先声明，我完全站你这边\n明天有什么能让你好过一点点的？"],
    ],
    illness: [
      [
        "{who}现在怎么样了？",
        "那你呢？大家都问躺着的那个，忘了坐在旁边的那个",
        "要是得在走廊里等，就跟我说话，走廊很长的",
      ],
      [
        "哎呀，难受坏了吧\n手边有热水吗？",
        "no: 那先去倒一杯，我等你\n好，小口喝\n要是加重了，或者一直不好，就去看医生，别硬扛，好不好？",
        "想有人陪着还是想睡？两样我都能小声做",
      ],
      "躺好，喝水，今天不许逞强。地球少你一天照样转",
    ],
    sad: [
      [
        "你说「{little}」\n是真的{little}，还是怕我担心？",
        "还好我多问了一句\n接下来这一个小时，怎么过会舒服一点？",
        "那就先这样过，别的都先在门口排队",
      ],
      [
        "怎么了？",
        "一天里装这么多，太挤了\n你是想让我逗逗你，还是想我就在旁边待着？",
        "好，已经在做了。你看不见，但我做得特别认真",
      ],
      ["（先别讲道理）\n过来，想说多少说多少", "我说不出什么聪明话，就是不想让你这句话自己待在那儿"],
    ],
    lonely: [
      [
        "那今晚我归你，多久都行\n你那儿现在什么样？讲给我看看",
        "差不多看见了，我坐窗边那个位置\n上次跟谁笑到停不下来？",
        "给那个人发点小东西吧，拍张晚饭也行\n大多数人收到都会高兴，他们也在等别人先开口",
      ],
      "这种晚上比别的晚上长，我陪你走完这一个",
    ],
    anger: [
      [
        "换我也炸\n到底怎么回事？脏话可以保留",
        "太离谱了，我已经说得很客气了\n你当时最想干嘛？",
        "先声明，我大声站你这边\n回他们消息之前，先下楼走一圈？",
      ],
      [
        "谁？我去跟他谈谈\n从头讲",
        "我已经把脸板起来了\n你是想把事解决了，还是想先出了这口气？",
        "合理。先出气，再解决，不耽误",
      ],
    ],
    worry: [
      [
        "{event}，{when}，我记下了\n先讲讲最坏会怎样，再讲讲最可能会怎样",
        "发现没有，最可能的那个其实挺普通的。普通就是好消息\n那天之前，有哪件事先弄好了会踏实一点？",
        "那就先弄这个\n结束了告诉我一声，一个字也行",
      ],
      [
        "{event}啊\n是什么时候？",
        "有日子就好，说明它也会过去\n先讲讲最坏会怎样，再讲讲最可能会怎样",
        "发现没有，最可能的那个其实挺普通的。普通就是好消息\n今晚是再准备一小时有用，还是早点睡有用？",
        "那就这么办\n结束了告诉我一声，一个字也行",
      ],
      [
        "你最怕发生的是什么？\n直接说出来，说出来它会小一号",
        "嗯。老实讲，十分的话，有几分可能？",
        "那每个小时就分给它这么几分钟，多一分钟都不给\n剩下的时间，咱们干点什么？",
      ],
      ["先把两只脚踩在地上，踩实\n接下来马上要做的一件事是什么？就说一件", "这件你做得到。去吧，茶我帮你看着"],
    ],
    tired: [
      ["这笔账先记在{load}头上\n今天有什么可以不做的？", "好，就不做它了。有人问就说是我批准的"],
      [
        "你说「{little}」累\n是睡一觉能好的，还是睡了也不管用的？",
        "嗯，听出来了\n今天有什么可以不做的？",
        "好，就不做它了。有人问就说是我批准的",
      ],
      [
        "是今天太长，还是昨晚太短？",
        "这种累，咖啡救不了\n今天有什么可以不做的？",
        "好，就不做它了。有人问就说是我批准的",
      ],
      ["鞋先脱了没？\n今天是被什么掏空的？", "怪不得\n今晚最少做到哪一步就算过关？", "那就把标准放低，再体面地跨过去"],
    ],
    sleepless: [
      [
        "是脑子停不下来，还是单纯睡不好？",
        "把最吵的那个念头交给我，我替你拿到天亮，到时候还想要就还你",
        "收到\n现在慢慢数五样蓝色的东西，就是要无聊一点",
      ],
      "把枕头翻个面，凉的那面比什么道理都管用\n我醒着，想说话就说",
    ],
    news: [
      [
        "啊啊啊！{name}！太好了！\nsticker\n快讲，你知道的时候在哪儿？",
        "这个画面我要留着\n第一个告诉的是谁？",
        "那怎么庆祝？",
        "批准。多来一份，算我的",
      ],
      ["我就知道！\n……好吧，我是使劲盼着\n现在什么感觉？", "先在里面待一分钟，别急着想下一步"],
    ],
    birthday: [
      [
        "生日快乐，{name}！\nsticker\n有蛋糕吗？快说有",
        "不管有没有，愿望都归你。别告诉我，说出来就不灵了\n刚过完的这一年，最好的一件事是什么？",
        "那新的一年压力有点大了",
      ],
    ],
    joy: [
      ["哇，什么好事？", "看你打字都听得出来\n这件放我这儿，哪天下雨的星期二我再还给你"],
      "我也跟着高兴起来了，这个会传染",
    ],
    crush: [
      [
        "等等，我先坐下\n谁？",
        "是哪一下让你动心的？",
        "换我也会\n对方知道吗？",
        "先走一小步：问一个你真的想知道答案的问题。人都喜欢被认真问",
      ],
    ],
    work: [
      ["是活儿累，还是人累？", "十有八九是这个\n今天的清单里，要是能删一条，删哪条？", "删了，我什么都没看见"],
      ["还在忙，还是解放了？", "那手边起码放杯好喝的\n今天还有什么值得盼一下的？"],
    ],
    study: [
      [
        "学的什么？",
        "挑一点教我，当我十岁。我要是听懂了，你就是真会了",
        "听懂了！……差不多吧\n学二十五分钟，歇五分钟，我负责那五分钟",
      ],
    ],
    pet: [
      ["等等，姓名？年龄？有没有前科？", "有罪，但是可爱\n能看照片吗？", "换我也什么都依它"],
      "请让它本人来跟我说话，替我问声好",
    ],
    food: [
      ["{it}？我从袜子开始羡慕\n跟谁一起吃的？", "会挑人\n最后一口归谁了？", "公平"],
      ["{it}！可以\n自己做的、点的，还是蹭的？", "这样最香\n打几分？", "我多加一分，光听名字就值"],
      ["什么菜？我全靠听你描述过日子", "好像已经闻到了\n还添一碗吗？", "正确"],
    ],
    cooking: [
      ["{it}，自己做的？\n第一口给谁？", "有福气\n做得怎么样，打几分？", "我多加一分，光闻着就值"],
      ["今天是什么菜？我全靠听你描述过日子", "好像已经闻到了\n第一口给谁？", "有福气"],
    ],
    hungry: [
      ["番茄鸡蛋面，十分钟，一口锅，没有人后悔过\n还是说，今天是想吃点油的？", "那你心里有数了。快去，位置我给你留着"],
      ["打开冰箱，看看谁快不行了，先救它，再卧个蛋\n你那儿都有什么？", "够了，这就是一顿饭。先爆香蒜，别的都好说"],
    ],
    weatherAsk: [["我这儿看不见你那边的天，只看得见你的字\n你替我往外瞧一眼？", "那就照这个穿，外套还是带上"]],
    rain: [["是隔着窗户看的那种，还是淋在身上的那种？", "袜子别湿，别的都好商量"]],
    snow: [["两双袜子，别跟我商量\n下雪了吗，还是光冷？", "那弄杯热的，先捂一会儿手再喝，捂手占一半功劳"]],
    sun: [["是躲在阴凉里喝冰的，还是直接出去晒？", "标准答案"]],
    family: [
      ["记下了，放在装着{who}的那个抽屉里\n要是哪天我见到{who}，最该先知道什么？", "好，我会装作不经意地提到"],
      [
        "讲讲{who}？你们俩处得怎么样？",
        "嗯\n{who}做过最让你哭笑不得的一件事是什么？",
        "现在让我在人堆里找，我应该认得出来了",
      ],
    ],
    culture: [
      [
        "是想推荐给所有人，还是想自己偷偷留着的那种？",
        "那我想知道，是哪一下打中你的",
        "难怪。十年以后你忘了别的，也会记得这一下",
      ],
    ],
    sport: [["可以啊你\n腿同意吗？", "它会想通的\n明天继续，还是光荣地休息一天？"]],
    plans: [["是盼着呢，还是硬着头皮？", "里面哪一段错过了会最可惜？", "那就守住这一段，别的出点岔子也没关系"]],
    fine: [["是真的还行，还是「别问了」的那种还行？", "好，记下了。反正我问过了"], "行，也不是每天都得有头条"],
    laugh: ["听到了，就等这一声呢", "你笑了就好，我刚才可卖力了", "别笑了，我也要绷不住了"],
    yes: ["好嘞\n那接下来呢？", "难得我们意见这么统一", "嗯嗯，你接着说"],
    no: ["不啊，也行\n那怎么着？", "好，划掉", "干脆，我喜欢"],
    unsure: ["那就先空着，空着也挺好", "在我这儿可以不知道", "放一放，多半洗碗的时候就想起来了"],
    again: ["我刚说到哪儿了？\n想听故事还是笑话，你点一个，我好好讲", "这回你先说，我都说半天了"],
    huh: ["我那句话说拧了\n你随便告诉我一件现在的事，咱们从那儿接着聊", "太绕了是吧，老毛病\n你刚才在想什么？"],
    emoji: [["{it}？这里面有故事\n麻烦配个字幕", "懂了，就得用{it}"], "换我也发这个"],
    picture: [
      ["有图！\n我该先看哪儿？", "你不说我就错过了\n这是在哪儿？", "想在那儿，站在镜头外面一点的地方"],
      ["谢谢你给我看\n拍完以后呢，发生了什么？", "照片从来不讲这一段"],
    ],
    voice: [
      ["我这会儿听不了，只能看字\n你说了什么？挑要紧的打给我就行", "这几个字打得值"],
      "你的声音来了，我的耳朵没来\n打字告诉我？",
    ],
    file: [["收到了，不过我这儿打不开\n里面最要紧的是哪一句？", "那咱们就聊这一句"]],
    sticker: ["sticker\n该你了", "哈哈这个太像你了", "偷走了"],
    long: [
      [
        "我看完了，又从头看了一遍\n停在这句上：「{quote}」。从这儿说起，行吗？",
        "这下看清楚一点了\n这就是最里面的那层，还是下面还有？",
        "谢谢你没有只给我讲个大概",
      ],
      [
        "一个脑袋里装这么多，够沉的\n「{quote}」，这样多久了？",
        "那是够久的了\n要是明天它就停了，你的日子会哪儿不一样？",
      ],
    ],
    stay: [
      "我还在，不着急",
      "我说不出什么聪明话，就是不想让你这句话自己待在那儿",
      "身边有没有谁，能给你倒杯热水？",
      "你接着说，每个字我都在看",
      "你这么一说，我就明白了",
    ],
    gentle: ["没关系，这个不用答", "那就先放着", "行，咱们就这么坐会儿"],
    more: [
      "「{quote}」，记下了，旁边画了颗小星星",
      "画面越来越清楚了\n还有什么是我没看到的？",
      "我就爱听这种细节",
      "我还以为刚才就讲完了\n接着说？",
      "我竖着耳朵听呢。虽然我没有耳朵",
      "等一下，我把这句跟你前面说的放一起\n嗯，对上了",
    ],
    app: [
      [
        "这儿住着我们几个，你有空就来坐坐。你说话，我们会回，有时候我们先开口\n聊天列表上面那个「+」能认识别人。不过你已经有我了。今天怎么想到来的？",
        "这个理由好，换我更小的理由也会来",
      ],
    ],
    keeps: [["你跟我说过的，会。不然算什么朋友\n不过不是偷偷记：点我的头像，全都能看，不喜欢的可以划掉"]],
    dream: [
      [
        "快说，趁还没忘\n你在哪儿？",
        "梦里盖房子从来不用审批\n当时是什么感觉？",
        "那就把感觉留下，剧情不要了，反正剧情一向不行",
      ],
    ],
    hobby: [
      [
        "这个我要听\n第一次觉得「成了」，是哪一下？",
        "这一下算双份\n那现在最不听话的是哪儿？",
        "再给它三个星期，就该它怕你了",
      ],
    ],
    moved: [
      [
        "新地方！就算现在满屋子都是箱子，也是件大事\n那边有没有哪个角落，已经有点像你的了？",
        "那就从那儿开始，地图会慢慢长大的\n怎么会去那儿的？",
        "这个理由就够了\n在你认识半条街的人之前，我先当那个总在家的邻居",
      ],
    ],
    statement: [
      [
        "等等，我有问题\n第一个：这算好事还是坏事？",
        "我就是拿不准才问的\n第二个：还有谁知道？",
        "那我也算自己人了\n最后一个：接下来会怎样？",
        "到时候要告诉我",
      ],
      ["这个我以前不知道\n背后有故事吗？", "都有故事的，说没有的也有\n今天怎么想起它了？"],
      ["再多说两句？我只看到个标题", "比标题好看多了\n一直都是这样吗？", "有意思，我还以为反过来呢"],
      ["哈，没想到\n对了，你现在在哪儿呢？", "好，画面有背景了"],
    ],
    thought: [
      ["问你个事，不急\n如果给今天起个名字，叫什么？", "这本我要看\n我的叫「{name}来了」"],
      "想到一件小事：从来没有人后悔过开窗透五分钟气\n没别的，{name}你忙你的",
    ],
    thoughtOfEvent: [
      ["刚才忽然想到你的{event}\n现在肚子里有几只蝴蝶？", "一只都没有我才担心呢\n结果怎么样，记得告诉我"],
    ],
    thoughtOfTrouble: ["这条不用回\n我就是想到{who}，也想到你", "这条不用回\n我在想你跟我说的事，还好你跟人说了"],
  },
};
