/** Whether a message is nothing but emoji, which are drawn large. */
export const isEmojiOnlyText = (text: string): boolean =>
  /^(?:\s|\u200D|\uFE0F|\p{ExtPict}|\p{RI}|\p{EMod})+$/u.test(text) && text.trim() !== '';
