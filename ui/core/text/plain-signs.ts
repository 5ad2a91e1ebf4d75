/**
 * What people write in a chat can hold signs that would format it: "a*b*c" as it stands is italic to a reader. In front of
 * such a sign stands one that nobody sees and that says: this is text. While a message is parsed, characters that no text
 * holds stand for the signs, and for the blanks that indent a line.
 */

const TEXT_FOLLOWS = '\u2060';
const SIGNS = ` \t*_~\`[#>+-.${TEXT_FOLLOWS}`;
const FIRST = 0xfdd0;

const standIn = (sign: string): string => String.fromCharCode(FIRST + SIGNS.indexOf(sign));

const MEANT_AS_TEXT = new RegExp(`${TEXT_FOLLOWS}([*_~\`[#>+.${TEXT_FOLLOWS}-])`, 'g');
const STAND_INS = /[\uFDD0-\uFDDC]/g;

/** Parts two marks that would be read as one. */
export const GAP = TEXT_FOLLOWS.repeat(2);

/** A sign as its writer means it. */
export const asText = (sign: string): string => TEXT_FOLLOWS + sign;

export const holdsPlainSigns = (text: string): boolean => text.includes(TEXT_FOLLOWS);

/** A text for every other place than a parsed message. */
export const withoutMarksOfText = (text: string): string => text.replaceAll(TEXT_FOLLOWS, '');

/** Hides from the parser what is text. */
export const hideSigns = (text: string): string => text.replace(MEANT_AS_TEXT, (_, sign) => standIn(sign));

/** Hides the blanks at the start of each line. */
export const hideIndents = (text: string): string =>
  text.replace(/^[ \t]+/gm, (blanks) => [...blanks].map(standIn).join(''));

/** What was hidden, as it is read. */
export const shown = (text: string): string =>
  withoutMarksOfText(text.replace(STAND_INS, (character) => SIGNS[character.charCodeAt(0) - FIRST] ?? ''));
