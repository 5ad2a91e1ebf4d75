import { expect, it } from 'vitest';
import { codeLanguageLabel, detectCodeLanguage } from './code-languages';
import { looksLikeMarkdown } from './paste';

it.each([
  ['[1, 2]', 'json'],
  ['{ const a = 1 }', 'javascript'],
  ['<div class="a">', 'html'],
  ['cd /tmp\nls', 'bash'],
  ['  def load(self):', 'python'],
  ['SELECT name\nFROM gauges', 'sql'],
  ['const name: string = read()', 'typescript'],
  ['items.map(item=>item.id)', 'javascript'],
  ['name = "weir"\n[gauge]', 'toml'],
  ['name: weir\ndepth: 2', 'yaml'],
  ['name: weir; x', undefined],
  ['@@ -1 +1 @@\n- old', 'diff'],
  ['Just words', undefined],
])('takes %j for %s', (code, language) => expect(detectCodeLanguage(code)).toBe(language));

it('calls a language without a row by its id', () => {
  expect(['csharp', 'lua', null].map(codeLanguageLabel)).toEqual(['C#', 'LUA', '']);
});

it.each([
  ['# Title', true],
  ['text\n  - item', true],
  ['| a | b |', true],
  ['see `x`', true],
  ['[a](b)', true],
  ['2 * 3 * 4', false],
  ['#tag and 1.5', false],
])('%j looks like Markdown: %s', (text, isMarkdown) => expect(looksLikeMarkdown(text)).toBe(isMarkdown));
