import { expect, it } from 'vitest';
import { isNew, previewOf } from './announcements';

const words = (length: number) => 'word '.repeat(40).slice(0, length);

it.each([
  ['<p>Tea&nbsp;&amp;\n biscuits</p><p>at &lt;four&gt;</p>', 'Tea & biscuits at <four>'],
  ['x'.repeat(140), 'x'.repeat(140)],
  ['x'.repeat(141), `${'x'.repeat(140)}…`],
  [`${words(149)}`, `${words(139)}…`],
  [`${'x'.repeat(84)} ${'y'.repeat(60)}`, `${'x'.repeat(84)} ${'y'.repeat(55)}…`],
  [`${'x'.repeat(85)} ${'y'.repeat(60)}`, `${'x'.repeat(85)}…`],
  [`${'x'.repeat(130)}, - ${'y'.repeat(20)}`, `${'x'.repeat(130)}…`],
])('%s begins with %s', (html, preview) => {
  expect(previewOf(html)).toBe(preview);
});

it.each([
  ['2026-03-09 11:00:01', true],
  ['2026-03-09 11:00:00', false],
  ['2026-03-09T12:00:01+01:00', true],
  ['', false],
  ['lately', false],
])('an announcement of %j is new: %s', (created_at, expected) => {
  const announcement = { id: 1, title: '', description: '', time_ago: '', created_at };
  expect(isNew(announcement, Date.parse('2026-03-12T11:00:00Z'))).toBe(expected);
});
