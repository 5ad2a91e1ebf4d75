/*
 * Pins down how pasted plain text becomes Markdown without its lines running together. Each row
 * goes through a stubbed clipboard into pastedMarkdown, which first decides whether the text is
 * Markdown at all, then escapes numbers and signs, and parts lines by two blanks or an empty line
 * where needed.
 */
import { expect, it } from 'vitest';
import { pastedMarkdown } from './paste';

// Undefined is expected where nothing passes as Markdown. In the row with 7 and 12, 12 is neither
// 7 + 1 nor a new 1, so both numbers get a backslash, and the lines, no longer entries, are parted
// by two blanks.
it.each([
  ['one\ntwo `a`\n\nthree', 'one  \ntwo `a`\n\nthree'],
  ['- =(B2+C2)*(1+D2)*3 **(net)**:', '- =(B2+C2)\\*(1+D2)\\*3 **(net)**:'],
  ['- Tea\vat 3\u2028- Soup', '- Tea\n\nat 3\n\n- Soup'],
  ['- **a**\nb\n```\nc\nd\n```\ne', '- **a**\n\nb\n```\nc\nd\n```\ne'],
  ['Now:\n2. open\n   slowly\nIt blinks\n3. close', 'Now:\n\n2. open  \n   slowly\n\nIt blinks\n\n3. close'],
  ['> Rain?\n> Wind?\nNo.\n>> Sun?\n> Yes', '> Rain?  \n> Wind?\n\nNo.\n\n>> Sun?\n\n> Yes'],
  ['| a |\n| - |\n| b |\nOwen\n--\n**Office**', '| a |\n| - |\n| b |\n\nOwen\n\n--  \n**Office**'],
  ['Title\n---\n**a**\nb', 'Title\n---\n**a**  \nb'],
  ['7. May: radio\n12. May: boats', '7\\. May: radio  \n12\\. May: boats'],
  ['31. May: radio\n1. June: boats\n1. July: tea', '31\\. May: radio  \n1\\. June: boats  \n1\\. July: tea'],
  ['1. a\n   5. b\n1. c\n2. d\n\n1. e', '1. a\n\n   5. b\n1. c\n2. d\n\n1. e'],
  ['1. a\n    b\n    c\n2. d', '1. a  \n    b  \n    c\n\n2. d'],
  ['1. a\n2. b\n1) yes\n3) no', '1. a\n2. b\n\n1\\) yes  \n3\\) no'],
  ['> 1. a?\n> 3. b?\n- c\n  007. d', '> 1\\. a?  \n> 3\\. b?\n\n- c  \n  007\\. d'],
  ['- 水**高**了 `C:\\_a`, https://a.no/b*c*d', '- 水**高**了 `C:\\_a`, https://a.no/b*c*d'],
  ['- **\\\\office\\_new**, C:\\_a, b\\_c', '- **\\\\\\\\office\\\\\\_new**, C:\\\\\\_a, b\\_c'],
  [
    '- 2**8, 3**2\n- `2*3*4`, **a**\n__init__.py\n\n    2*3*4',
    '- 2\\*\\*8, 3\\*\\*2\n- `2*3*4`, **a**\n\n\\_\\_init__.py\n\n    2*3*4',
  ],
  ['* 2*3 *lamps*\n* ropes\n> * tea', '* 2\\*3 *lamps*\n* ropes\n\n> * tea'],
  ['+ near\n+ cheap\n- far', '\\+ near  \n\\+ cheap\n\n- far'],
  ['# 7 is broken\n> 20 kg\n> €2.50', '\\# 7 is broken  \n\\> 20 kg  \n\\> €2.50'],
  ['# 1. Load\n> We had\n> 20 kg', '# 1. Load\n\n> We had  \n> 20 kg'],
  ['+ 2 boats', undefined],
  ['* * * * * /bin/mail\n*/5 * * * * /bin/sync', undefined],
  ['SELECT * FROM a;\nSELECT * FROM b', undefined],
])('of the pasted %j the lines stay', (text, markdown) => {
  // The html has to be empty here: formatted html would make every result undefined.
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? text : '') } as DataTransfer;
  expect(pastedMarkdown(clipboard)).toBe(markdown);
});

// A single line behind words counts only by marks within it, and "3. May" has none. With a second
// line the starts of lines count again.
it.each([
  ['3. May', undefined],
  ['3. May\n4. June', '3. May\n4. June'],
])('behind words %j is pasted as %j', (text, markdown) => {
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? text : '') } as DataTransfer;
  expect(pastedMarkdown(clipboard, true)).toBe(markdown);
});
