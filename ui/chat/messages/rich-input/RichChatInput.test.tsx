/*
 * Drives the rendered input as its host and its writer do, and judges it by the ChatMarkdown that
 * the host is told. Each test opens a field whose host gives every change straight back as the new
 * value, then writes through the handle, fires events at the textbox, or runs commands on the
 * editor that hangs on that element. Several tests close the field and open another with nothing
 * but the last text, as when a chat is left and entered again.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import type { Format } from '../../../core/rich-text';
import { WRITING } from '../../../core/rich-text/written-and-seen';
import { prepareSendText } from '../composer/send-text';
import { findMentions } from '../text/mentions';
import type { MentionText } from './chat-markdown';
import { RichChatInput, type RichInputHandle } from './RichChatInput';

const OWEN = { id: 103, name: 'Owen Treharne', avatar: '', email: '' };
const HANA = { id: 105, name: 'Hana Sakamoto', avatar: '', email: '' };

/**
 * With no members the bridge says that people are still loading, so an empty list stands for
 * waiting. text() is the last value that the host was told, and undefined until the first change.
 */
function open(text: string, members = [OWEN, HANA]) {
  const input = createRef<RichInputHandle>();
  const onChange = vi.fn();
  const onKeyDown = vi.fn();
  const onPick = vi.fn();
  const draw = (value: string) => (
    <RichChatInput
      ref={input}
      aria-label="Message"
      value={value}
      onChange={({ target }) => {
        onChange(target.value);
        // The component has noted this text with its document before it told the host, so the
        // value that comes back equals the known one, and neither the document nor the caret is
        // replaced.
        rerender(draw(target.value));
      }}
      onKeyDown={({ key }) => onKeyDown(key)}
      mentionBridge={{
        getUsers: () => members,
        canMentionAll: () => true,
        onPick,
        isLoading: () => members.length === 0,
      }}
      sendOnEnter
    />
  );
  const { rerender, unmount } = render(draw(text));
  return {
    close: unmount,
    onChange,
    onKeyDown,
    onPick,
    write: (mentionText: MentionText) => input.current?.write(mentionText),
    caret: () => input.current?.selectionStart,
    type: (written: string) => act(async () => input.current?.insertText(written)),
    format: (format: Format) => act(async () => input.current?.applyFormat(format)),
    press: (key: string, shiftKey = false) =>
      act(async () => void fireEvent.keyDown(screen.getByRole('textbox'), { key, shiftKey })),
    give: (value: string) => act(async () => rerender(draw(value))),
    text: () => onChange.mock.lastCall?.[0],
  };
}

test('the host hears of what is written, and of nothing that it gave itself', async () => {
  const { type, give, onChange, caret } = open('Hello');
  // The editor tells of its own beginning in a task of its own.
  await act(() => new Promise((done) => setTimeout(done)));
  await type(' you');
  expect(onChange.mock.calls).toEqual([['Hello you']]);
  expect(caret()).toBe(9);
  await give('');
  await type('b');
  expect(onChange.mock.lastCall).toEqual(['b']);
});

test('Enter sends no half a message while the people for an "@" are still loading', async () => {
  const { type, press, text, onKeyDown } = open('', []);
  await type('Hello @ow');
  // The list takes Enter while it waits, and the document of this moment is kept as the one in
  // which a name was ended. The event is remembered as taken, so the host does not hear of it.
  await press('Enter');
  expect([onKeyDown.mock.calls, text()]).toEqual([[], 'Hello @ow']);
  // Whoever goes on as if he had been found has written two words.
  const { editor } = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
  // A key event alone writes nothing: the document is still the one in which Enter was pressed, so
  // handleTextInput puts a blank in front of "and all", which begins with a letter.
  await press('a');
  act(() => WRITING.typed(editor, 'and all'));
  expect(text()).toBe('Hello @ow and all');
  await press('Enter');
  expect(onKeyDown.mock.calls).toEqual([['a'], ['Enter']]);
});

test('whoever presses the button for people twice has one "@"', async () => {
  const { type, text } = open('Hello');
  await type('@');
  // The word before the caret is "@" already, so it is deleted before the new one goes in. The
  // first press also put a blank behind "Hello", as only at the beginning of a word an "@" offers
  // people.
  await type('@');
  expect(text()).toBe('Hello @');
});

test('an "@" offers people, each once, and what was typed of the name goes into the mention', async () => {
  const { type, press, text, onPick, onKeyDown } = open('');
  await type('@ow');
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining('Owen Treharne'),
  ]);
  await press('Enter');
  expect([text(), onPick.mock.calls, onKeyDown.mock.calls]).toEqual(['@Owen Treharne ', [[OWEN]], []]);
  await type('@');
  expect(screen.getAllByRole('option')).toHaveLength(2);
  await press('ArrowDown');
  await press('Tab');
  expect(text()).toBe('@Owen Treharne @Hana Sakamoto ');
  // Nobody fits and nothing is loading, so Enter is left to the host; the keys that picked people
  // before did not reach it.
  await type('@nobody');
  await press('Enter');
  expect(onKeyDown.mock.calls).toEqual([['Enter']]);
});

test('an undo takes back alone who was mentioned by mistake', async () => {
  const { type, press, text } = open('');
  await type('Thanks @ow');
  await press('Enter');
  const { editor } = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
  act(() => void editor.commands.undo());
  expect(text()).toBe('Thanks @ow');
});

test.each([
  [', hello', '@Owen Treharne, hello'],
  [' hello', '@Owen Treharne hello'],
  ['hello', '@Owen Treharne hello'],
])('behind a mention %j has no blank that nobody typed', async (typed, whole) => {
  const { type, press, text } = open('');
  await type('@ow');
  await press('Enter');
  const { editor } = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
  act(() => WRITING.typed(editor, typed));
  expect(text()).toBe(whole);
});

test.each([
  ['Hvem tar ', 's vakt?'],
  ['Danke', ''],
  ['', ':8-14'],
  ['Die ', '-Schicht'],
])(
  'a mention between %j and %j names somebody, also after a visit to another chat',
  async (before, after) => {
    const { type, press, text, close, write } = open('');
    const { editor } = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
    await type('@ow');
    await press('Enter');
    // The paragraph opens at 0, the mention fills 1 to 2, and the blank that came with the pick 2
    // to 3. What follows goes in first, since text put in at 1 would move position 2.
    act(() => void editor.commands.deleteRange({ from: 2, to: 3 }));
    act(() => void editor.commands.insertContentAt(2, after));
    act(() => void editor.commands.insertContentAt(1, before));
    const sent = write(({ id }) => `@${id}`);
    expect(findMentions(sent ?? '', { groupMembers: [OWEN, HANA] })).toMatchObject([
      { label: '@Owen Treharne' },
    ]);
    // An invisible sign is written where a neighbour would run into the mention: behind "Danke"
    // and before ":8-14", but not behind "Die ", which ends in a blank.
    expect(sent?.replaceAll('\u2063', '')).toBe(`${before}@103${after}`);
    const draft = text();
    close();
    expect(prepareSendText(draft, [], [OWEN])).toBe(sent);
  },
);

// After Shift+Enter, "- cups" has an empty second entry. A message leaves it out, but begunEntries
// adds its "- " in a new line to the value, and so the second field opens with the caret in that
// entry and not behind "cups".
test.each<
  [where: string, begun: string, typed: string, key: [string, boolean?], more: string, after: string]
>([
  ['behind a mention', 'Ask', ' @ow', ['Enter'], 'about it', 'Ask @Owen Treharne about its'],
  ['in a new entry', '- cups', '', ['Enter', true], '', '- cups\n- s'],
  ['in the first entry', 'Bring', '', ['Enter', true], '- ', 'Bring\n- s'],
  ['behind the blank in an entry', '- cups', ' ', ['e'], '', '- cups s'],
  ['in a new numbered entry', '1. cups', '', ['Enter', true], '', '1. cups\n2. s'],
  ['in a first entry alone', '', '', ['e'], '5. ', '5. s'],
])('whoever comes back goes on where they were: %s', async (_, begun, typed, key, more, after) => {
  const { type, press, text, close } = open(begun);
  if (typed) await type(typed);
  await press(...key);
  const { editor } = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
  act(() => WRITING.typed(editor, more));
  fireEvent.keyUp(screen.getByRole('textbox'), { key: 'e' });
  close();
  const again = open(text());
  act(() => screen.getByRole('textbox').focus());
  await again.type('s');
  expect(again.text()).toBe(after);
});

// What stands above comes back in another shape, so a position in the old document does not fit
// the new one: the two paragraphs of the quote return as one with a line break, and the paragraph
// with a break returns as two.
test.each([
  '<blockquote><p>one</p><p>two</p></blockquote>',
  '<ul><li><p>one </p></li><li><p>two </p></li></ul>',
  '<p>one<br>two</p>',
])('whoever was correcting a word below %s goes on in front of it', async (above) => {
  const { text, close } = open('');
  const field = screen.getByRole('textbox') as HTMLElement & { editor: Editor };
  const { editor } = field;
  const parseOptions = { preserveWhitespace: 'full' } as const;
  await act(async () => void editor.commands.setContent(`${above}<p>at last</p>`, { parseOptions }));
  // The 1 is the closing edge of the last paragraph, so the caret stands between "at " and "last".
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size - 'last'.length - 1));
  fireEvent.click(field);
  close();
  const again = open(text());
  act(() => screen.getByRole('textbox').focus());
  await again.type('the ');
  expect(again.text()).toMatch(/at the last$/);
});

test('Enter is the host’s; with Shift it adds to a list, and leaves it from an empty entry', async () => {
  const { type, format, press, text, onKeyDown } = open('');
  await format('ul');
  await type('a');
  await press('Enter');
  expect([text(), onKeyDown.mock.calls]).toEqual(['- a', [['Enter']]]);
  await press('Enter', true);
  await type('b');
  await press('Enter', true);
  await press('Enter', true);
  await type('c');
  expect(text()).toBe('- a\n- b\nc');
});

test.each([
  ['Escape', '@ow'],
  ['Tab', '@nobody'],
])('%s closes the list of people first, and then does what it does on the page', async (key, typed) => {
  const { type } = open('');
  const press = () => fireEvent.keyDown(screen.getByRole('textbox'), { key });
  // fireEvent gives false when the default was prevented. With no list open the key is left to the
  // page, so this is true.
  expect(press()).toBe(true);
  if (typed) await type(typed);
  await act(async () => expect(press()).toBe(false));
  expect(screen.queryByRole('listbox')).toBeNull();
  expect(press()).toBe(true);
});

// Each case has a name, the plain text, the HTML and what is written. Without HTML, as in the last
// case, clipboardTextParser reads the plain text. The newline behind the closing fence is the
// empty paragraph below the code, where the next words go.
test.each([
  [
    'the gaps between the paragraphs of an answer of the assistant',
    'Dear **all**,\n\nsee you',
    '<div data-markdown=""><p>Dear <strong>all</strong>,</p><p>see you</p></div>',
    'Dear **all**,\n\nsee you',
  ],
  [
    'the line between a letter and its signature',
    'See you\n\nInes',
    '<p>See you</p><hr><p>Ines</p>',
    'See you\n---\nInes',
  ],
  [
    'one empty line between the paragraphs of a letter',
    'Dear Ines,\n\nsee you\n\nOwen',
    '<p>Dear Ines,</p>\n<p><br/>\n\n</p>\n<p>see you</p><br /><p>Owen</p>',
    'Dear Ines,\n\nsee you\n\nOwen',
  ],
  [
    'what lines of code are indented by',
    'if open:\n    close()\n\nwait()',
    '<div style="white-space: pre;"><div>if open:</div><div><span>    </span><span>close()</span></div><br><div>wait()</div></div>',
    '```\nif open:\n    close()\n\nwait()\n```\n',
  ],
  [
    'words that stand beside others in a line with blanks',
    'Gate one   two',
    '<div style="white-space: pre;">Gate <span>one</span><span>   two</span></div>',
    'Gate one   two',
  ],
  ['the lines of a slide and of a page layout', 'Tea\vat 3\u2028Soup', '', 'Tea\nat 3\nSoup'],
])('a paste keeps %s', async (_, plain, html, written) => {
  const { text } = open('');
  const copied: Record<string, string> = { 'text/plain': plain, 'text/html': html };
  const clipboardData = { getData: (type: string) => copied[type] ?? '', files: [], items: [], types: [] };
  await act(async () => void fireEvent.paste(screen.getByRole('textbox'), { clipboardData }));
  expect(text()).toBe(written);
});
