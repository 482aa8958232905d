export const language = {
  // Each language carries its own name, so that nobody is lost in a foreign one.
  english: ["English", "English"],
  simplifiedChinese: ["简体中文", "简体中文"],
  system: ["跟随系统", "System"],
};
