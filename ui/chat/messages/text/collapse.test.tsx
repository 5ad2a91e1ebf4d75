/*
 * Checks how long messages are shortened and opened, through the component and through the two
 * helpers that it builds on. Lines are numbered, so a cut at the wrong place changes the text that
 * is compared.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CollapsibleMessageText } from './CollapsibleMessageText';
import { isCodeHeavy, trimCollapsedText } from './collapse';

const lines = (count: number, length = 1) =>
  Array.from({ length: count }, (_, n) => String(n).padStart(length, 'x')).join('\n');

const shown = () => screen.getByTestId('text').textContent;

const collapsible = (text: string) => (
  <CollapsibleMessageText text={text} render={(visible) => <p data-testid="text">{visible}</p>} />
);

test('a message of more than thirteen lines opens in steps and closes again', () => {
  // 30 lines of 50 characters and 29 breaks make 1529. The first 13 lines are 662, one step brings
  // 1462, and the second press shows the last 67.
  const text = lines(30, 50);
  render(collapsible(text));
  expect(shown()).toBe(lines(13, 50));
  fireEvent.click(screen.getByTitle('Show next 800 characters'));
  expect(shown()?.length).toBe(lines(13, 50).length + 800);
  fireEvent.click(screen.getByTitle(/Show next \d+ characters/));
  expect(shown()).toBe(text);
  fireEvent.click(screen.getByTitle('Collapse message'));
  expect(shown()).toBe(lines(13, 50));
});

// Thirteen lines are just within the limit, and length alone does not count. The fenced part is 57
// of 63 characters, far above the share of 0.6.
test.each([
  ['thirteen lines', lines(13)],
  ['one long line', 'x'.repeat(4000)],
  ['code', `Look:\n\`\`\`\n${lines(20)}\n\`\`\``],
  ['a table', `Look:\n${'| a | b |\n'.repeat(20)}`],
])('%s stay whole', (_, text) => {
  render(collapsible(text));
  expect(shown()).toBe(text);
  expect(screen.queryByRole('button')).toBeNull();
});

test('code that the end cuts through is left out', () => {
  expect(trimCollapsedText('a\n```\nb\n```\nc  ')).toBe('a\n```\nb\n```\nc');
  expect(trimCollapsedText('a\n```\nb')).toBe('a');
  expect(isCodeHeavy(`${'text '.repeat(20)}\`\`\`code\`\`\``)).toBe(false);
});
