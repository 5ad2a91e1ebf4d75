import { expect, it } from 'vitest';
import { pastedMarkdown } from './paste';

it.each([
  ['one\ntwo `a`\n\nthree', 'one  \ntwo `a`\n\nthree'],
  ['- **a**\nb\n```\nc\nd\n```\ne', '- **a**\nb\n```\nc\nd\n```\ne'],
  ['* * * * * /bin/mail\n*/5 * * * * /bin/sync', undefined],
  ['SELECT * FROM a;\nSELECT * FROM b', undefined],
])('of the pasted %j the lines stay', (text, markdown) => {
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? text : '') } as DataTransfer;
  expect(pastedMarkdown(clipboard)).toBe(markdown);
});

it.each([
  ['3. May', undefined],
  ['3. May\n4. June', '3. May\n4. June'],
])('behind words %j is pasted as %j', (text, markdown) => {
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? text : '') } as DataTransfer;
  expect(pastedMarkdown(clipboard, true)).toBe(markdown);
});
