/** Whether whoever wrote the text is answered in Chinese. */
export const isChinese = (text: string) => /\p{Script=Han}/u.test(text);
