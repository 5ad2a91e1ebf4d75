const RIGHT_TO_LEFT = /[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}]/u;

/** Whether the first letter of a text belongs to a script that runs to the left: then all of it does. */
export const isRightToLeft = (text: string): boolean => RIGHT_TO_LEFT.test(/\p{L}/u.exec(text)?.[0] ?? '');

/** Whether it has to be put into the order of the eye before it is drawn. */
export const hasRightToLeft = (text: string): boolean => RIGHT_TO_LEFT.test(text);
