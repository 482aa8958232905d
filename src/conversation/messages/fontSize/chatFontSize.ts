import { secureStorage } from "@/platform/secureStorage";
import { chatFontSizeLevels, type ChatFontSizeLevel } from "../markdown/fontSize";

const KEY = "ostrel_app_chat_font_size";

export async function loadChatFontSizeLevel(): Promise<ChatFontSizeLevel> {
  const stored = await secureStorage.get(KEY);
  return chatFontSizeLevels.find((level) => level === stored) ?? "standard";
}

export const saveChatFontSizeLevel = (level: ChatFontSizeLevel) => secureStorage.set(KEY, level);
