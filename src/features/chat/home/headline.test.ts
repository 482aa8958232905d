/*
 * Checks that a headline breaks only after a full-width comma that follows some text, and only
 * beyond 12 characters.
 */
import { breakHeadline } from "./headline";

// The emoji row has 13 UTF-16 units but 11 characters, so it stays whole.
test.each([
  ["周念，今天想聊点什么？", "周念，今天想聊点什么？"],
  ["欧阳念念，今天想聊点什么？", "欧阳念念，\n今天想聊点什么？"],
  ["😀😀，今天想聊点什么？", "😀😀，今天想聊点什么？"],
  ["What's on your mind, Maximilian?", "What's on your mind, Maximilian?"],
  ["，今天到底想聊一点什么呢？", "，今天到底想聊一点什么呢？"],
])("%s", (text, broken) => expect(breakHeadline(text)).toBe(broken));
