/*
 * Mounts the description editor and checks what people find after they type, paste, leave or come
 * back, mostly by the Markdown from its handle or from onCommit. Text goes in through TipTap
 * commands; single keys and pastes are sent as DOM events, so that the editor's own handlers run.
 * Rerendering with another value stands for a change made elsewhere. Places are ProseMirror
 * positions: going into or out of a block counts one, and so does a UTF-16 unit of text.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { Editor } from '@tiptap/react';
import { createRef } from 'react';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { toast } from '../../core/toast';
import { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';

// Takes the spies off toast and document again, so that calls counted in one test do not show up
// in the next.
afterEach(() => void vi.restoreAllMocks());

const textbox = () => screen.getByRole('textbox', { name: 'Description' });
/**
 * TipTap puts its editor on the element that it makes editable, which gives the tests its commands
 * and state without a prop for them.
 */
const editorOf = () => (textbox() as HTMLElement & { editor: Editor }).editor;

/**
 * Writes at the end of the last block. A paragraph with Plan takes 6 places, 4 letters and its two
 * edges, so size - 1 is 5, right behind the n. The focus comes first because the editor treats a
 * change without focus as finished and commits it at once.
 */
function write(text: string): void {
  act(() => textbox().focus());
  act(() => void editorOf().commands.insertContentAt(editorOf().state.doc.content.size - 1, text));
}

it('saves what was written when the employee leaves the text, and once', async () => {
  const onCommit = vi.fn();
  const onChange = vi.fn();
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value="Plan" onCommit={onCommit} onChange={onChange} />);
  write(' the week');
  // The second argument is the text that the host has, which stays Plan until a commit.
  expect(onChange).toHaveBeenLastCalledWith('Plan the week', 'Plan');
  expect(onCommit).not.toHaveBeenCalled();
  act(() => textbox().blur());
  act(() => textbox().blur());
  expect(onCommit.mock.calls).toEqual([['Plan the week', 'Plan']]);
  expect(handle.current?.getMarkdown()).toBe('Plan the week');
  // This focus opens an empty paragraph below the text. The Markdown does not show it, which the
  // check after the next one proves, and Rest then lands in a paragraph of its own.
  act(() => handle.current?.focus());
  expect(document.activeElement).toBe(textbox());
  expect(handle.current?.getMarkdown()).toBe('Plan the week');
  act(() => void editorOf().commands.insertContent('Rest'));
  expect(handle.current?.getMarkdown()).toBe('Plan the week\n\nRest');
});

it('saves what somebody has written who went to another device, and shows them what they wrote there', () => {
  // Has to come before render, because the editor starts its timer for a pause on mounting.
  vi.useFakeTimers();
  // Registered at once, so that real timers return even when an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  const onCommit = vi.fn();
  const shown = (value: string) => <RichDescriptionEditor value={value} onCommit={onCommit} />;
  const { rerender } = render(shown('Pack'));
  act(() => textbox().focus());
  // A pause with nothing written commits nothing: the first call expected below is the one for
  // Plan.
  act(() => void vi.advanceTimersByTime(60_000));
  const rest = () => void vi.advanceTimersByTime(60_000);
  const closeLaptop = () => {
    // Only the next read of document.hidden gives true, and that is the one in the editor's
    // visibilitychange listener.
    vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  for (const [text, goAway] of [
    ['Plan', rest],
    ['Plan the week', closeLaptop],
  ] as const) {
    act(() => void editorOf().chain().selectAll().insertContent(text).run());
    act(goAway);
  }
  // The value prop is still Pack for both commits. The second names Plan as its base because a
  // commit also becomes what the host is taken to have.
  expect(onCommit.mock.calls).toEqual([
    ['Plan', 'Pack'],
    ['Plan the week', 'Plan'],
  ]);
  // The field still has the focus, but the pause has ended the writing, so the newer text is shown
  // at once. The caret was at the end and moves along to the new end.
  rerender(shown('Plan the week ahead'));
  act(() => void editorOf().commands.insertContent(' of us'));
  // Behind Plan, and so before the place where the next text differs. The caret has to stay at 5
  // when that text comes, which puts the word for after Plan.
  act(() => void editorOf().commands.setTextSelection(5));
  act(() => void vi.advanceTimersByTime(60_000));
  rerender(shown('Plan the week ahead of us all'));
  act(() => void editorOf().commands.insertContent(' for'));
  act(() => textbox().blur());
  expect(onCommit.mock.lastCall).toEqual([
    'Plan for the week ahead of us all',
    'Plan the week ahead of us all',
  ]);
});

// The blank at the end has to survive closing the editor and opening it again with the Markdown it
// gave. A different description is written in between, to show that this does not displace what is
// remembered of the first.
it.each(['Plan', '- Plan', '## Plan', '**Plan**'])('goes on after the blank behind "%s"', (plan) => {
  const handle = createRef<DescriptionEditorHandle>();
  const open = (value: string) => render(<RichDescriptionEditor ref={handle} value={value} />).unmount;
  const leave = open(plan);
  write(' ');
  const left = handle.current?.getMarkdown() ?? '';
  leave();
  const leaveOther = open('Another');
  write(' text');
  leaveOther();
  open(left);
  write('ahead');
  expect(textbox().textContent).toBe('Plan ahead');
});

// The number leads from the end of the outer block back to the end of the word. A list takes 10
// places, and 10 - 3 = 7 is behind Plan, past the edges of list, item and paragraph. A quote has
// one level less: 8 - 2 = 6.
it.each([
  ['- Plan', 3],
  ['> Plan', 2],
])('leaves no empty line below what is written after "%s"', (plan, depth) => {
  render(<RichDescriptionEditor value={plan} />);
  act(() => void editorOf().commands.setTextSelection(editorOf().state.doc.child(0).nodeSize - depth));
  // The first Enter begins an empty item or line, the second leaves the list or quote.
  for (const key of ['Enter', 'Enter']) fireEvent.keyDown(textbox(), { key });
  act(() => void editorOf().commands.insertContent('Next'));
  expect(editorOf().state.doc.lastChild?.textContent).toBe('Next');
});

it('goes on after the blank also where the text comes after the field, as after a reload', () => {
  const field = (value: string) => <RichDescriptionEditor value={value} />;
  const { unmount } = render(field('Plan'));
  write(' the ');
  unmount();
  // Mounted with the old text first, so that the new one comes by way of an update and not as the
  // initial content. The blank behind the has to return on that path too.
  render(field('Plan')).rerender(field('Plan the'));
  write('week');
  expect(textbox().textContent).toBe('Plan the week');
});

// An empty line leaves no trace in Markdown, so the second editor opens with the same value as the
// first. The place taken in the first is used in the second, where Week. gets a line of its own
// only if the begun line is there again.
it.each([
  ['Plan.', 'Plan.\n\nWeek.'],
  ['> Plan.', '> Plan.\n>\n> Week.'],
])('goes on in the line that was begun behind "%s"', (plan, whole) => {
  const handle = createRef<DescriptionEditorHandle>();
  const open = () => render(<RichDescriptionEditor ref={handle} value={plan} />).unmount;
  const leave = open();
  act(() => textbox().focus());
  act(() => void editorOf().commands.splitBlock());
  const at = editorOf().state.selection.head;
  leave();
  open();
  act(() => void editorOf().commands.insertContentAt(at, 'Week.'));
  expect(handle.current?.getMarkdown()).toBe(whole);
});

it('keeps the blank lines that are typed in code', () => {
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value={'```\na\n```'} />);
  act(() => textbox().focus());
  // Behind the a: the edge of the code block counts one, the letter another.
  act(() => void editorOf().commands.setTextSelection(2));
  // Three presses, one for each letter of the string. By default TipTap leaves a code block at the
  // third Enter at its end, which would put the b below the code.
  for (const _ of 'abc') fireEvent.keyDown(textbox(), { key: 'Enter', keyCode: 13 });
  act(() => void editorOf().commands.insertContent('b'));
  expect(handle.current?.getMarkdown()).toBe('```\na\n\n\nb\n```');
});

// Uses user-event because a real press moves the focus on mousedown, which a bare click event
// would not show.
it('has whoever presses the tools of a code block write on in its code', async () => {
  const user = userEvent.setup();
  render(<RichDescriptionEditor value={'```\na\n```'} />);
  await user.click(textbox());
  await user.click(screen.getByRole('button', { name: 'Copy code' }));
  expect(document.activeElement).toBe(textbox());
  await user.click(screen.getByTitle('Code language'));
  await user.click(await screen.findByRole('option', { name: 'Python' }));
  // Waits, since focus returns only once the popover has closed.
  await vi.waitFor(() => expect(document.activeElement).toBe(textbox()));
});

// The key changes with the task, so the first editor is unmounted, and it commits on its way out.
// Its onCommit still belongs to One, which is why the text does not end up with Two.
it('saves what was written to its own task when another takes its place', () => {
  const onCommit = vi.fn();
  const shown = (task: string) => (
    <RichDescriptionEditor key={task} value={task} onCommit={(text) => onCommit(task, text)} />
  );
  const { rerender } = render(shown('One'));
  write(' more');
  rerender(shown('Two'));
  expect(textbox().textContent).toBe('Two');
  expect(onCommit.mock.calls).toEqual([['One', 'One more']]);
});

it('shows a newer text once nobody writes, and lets what is written win', () => {
  const onCommit = vi.fn();
  const shown = (value: string) => <RichDescriptionEditor value={value} onCommit={onCommit} />;
  const { rerender } = render(shown('One'));
  act(() => textbox().focus());
  // Arrives while the field has the focus, so it is only noted as missed and shown on the blur
  // below.
  rerender(shown('Two'));
  expect(textbox().textContent).toBe('One');
  act(() => textbox().blur());
  expect(textbox().textContent).toBe('Two');
  write(' more');
  // Missed as well, but this time something was written. The blur commits that first, and the
  // commit drops the missed text, so Three does not replace Two more.
  rerender(shown('Three'));
  act(() => textbox().blur());
  expect(textbox().textContent).toBe('Two more');
  expect(onCommit.mock.calls).toEqual([['Two more', 'Two']]);
});

// Each row gives the text up to the caret and the text behind it as others have left them. The
// caret starts at 11, behind Bring keys. In the first row a paragraph of 17 characters and two
// edges comes above, which moves it by 19 to 30.
it.each([
  ['above', 'Owen has the map.\n\nBring keys', '\n\nCall Hana'],
  ['in the same line', 'Please bring keys', '\n\nCall Hana'],
  ['behind them', 'Bring keys', '\n\nCall Hana or Owen'],
  ['above and below', 'Owen has the map.\n\nBring keys', '\n\nCall Hana or Owen'],
])('has whoever comes back go on where they were, although others wrote %s', (_, front, rest) => {
  const handle = createRef<DescriptionEditorHandle>();
  const shown = (value: string) => <RichDescriptionEditor ref={handle} value={value} />;
  const { rerender } = render(shown('Bring keys\n\nCall Hana'));
  act(() => textbox().focus());
  act(() => void editorOf().commands.setTextSelection(11));
  act(() => textbox().blur());
  rerender(shown(front + rest));
  act(() => textbox().focus());
  act(() => void editorOf().commands.insertContent(' and rope'));
  expect(handle.current?.getMarkdown()).toBe(`${front} and rope${rest}`);
});

// Replacing the content makes the editor report a change of its own for a list. Without focus a
// change is committed at once, so the text from elsewhere would be saved back if that report were
// not ignored.
it('saves nothing that was written elsewhere, also a list', () => {
  const onCommit = vi.fn();
  const shown = (value: string) => <RichDescriptionEditor value={value} onCommit={onCommit} />;
  const { rerender } = render(shown('Bring:'));
  rerender(shown('Bring:\n\n- keys'));
  expect(textbox().textContent).toBe('Bring:keys');
  expect(onCommit).not.toHaveBeenCalled();
});

it('keeps a text that is too long, and saves it once it is shorter', () => {
  const error = vi.spyOn(toast, 'error');
  const onCommit = vi.fn();
  render(<RichDescriptionEditor value="Plan" onCommit={onCommit} maxChars={8} />);
  // Makes 14 characters with a limit of 8. The emoji counts as one of them, although it takes two
  // places in the document.
  write('\u{1F389} the week');
  act(() => textbox().blur());
  expect(error).toHaveBeenCalledWith(
    'Not saved — description too long',
    'Shorten it to 8 characters or fewer.',
  );
  expect(onCommit).not.toHaveBeenCalled();
  act(() => textbox().focus());
  // Place 7 is behind the emoji: 1 for the edge, 4 letters, 2 for the emoji. What is left has 5
  // characters and is saved, with Plan still as its base.
  act(() => void editorOf().commands.deleteRange({ from: 7, to: editorOf().state.doc.content.size - 1 }));
  act(() => textbox().blur());
  expect(onCommit.mock.calls).toEqual([['Plan\u{1F389}', 'Plan']]);
});

/**
 * Gives the event a plain object as its clipboard. A type that is not listed reads as empty text,
 * as in a browser, and the event is cancelable so that the editor can take the paste over.
 */
function paste(types: Record<string, string>, files: File[] = []): void {
  const clipboardData = { files, getData: (type: string) => types[type] ?? '' };
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData });
  act(() => void textbox().dispatchEvent(event));
}

it('says that a picture cannot be pasted, and takes the text beside one', () => {
  const error = vi.spyOn(toast, 'error');
  const screenshot = new File(['x'], 'image.png', { type: 'image/png' });
  render(<RichDescriptionEditor value="" />);
  act(() => textbox().focus());
  paste({}, [screenshot]);
  expect(error.mock.calls).toEqual([['Only text can be pasted here', 'Send pictures and files in a chat.']]);
  // Text beside the picture decides: it goes in as Markdown, and no second message appears.
  paste({ 'text/plain': '**Weir**' }, [screenshot]);
  expect(textbox().textContent).toBe('Weir');
  expect(error).toHaveBeenCalledOnce();
});

it('keeps the emoji of a pasted message, which are pictures there', () => {
  render(<RichDescriptionEditor value="" />);
  act(() => textbox().focus());
  // Pictures whose alternative text is an emoji become that emoji. The one called Map is dropped
  // with its text.
  const html = '<p>Gate <img src="/1.svg" alt="1️⃣"> <img src="/ok.svg" alt="✅"><img src="/" alt="Map"></p>';
  paste({ 'text/plain': 'Gate 1️⃣ ✅', 'text/html': html });
  expect(textbox().textContent).toBe('Gate 1️⃣ ✅');
});

// ProseMirror marks the HTML that it copies with data-pm-slice. The second row has that mark and
// the first has not, and both have to end the same.
it.each([
  ['spreadsheet', ''],
  ['description', ' data-pm-slice="1 1 -2 []"'],
])('goes on below a table from a %s, and behind cells in others or in a sentence', (_, origin) => {
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value="" />);
  act(() => textbox().focus());
  const pasteRow = (...cells: string[]) => {
    const html = `<table${origin}><tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr></table>`;
    paste({ 'text/plain': cells.join('\t'), 'text/html': html });
  };
  const type = (text: string) => act(() => void editorOf().commands.insertContent(text));
  pasteRow('Tarn', '1.4');
  type('Below ');
  // A single cell pasted in a sentence goes on as words there and makes no table.
  pasteRow('1.2');
  type(' m');
  // Behind Tarn in the first cell: table, row, cell and paragraph take one place each, the word
  // four.
  act(() => void editorOf().commands.setTextSelection(8));
  type(' or ');
  pasteRow('1.5');
  expect(handle.current?.getMarkdown()).toBe('| Tarn or 1.5 | 1.4 |\n| --- | --- |\n\nBelow 1.2 m');
  // Pasted with the caret in a cell and nothing selected, so the two cells become a row below.
  pasteRow('Ardle', '2.0');
  type(' m');
  // Words that nobody has selected keep their cells.
  const below = '| --- | --- |\n| Ardle | 2.0 m |\n\nBelow 1.2 m';
  expect(handle.current?.getMarkdown()).toBe(`| Tarn or 1.5 | 1.4 |\n${below}`);
  // The first cell begins at 2, behind the edges of table and row. Selected as a cell, its words
  // are replaced.
  act(() => void editorOf().commands.setCellSelection({ anchorCell: 2 }));
  pasteRow('Weir');
  type(' 2');
  expect(handle.current?.getMarkdown()).toBe(`| Weir 2 | 1.4 |\n${below}`);

  act(() => void editorOf().commands.clearContent());
  const table = '| Tarn | 1.4 |\n| --- | --- |';
  paste({ 'text/plain': table });
  type('Below');
  expect(handle.current?.getMarkdown()).toBe(`${table}\n\nBelow`);

  // Whoever cuts all from the end to the first word leaves a cell, and pastes there.
  const html = '<table><tr><td>Tarn</td><td>1.4</td></tr></table><p>Below</p>';
  for (const isCut of [true, false]) {
    const { doc } = editorOf().state;
    // The end of the last line that has words. An empty line at the bottom takes 2 places, and one
    // more step back leads into the line above it, hence 3.
    const to = doc.content.size - (doc.lastChild?.textContent ? 1 : 3);
    // From 4, right before Tarn, so the selection runs from within a cell to beyond the table. The
    // first round cuts it before pasting, the second pastes over it.
    act(() => void editorOf().commands.setTextSelection({ from: 4, to }));
    if (isCut) act(() => void editorOf().commands.deleteSelection());
    paste({ 'text/plain': 'Tarn\t1.4\nBelow', 'text/html': html });
    type(' it');
    expect(handle.current?.getMarkdown()).toBe(`${table}\n\nBelow it`);
  }
  act(() => void editorOf().commands.setTextSelection(4));
  // Pasted at the start of the first cell, but a paragraph with a table goes below the whole table
  // instead of into the cell, and writing goes on below that.
  paste({ 'text/plain': `One\n\n${table}` });
  type('two');
  expect(handle.current?.getMarkdown()).toBe(`${table}\n\nOne\n\n${table}\n\ntwo\n\nBelow it`);
});

// Each row has the text that was begun, the clipboard and the Markdown expected. Now is typed
// after the paste and so marks the caret: below pasted code, lists and tables, but in the same
// line after a few words, even if those end with a line break.
it.each([
  ['', { 'text/plain': 'Run:\n\n```\nls\n```' }, 'Run:\n\n```\nls\n```\n\nNow'],
  ['', { 'text/plain': 'Run:\nls', 'text/html': '<p>Run:</p><pre>ls</pre>' }, 'Run:\n\n```\nls\n```\n\nNow'],
  ['', { 'text/plain': 'ls', 'text/html': '<pre>ls</pre>' }, '```\nls\n```\n\nNow'],
  ['Run ', { 'text/plain': 'ls', 'text/html': '<pre>ls</pre>' }, 'Run lsNow'],
  ['```\ncd\n```', { 'text/plain': '; ls', 'text/html': '<pre>; ls</pre>' }, '```\ncd; lsNow\n```'],
  ['', { 'text/plain': '- ls\n- cd\n' }, '- ls\n- cd\n\nNow'],
  ['He said ', { 'text/plain': '**stop**\n' }, 'He said **stop**Now'],
  [
    '',
    {
      'text/html':
        '<table><tr><td>Offers:<table><tr><td>Mill</td><td>2</td></tr></table></td></tr><tr><td>Bye</td></tr></table>',
    },
    'Offers:\n\n| Mill | 2 |\n| --- | --- |\n\nByeNow',
  ],
  ['', { 'text/plain': '01. Tea & "scones"' }, '01\\. Tea & "scones"Now'],
])(
  'goes on below code or whole lines that are pasted behind "%s", or in its line',
  (begun, copied, written) => {
    const handle = createRef<DescriptionEditorHandle>();
    render(<RichDescriptionEditor ref={handle} value={begun.trim()} />);
    act(() => textbox().focus());
    const { firstChild } = editorOf().state.doc;
    // The end of the first block, paragraph or code: with cd it takes 4 places, so the caret goes
    // to 3.
    act(() => void editorOf().commands.setTextSelection((firstChild?.nodeSize ?? 0) - 1));
    // The blank is typed, because one at the end of the value could be lost in loading.
    if (begun.endsWith(' ')) act(() => void editorOf().commands.insertContent(' '));
    paste(copied);
    act(() => void editorOf().commands.insertContent('Now'));
    expect(handle.current?.getMarkdown()).toBe(written);
  },
);

it.each([
  ['Backspace', 'Below', '!Below'],
  ['Backspace', '', '!'],
  ['Delete', 'Above', 'Above!'],
])('keeps the cells of a table when %s is pressed once too often beside "%s"', (key, line, written) => {
  const handle = createRef<DescriptionEditorHandle>();
  const isAbove = key === 'Delete';
  const beside = (text: string) => {
    const table = '| Tarn | 1.4 |\n| --- | --- |';
    return (isAbove ? [text, table] : [table, text]).join('\n\n');
  };
  render(<RichDescriptionEditor ref={handle} value={beside(line)} />);
  act(() => textbox().focus());
  const { firstChild } = editorOf().state.doc;
  // With the table first, one place beyond it is the start of the line below. With the line first,
  // one place back from its end is behind its last letter: 7 - 1 = 6 for Above.
  act(() => void editorOf().commands.setTextSelection((firstChild?.nodeSize ?? 0) + (isAbove ? -1 : 1)));
  fireEvent.keyDown(textbox(), { key });
  // Shows that the key has left the caret in its line, beside the table.
  act(() => void editorOf().commands.insertContent('!'));
  expect(handle.current?.getMarkdown()).toBe(beside(written));
});

/**
 * The steps that go on behind a table and a paragraph, numbered from first: 8 gives 8. e and 9. f.
 */
const stepsBelow = (first: number) => `\n\n| Tarn |\n| --- |\n\n${first}. e\n\nWhy\n\n${first + 1}. f`;

// Each row has the keys, the step they are pressed in, the caret before (0) or behind (1) its
// letter, the Markdown expected and the number that e gets. In the first, Backspace takes b out of
// the list, so c and d become 5 and 6 and e goes from 8 to 7. In the last, Enter adds a step and e
// becomes 9.
it.each([
  [['Backspace'], 'b', 0, '4. a\n\n!b\n\n5. c\n6. d', 7],
  [['Enter', 'Enter'], 'b', 1, '4. a\n5. b\n\n!\n\n6. c\n7. d', 8],
  [['Backspace'], 'a', 0, '!a\n\n4. b\n5. c\n6. d', 7],
  [['Enter', 'Enter'], 'd', 1, '4. a\n5. b\n6. c\n7. d\n\n!', 8],
  [['Enter'], 'b', 1, '4. a\n5. b\n6. !\n7. c\n8. d', 9],
])(
  'counts the steps on below what stands between them after %j at "%s"',
  (keys, step, offset, written, next) => {
    const handle = createRef<DescriptionEditorHandle>();
    render(<RichDescriptionEditor ref={handle} value={`4. a\n5. b\n6. c\n7. d${stepsBelow(8)}`} />);
    act(() => textbox().focus());
    // Finds the step by its letter, which occurs once in the text. The place given is the one
    // before that letter.
    editorOf().state.doc.descendants((node, at) => {
      if (node.text === step) act(() => void editorOf().commands.setTextSelection(at + offset));
    });
    for (const key of keys) fireEvent.keyDown(textbox(), { key });
    act(() => void editorOf().commands.insertContent('!'));
    expect(handle.current?.getMarkdown()).toBe(written + stepsBelow(next));
  },
);

// The counterpart to the test above: a list begun at Here starts at 1, and c keeps its 3.
it('leaves the steps below as they are where others are begun between them', () => {
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value={'1. a\n2. b\n\nWhy\n\nHere\n\nNow\n\n3. c'} />);
  editorOf().state.doc.descendants((node, at) => {
    if (node.text === 'Here')
      act(() => void editorOf().chain().setTextSelection(at).toggleOrderedList().run());
  });
  expect(handle.current?.getMarkdown()).toBe('1. a\n2. b\n\nWhy\n\n1. Here\n\nNow\n\n3. c');
});

it('takes pasted Markdown for what it means, and nothing that is too long', () => {
  const error = vi.spyOn(toast, 'error');
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value="" maxChars={20} />);
  act(() => textbox().focus());
  paste({ 'text/plain': '# One\n\n- **two**' });
  expect(textbox().querySelector('h1')?.textContent).toBe('One');
  expect(handle.current?.getMarkdown()).toBe('# One\n\n- **two**');
  // The text has 16 characters, and 5 more would make 21 with a limit of 20. The paste is refused
  // as a whole, not cut short.
  paste({ 'text/plain': 'three' });
  expect(error).toHaveBeenCalledWith('Too long to paste', 'Descriptions can be up to 20 characters.');
  expect(handle.current?.getMarkdown()).toBe('# One\n\n- **two**');
  act(() => void editorOf().commands.selectAll());
  // Has exactly 20 characters and fits because the selected text is not counted. The words go into
  // the heading that was selected first, which keeps its format.
  paste({ 'text/plain': 'In place of all that' });
  expect(handle.current?.getMarkdown()).toBe('# In place of all that');
});
