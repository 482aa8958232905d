/** Where people's chats may come from. The choice only decides which guide they read. */
export const chatExportSources = [
  { name: "ChatGPT", icon: "message-square", guide: "import.exportGuide.chatgpt" },
  { name: "Claude", icon: "star", guide: "import.exportGuide.claude" },
  { name: "DeepSeek", icon: "cpu", guide: "import.exportGuide.deepseek" },
  { name: "Gemini", icon: "hexagon", guide: "import.exportGuide.gemini" },
  { name: "other", icon: "file-text", guide: "import.exportGuide.other" },
] as const;

export const exportGuideOf = (source: string) =>
  chatExportSources.find(({ name }) => name === source)?.guide ?? "import.exportGuide.other";
