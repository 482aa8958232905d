/** The text sizes of chats, from small to large, with the factor by which each scales a font size. */
export const chatFontSizeScales = { small: 0.87, compact: 0.93, standard: 1, large: 1.13, extraLarge: 1.27 };

export type ChatFontSizeLevel = keyof typeof chatFontSizeScales;

export const chatFontSizeLevels = Object.keys(chatFontSizeScales) as ChatFontSizeLevel[];

export const scaleFontSize = (size: number, level: ChatFontSizeLevel) => Math.round(size * chatFontSizeScales[level]);
