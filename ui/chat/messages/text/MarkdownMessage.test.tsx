/*
 * Renders whole messages through MarkdownMessage and checks the resulting DOM: the markup of each
 * kind of block, mentions, links, tables and deeply nested marks. Most cases pass the text alone,
 * which takes the path of chat messages; codeFullWidth switches to the path of the assistant's
 * answers. Exact markup is compared through drawn, while the other tests look for roles, classes
 * or text.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { MarkdownMessage } from './MarkdownMessage';
import type { MarkdownView } from './markdown-views';

const OWEN = { id: 5, name: 'Owen Treharne' };

/** What a text is drawn as, without its classes. */
function drawn(text: string, view: MarkdownView = {}): string {
  // Each call renders into a container of its own, so one test can call this several times.
  const { container } = render(<MarkdownMessage text={text} {...view} />);
  // Only class and title go; start, value and href stay in the compared markup.
  return container.innerHTML.replace(/ (class|title)="[^"]*"/g, '');
}

// Puts back window.open, which the link tests replace with a spy.
afterEach(() => {
  vi.restoreAllMocks();
});

// Each row is a source text and its exact markup. Line breaks and blanks count: a plain text keeps
// its newline inside one paragraph, whereas a formatted one may get a br. For numbers, "1. a" and
// "1. b" count on as 1 and 2, but a differently spaced "1.  b" keeps its 1, and so do two entries
// of 1 behind 5 and 6.
test.each([
  ['two\n  lines  ', '<p>two\n  lines  </p>'],
  [
    '**bold** *it* ~~gone~~ ~kept~ `co de`',
    '<p><strong>bold</strong> <em>it</em> <s>gone</s> ~kept~ <code>co de</code></p>',
  ],
  ['2 * 3 * 4 and snake_case_name', '<p>2 * 3 * 4 and snake_case_name</p>'],
  ['60*40*20 cm, *not* m*o*re', '<p>60*40*20 cm, <em>not</em> m<em>o</em>re</p>'],
  // The blocks of a chat follow each other without empty lines, and an empty line is meant.
  ['# Head\nText\n---\nEnd', '<p>Head</p><p>Text</p><hr><p>End</p>'],
  ['> said\nanswer', '<blockquote><p>said</p></blockquote><p>answer</p>'],
  ['- one\n- two\nafter', '<ul><li>one</li><li>two</li></ul><p>after</p>'],
  ['**a**\n\n\nb', '<p><strong>a</strong></p><p>\n\n</p><p>b</p>'],
  ['3. three\n   - in it', '<ol start="3"><li value="3">three<ul><li>in it</li></ul></li></ol>'],
  ['1. a\n1. b', '<ol start="1"><li value="1">a</li><li value="2">b</li></ol>'],
  ['1. a\n1.  b', '<ol start="1"><li value="1">a</li><li value="1">b</li></ol>'],
  [
    '5. a\n6. b\n1. c\n1. d',
    '<ol start="5"><li value="5">a</li><li value="6">b</li><li value="1">c</li><li value="1">d</li></ol>',
  ],
  ['0. none', '<ol start="0"><li value="0">none</li></ol>'],
  ['a *b\n5. c* d', '<p>a *b</p><ol start="5"><li value="5">c* d</li></ol>'],
  // Whatever is typed can be read.
  [
    '<b>a</b> **b** <!-- c --> &copy; \\_(ツ)_/',
    '<p>&lt;b&gt;a&lt;/b&gt; <strong>b</strong> &lt;!-- c --&gt; &amp;copy; \\_(ツ)_/</p>',
  ],
  [
    '**a** <ines@tarn.com>',
    '<p><strong>a</strong> &lt;<a href="mailto:ines@tarn.com">ines@tarn.com</a>&gt;</p>',
  ],
  ['**a**\n[b]: c', '<p><strong>a</strong><br>[b]: c</p>'],
  ['**a** in C:\\temp\\\nb', '<p><strong>a</strong> in C:\\temp\\<br>b</p>'],
  [
    '**a** [](http://b.c) ![](http://d.e/f.png)',
    '<p><strong>a</strong> <a href="http://b.c">http://b.c</a> <a href="http://d.e/f.png">http://d.e/f.png</a></p>',
  ],
  ['**a**\n```not code', '<p><strong>a</strong></p><p>```not code</p>'],
  ['```\nshort\n```\n```\n \n```', '<p><code>short</code></p>'],
])('%j', (text, expected) => {
  expect(drawn(text)).toBe(expected);
});

test('the lines of a cell stand below each other', () => {
  // The invisible character U+2063 behind a blank parts the lines of a cell, since a real newline
  // would end the table row. Both the blank and the sign give way to a br.
  render(<MarkdownMessage text={'| Day |\n| --- |\n| 8:00 Tarn \u20639:00 Oak |'} />);
  expect(screen.getByRole('cell').innerHTML).toBe('8:00 Tarn<br>9:00 Oak');
});

test('a tick takes the place of a bullet, and none of a number, and is copied with its entry', () => {
  const { container } = render(<MarkdownMessage text={'- [x] a\n\n1. [x] b'} />);
  // The class list-none takes the bullet away, so just the ticked entry of the bulleted list may
  // carry it. Its text still holds "[x]", which is what a copy would take along.
  const unmarked = [...container.querySelectorAll('.list-none')];
  expect(unmarked.map((entry) => entry.textContent)).toEqual(['[x] a']);
});

test.each(['%', '- %', '1. %', '> %', '# %', '| x |\n| --- |\n| % |'])(
  'words stand in the order of their own script in %j',
  (text) => {
    // The class must sit on the element that directly holds the words, as getByText returns that
    // one, whether it is a paragraph, an entry, a quote, a heading or a cell.
    render(<MarkdownMessage text={text.replace('%', 'شاي 2 kg')} />);
    expect(screen.getByText('شاي 2 kg').className).toContain('[unicode-bidi:plaintext]');
  },
);

test.each(['> ', '>', '- ', '1. ', '> - ', '*a _b ', '[!['])(
  'marks that stand in each other by the thousand, as %j, take neither time nor words',
  (mark) => {
    // About 5000 characters of marks come before the word: "> " is repeated 2500 times, and for
    // "*a _b " the 5000 / 6 is cut down to 833. That mark alone also gets 800 closing pairs, so
    // that its openers have something to match.
    const text = `${mark.repeat(5000 / mark.length)}end${mark === '*a _b ' ? '_ x*'.repeat(800) : ''}`;
    const start = performance.now();
    const { container } = render(<MarkdownMessage text={text} />);
    // Wide enough for a slow machine, yet a parser whose work grows steeply with the nesting would
    // exceed it.
    expect(performance.now() - start).toBeLessThan(1000);
    expect(container.textContent).toContain('end');
    // Far fewer elements than marks: nesting has to stop at some depth, with the word still
    // readable.
    expect(container.querySelectorAll('*').length).toBeLessThan(200);
  },
);

// With codeFullWidth the empty line only separates the two paragraphs. In a chat message, further
// empty lines are kept as a paragraph of their own.
test('the assistant parts its paragraphs by empty lines, and writes a diagram before it can be drawn', () => {
  expect(drawn('One\n\nTwo', { codeFullWidth: true })).toBe('<div><p>One</p><p>Two</p></div>');
  // The fence is still open here, as in an answer that is being written, so the source shows as
  // text. The closing fence added below turns it into a diagram, whose first render is the
  // placeholder.
  const diagram = '```mermaid\nflowchart TD\n  A --> B\n';
  expect(drawn(diagram, { codeFullWidth: true })).toContain('A --&gt; B');
  expect(drawn(`${diagram}\`\`\``, { codeFullWidth: true })).toContain('Rendering diagram…');
});

test('code may begin and end on the lines of its fences', () => {
  render(<MarkdownMessage text={'```int x;\nint y;```\nafter'} />);
  // The code on the opening fence's line belongs to the block and isn't read as its language,
  // which is why the head falls back to "code".
  expect(screen.getByText(/x;/).closest('pre')?.textContent).toBe('int x;\nint y;');
  expect(screen.getByText('code')).toBeTruthy();
  expect(screen.getByText('after')).toBeTruthy();
});

test('mentions are drawn in every kind of text but in code and in links', () => {
  const onMentionClick = vi.fn();
  const text =
    '# @5\n- @5\n- **@5**\n\n| a |\n|--|\n| @5 |\n\n> @5\n\n`@5` [@5](tarn.com) https://tarn.com/@5';
  render(<MarkdownMessage text={text} groupMembers={[OWEN]} onMentionClick={onMentionClick} />);
  const mentions = screen.getAllByRole('button', { name: '@Owen Treharne' });
  expect(mentions.length).toBe(5);
  for (const mention of mentions) fireEvent.click(mention);
  // The id arrives as a string although the member has a number, and the missing avatar and email
  // arrive as empty strings.
  expect(onMentionClick).toHaveBeenCalledWith({ id: '5', name: 'Owen Treharne', avatar: '', email: '' });
});

test.each([
  ['plain www.tarn.com.', 'https://www.tarn.com'],
  ['**www.tarn.com**', 'https://www.tarn.com'],
  ['**Logs** at www.tarn.com/*.', 'https://www.tarn.com/*'],
  ['**a** owen@tarn.com', 'mailto:owen@tarn.com'],
  ['[a](tarn.com/b)', 'https://tarn.com/b'],
  ['[a](javascript:alert)', undefined],
])('the link in %j opens %s outside', (text, address) => {
  // Stands in for the browser's own function, so that nothing opens and the address can be read
  // from the calls.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const pressed = vi.fn();
  render(
    // biome-ignore lint/a11y: stands for a row that answers to a press
    <div onClick={pressed}>
      <MarkdownMessage text={text} />
    </div>,
  );
  // fireEvent.click returns false when a handler has called preventDefault, so this shows that the
  // page itself doesn't follow the link.
  expect(fireEvent.click(screen.getByRole('link'))).toBe(false);
  // Read right after the click, so the window must be opened without waiting. For the javascript
  // address the list has to be empty, though a link is still drawn.
  expect(open.mock.calls.map(([opened]) => opened)).toEqual(address ? [address] : []);
  // The row around the message would be pressed as well if the link let the event bubble.
  expect(pressed).not.toHaveBeenCalled();
});

test.each([
  [
    '[https://bank.test/login](https://evil.test)',
    'https://bank.test/login (evil.test)',
    'https://evil.test',
  ],
  ['[the **bank**](bank.test/login)', 'the bank', 'https://bank.test/login'],
  [
    'https://bank.test@evil.test/',
    'https://bank.test@evil.test/ (evil.test)',
    'https://bank.test@evil.test/',
  ],
])('the link %s tells where it leads', (text, words, target) => {
  // A host is added in brackets when the words look like an address elsewhere; "the bank" names
  // none and stays bare. In the last case everything before the "@" is user information, so the
  // real host is evil.test. The title gives the target each time.
  render(<MarkdownMessage text={text} />);
  const link = screen.getByRole('link');
  expect([link.textContent, link.title]).toEqual([words, target]);
});

test('a line of code is no link', () => {
  // The "*go*" makes the text count as Markdown, so that "[0](event)" really passes the link rules
  // and isn't merely left alone as plain text.
  const { container } = render(<MarkdownMessage text="handlers[0](event), then *go*" />);
  expect(container.textContent).toBe('handlers[0](event), then go');
});

test.each([' as agreed?', '\nas agreed?', '\n\nas agreed?'])('behind a table %j stands below it', (words) => {
  const { container } = render(<MarkdownMessage text={`| a | b |\n| --- | --- |\n| 1 | 2 |${words}`} />);
  // Exactly the four cells: words behind the last "|", or on the line below it, must not become
  // another cell or row.
  expect(container.querySelector('table')?.textContent).toBe('ab12');
  expect(container.textContent.replace(/\s+/g, ' ')).toMatch(/^ab12 ?as agreed\?$/);
});

test('a table keeps short cells on one line and the alignment of its columns', () => {
  // The first cell holds about 30 characters and may wrap, while "12.40 m" must not break. The
  // "--:" of the second column sets it to the right.
  render(<MarkdownMessage text={`| Gauge | Zero |\n|---|--:|\n| ${'long '.repeat(6)} | 12.40 m |`} />);
  expect(screen.getByText(/long/).className).not.toContain('nowrap');
  expect(screen.getByText('12.40 m').className).toContain('whitespace-nowrap text-right');
});
