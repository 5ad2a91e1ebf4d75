/*
 * Mounts useEditorBase with some content, acts on the editor it returns, and compares the text,
 * the markup or the selection that results. Steps reach the editor by commands, by DOM events or
 * by the paste and copy functions of the ProseMirror view, depending on which path a test is
 * about. The numbers are ProseMirror positions: each letter takes one place, and so does each
 * opening or closing of a block, so a changed content string moves them. Where a state was taken
 * out of the view before a step, it is a snapshot; later reads go through the view or the editor
 * again.
 */
import { act, renderHook } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import { Suspense, use, useLayoutEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useEditorBase } from './use-editor-base';

// A refused address costs the link alone, the words stay. By the syntax of URLs "a.test:" could be
// a scheme, yet it has to pass; and since browsers drop tabs and line breaks from an address, the
// broken "javascript:" counts as a whole one.
it.each([
  ['https://a.test/x', true],
  ['mailto:ines@a.test', true],
  ['a.test:8080/x', true],
  ['javascript:alert(1)', false],
  [' java\n\tscript:alert(1)', false],
  ['file:///etc/passwd', false],
])('of a pasted text with a link to %j the link stays: %s', (address, isLink) => {
  // As character references, the line break and the tab are decoded by the parser into the address
  // itself.
  const href = address.replace(/\n/g, '&#10;').replace(/\t/g, '&#9;');
  const { result } = renderHook(() =>
    useEditorBase({ label: 'Text', content: `<p><a href="${href}">Here</a></p>` }),
  );
  expect(result.current.getText()).toBe('Here');
  expect(result.current.getHTML().includes('<a ')).toBe(isLink);
});

it('tells of every change, and shows the words of the moment while it is empty', () => {
  const onChange = vi.fn();
  const { result, rerender } = renderHook(
    ({ placeholder }) =>
      useEditorBase({
        label: 'Message',
        content: '',
        placeholder,
        onChange: (editor) => onChange(editor.getText()),
      }),
    { initialProps: { placeholder: 'Message Owen' } },
  );
  // Looks the paragraph up at each call, because the editor may have drawn it anew in between.
  const shown = () => result.current.view.dom.querySelector('p')?.dataset.placeholder;
  expect(shown()).toBe('Message Owen');
  // Nothing is typed between the two checks, so the new words have to appear through the rerender
  // alone.
  rerender({ placeholder: 'Message #general' });
  expect(shown()).toBe('Message #general');
  // The command returns a boolean, which void drops: the callback of act is to return nothing or a
  // promise.
  act(() => void result.current.commands.insertContent('Hello'));
  expect(onChange).toHaveBeenLastCalledWith('Hello');
});

// The inner entry is "1. four" to its own list, and the outer one indents it by the two places of
// its "- ". The second case lies within one entry and gets no mark.
it.each([
  [undefined, 'One\n- two\n- three\n  1. four\nfive'],
  // Words of one entry alone.
  [{ from: 9, to: 11 }, 'wo'],
])('is copied line by line, with the marks of its lists', (selection, copied) => {
  // "One" fills 1 to 4, and the list, its entry and the paragraph open at 5, 6 and 7. So "two"
  // begins at 8, and 9 to 11 is "wo".
  const content =
    '<p>One</p><ul><li><p>two</p></li><li><p>three</p><ol><li><p>four</p></li></ol></li></ul><p>five</p>';
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  const editor = result.current;
  act(() => void (selection ? editor.commands.setTextSelection(selection) : editor.commands.selectAll()));
  // Gives what a copy would put on the clipboard, as dom and as text, without an event or a
  // clipboard.
  expect(editor.view.serializeForClipboard(editor.state.selection.content()).text).toBe(copied);
});

// A first entry has none above it that could take it in, so nothing can move there; the key is
// held all the same, or the focus would leave. Caret 10 is inside the empty paragraph, just past
// the end of the list at 9.
it.each([
  ['a paragraph', '<p>One</p>', 3, false],
  ['the first entry of a list', '<ul><li><p>One</p></li></ul>', 3, true],
  ['the line below a list', '<ul><li><p>One</p></li></ul><p></p>', 10, false],
])('in %s the Tab key leads on, or does not take the next words elsewhere', (_, content, caret, stays) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  act(() => void result.current.commands.setTextSelection(caret));
  const tab = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true });
  result.current.view.dom.dispatchEvent(tab);
  // ProseMirror prevents the default of a key that one of its handlers has taken. Left alone, Tab
  // moves the focus on.
  expect(tab.defaultPrevented).toBe(stays);
});

// "One" ends at 4 and the line break takes the place up to 5, so at 5 nothing follows that could
// be deleted, and the key must be held. At 2 a letter follows, and the browser may do its work.
it.each([
  ['a new line behind the last word', 5, true],
  ['a word', 2, false],
])('in %s the Delete key takes nothing back that stands in front of it', (_, caret, hasNothing) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content: '<p>One<br></p>' }));
  act(() => void result.current.commands.setTextSelection(caret));
  const press = new KeyboardEvent('keydown', { key: 'Delete', bubbles: true, cancelable: true });
  result.current.view.dom.dispatchEvent(press);
  expect(press.defaultPrevented).toBe(hasNothing);
});

it('leads whoever only comes by on their way to another field past a list, and moves no entry of it', () => {
  const content = '<ul><li><p>One</p></li><li><p>Two</p></li></ul>';
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  // The caret stands within "Two", the second entry, which can move below the first. A list with
  // one entry would prove nothing here.
  act(() => void result.current.commands.setTextSelection(12));
  // Says whether the key was taken: dispatchEvent returns false once the default has been
  // prevented.
  const strike = (type: string, key: string) =>
    !result.current.view.dom.dispatchEvent(new KeyboardEvent(type, { key, bubbles: true, cancelable: true }));
  // A keyup without its keydown is what a field gets when Tab has just brought the focus into it,
  // as the key went down in the field before. The next Tab then has to pass, and only the one
  // after it moves the entry.
  strike('keyup', 'Tab');
  expect(strike('keydown', 'Tab')).toBe(false);
  expect(result.current.getHTML()).toBe(content);
  expect(strike('keydown', 'Tab')).toBe(true);
  expect(result.current.getHTML()).not.toBe(content);
});

it('has one list again once the empty line of a removed entry is gone', () => {
  const content = '<ol><li><p>One</p></li><li><p></p></li><li><p>Three</p></li></ol>';
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  const editor = result.current;
  // Position 10 is the inside of the empty paragraph: the first entry ends at 8, and the second
  // opens its entry and its paragraph behind that.
  act(() => void editor.commands.setTextSelection(10));
  // The event need not bubble, because ProseMirror listens on the very element that receives it.
  const press = () => editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace' }));
  for (let presses = 0; presses < 2; presses++) act(() => void press());
  // The sign shows where the caret has ended up: behind "One", not in front of "Three". The
  // pattern below is open at its end, so that a block after the list does not matter.
  act(() => void editor.commands.insertContent('!'));
  expect(editor.getHTML()).toMatch(/^<ol><li><p>One!<\/p><\/li><li><p>Three<\/p><\/li><\/ol>/);
});

it('goes on where the text was left, after a click that has put the caret elsewhere', () => {
  const { result } = renderHook(() =>
    // The fields have handlers of their own.
    useEditorBase({ label: 'Text', content: '<p>One</p>', editorProps: { handleDOMEvents: {} } }),
  );
  // An element has to be in the document to take the focus and to hold the selection, so it is put
  // there by hand and removed at the end.
  const { dom } = result.current.view;
  document.body.append(dom);
  act(() => void result.current.commands.setTextSelection(4));
  // Stands for the click: the browser's selection leaves the text, while the editor's own state
  // still has the caret at 4, behind "One". Focusing must go by the state, which is offset 3 in
  // the text node.
  getSelection()?.collapse(document.body, 0);
  dom.focus();
  expect([getSelection()?.anchorNode?.textContent, getSelection()?.anchorOffset]).toEqual(['One', 3]);
  dom.remove();
});

// Each slip changes the same sentence, and "left" is what the text is right after it. The slip may
// consist of several steps, as two letters or two deletions, but has to count as one for undo.
it.each<[what: string, slip: (editor: Editor) => void, left: string]>([
  [
    'typed over',
    (editor) => {
      editor.commands.selectAll();
      for (const letter of 'So') editor.commands.insertContent(letter);
    },
    'So',
  ],
  [
    'taken away',
    (editor) => {
      // The keydown announces a deletion to TypedOver, and the command then takes the words, as
      // the browser would. The second keydown follows a first one, so it begins no new step and
      // both deletions are undone together.
      const press = new KeyboardEvent('keydown', { key: 'Backspace', ctrlKey: true, bubbles: true });
      // Goes from the back, so that the first deletion does not move the second: 13 to 16 is
      // "up.", and 10 to 13 is "is ".
      for (const from of [13, 10]) {
        editor.view.dom.dispatchEvent(press);
        editor.commands.deleteRange({ from, to: from + 3 });
      }
    },
    'The gate ',
  ],
  [
    'pasted',
    (editor) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', ' Or not?');
      editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
    },
    'The gate is up. Or not?',
  ],
])('takes back alone what somebody has %s by accident', (_, slip, left) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  const editor = result.current;
  act(() => {
    // The four words follow each other without a pause, so the history joins them into one step.
    // Without a cut before the slip, it would be joined to them too.
    for (const word of ['The ', 'gate ', 'is ', 'up.']) editor.commands.insertContent(word);
    slip(editor);
  });
  const undone = (['undo', 'undo', 'redo', 'redo'] as const).map((step) => {
    act(() => void editor.commands[step]());
    return editor.getText();
  });
  // The first undo brings back the whole sentence, the second empties the text, and the two redos
  // go the same way forward. A slip joined to the words before it would give an empty text at
  // once.
  expect(undone).toEqual(['The gate is up.', '', 'The gate is up.', left]);
});

it('takes back the words behind a pasted text, and leaves that', async () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  const editor = result.current;
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', 'The gate is up.');
  // Awaited, because TypedOver closes the step behind a paste in a microtask. Without the wait the
  // next words would come before that and be undone together with the paste.
  await act(
    async () =>
      void editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true })),
  );
  act(() => void editor.commands.insertContent(' Or not?'));
  act(() => void editor.commands.undo());
  expect(editor.getText()).toBe('The gate is up.');
});

it('takes nothing away when one redoes once too many', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  const { commands, view } = result.current;
  act(() => void commands.insertContent('The gate is up.'));
  // Undoes once and redoes twice. The last press finds nothing left to redo and must not be read
  // as undo for want of a match, which would empty the text again.
  const said = (['z', 'Z', 'Z'] as const).map((name) => {
    // A Mac names the letter without Shift.
    const press = { key: 'z', ctrlKey: true, shiftKey: name === 'Z', bubbles: true, cancelable: true };
    act(() => void view.dom.dispatchEvent(new KeyboardEvent('keydown', press)));
    return result.current.getText();
  });
  expect(said).toEqual(['', 'The gate is up.', 'The gate is up.']);
});

it('goes on behind a text that was copied whole, not over it, and in the same line with what is pasted', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '<p>One</p>' }));
  const editor = result.current;
  act(() => void editor.commands.selectAll());
  const copied = editor.view.serializeForClipboard(editor.state.selection.content()).dom.innerHTML;
  // A dispatched key moves no caret by itself, so the editor has to put it behind the selection.
  // If all stayed selected, " two " would replace "One".
  const end = new KeyboardEvent('keydown', { key: 'ArrowRight', ctrlKey: true, bubbles: true });
  act(() => void editor.view.dom.dispatchEvent(end));
  act(() => void editor.commands.insertContent(' two '));
  act(() => void editor.view.pasteHTML(copied));
  expect(editor.getText()).toBe('One two One');
});

it('can cut again what was copied from an inner entry of a list on and pasted behind a word', () => {
  const inner = '<ol><li><p>two</p></li><li><p>three</p></li></ol>';
  const content = `<ol><li><p>One</p>${inner}</li><li><p>four</p></li></ol><p>End</p>`;
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content }));
  const editor = result.current;
  const select = (from: number, to = from) => act(() => void editor.commands.setTextSelection({ from, to }));
  // Computed at each call, because the paste makes the document longer. At first the document has
  // a size of 40, and 39 is the caret behind "End".
  const end = () => editor.state.doc.content.size - 1;
  // From 9, inside the entry of "two" but in front of its paragraph, to 34, right behind the entry
  // of "four". The slice thus starts one list deeper than it ends.
  select(9, end() - 5);
  const copied = editor.view.serializeForClipboard(editor.state.selection.content()).dom.innerHTML;
  select(end());
  act(() => void editor.view.pasteHTML(copied));
  // From "three" on.
  select(end() - 17, end());
  act(() => void editor.commands.deleteSelection());
  // textContent joins the blocks without anything between them, so the check holds however the
  // pasted lists are nested, as long as the deletion goes through and takes "three" and "four"
  // alone.
  expect(editor.state.doc.textContent).toBe('OnetwothreefourEndtwo');
});

// A word out of a heading or of code arrives as plain words. One out of a list keeps its list in
// the markup, though the plain text is without the mark.
it.each([
  ['<h2>High water</h2>', '<p>High</p>'],
  ['<pre>High water</pre>', '<p>High</p>'],
  ['<ul><li>High</li></ul>', '<ul><li><p>High</p></li></ul>'],
])('pastes of %s the word "High" as it was selected', (content, left) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content }));
  const { commands, state, view } = result.current;
  // In a heading or in code the text begins at 1; in a list it begins at 3, behind the openings of
  // list, entry and paragraph.
  const from = state.doc.firstChild?.isTextblock ? 1 : 3;
  act(() => void commands.setTextSelection({ from, to: from + 4 }));
  // Reads view.state, since the state taken above is from before the selection was set.
  const copied = view.serializeForClipboard(view.state.selection.content());
  act(() => void commands.clearContent());
  act(() => void view.pasteHTML(copied.dom.innerHTML));
  expect([copied.text, result.current.getHTML()]).toEqual(['High', left]);
});

// An empty list, an empty quote or a line feed with a break trails the copied line. If one of them
// left a block or a line behind, " two" would land there and not behind "One".
it.each([
  ['<p>One</p><ul></ul><br>', 'before a list'],
  ['<p>One</p><blockquote></blockquote><br>', 'before a quote'],
  ['<span style="white-space: pre-wrap">One\n</span><br>', 'of several'],
])('writes on behind %j, as a triple click has a line %s copied', (copied) => {
  const parseOptions = { preserveWhitespace: 'full' } as const;
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '', parseOptions }));
  const editor = result.current;
  act(() => void editor.view.pasteHTML(copied));
  act(() => void editor.commands.insertContent(' two'));
  expect(editor.getHTML()).toBe('<p>One two</p>');
});

// Markup alone can hide a gap that the page shows by its layout. In the last case only the plain
// text has the break between name and time, while "Ow" and "en" have to stay one word.
it.each([
  ['<div style="display: flex; gap: 8px"><span>Owen</span><time>1:30 PM</time></div>', ''],
  ['<b><span style="display: block">Owen</span>1:30 PM</b>', ''],
  ['<span>Ow</span><span>en</span><span>1:30 PM</span>', 'Owen\n1:30 PM'],
])('keeps words apart that the page does from which they were copied: %s %j', (copied, plain) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  // One event carries both forms, because the editor may need the plain text to tell where the
  // markup has a gap.
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', plain);
  clipboardData.setData('text/html', copied);
  act(() => void result.current.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData })));
  expect(result.current.getText()).toBe('Owen 1:30 PM');
});

// What a page draws by style or by numbering has to survive as characters. An entry with the start
// 9 in upper-roman reads "IX.", and the value 14 in the next gives "XIV." though the style stands
// at the first alone. The letters of "1st" stay letters, and so does the J outside of the
// Wingdings span.
it.each([
  ['10<sup>−3</sup> m<sup>3</sup>, H<sub>2</sub>O, the 1<sup>st</sup>', '10⁻³ m³, H₂O, the 1st'],
  ['£450<span style="font-size: 0.6em; vertical-align: super">1)</span>', '£450¹⁾'],
  ['<ol type="a"><li><p>tea</p></li><li><b>soup</b></li></ol>', 'a. tea b. soup'],
  [
    '<ol start="9"><li style="list-style-type: upper-roman">tea</li><li value="14">soup</li></ol>',
    'IX. tea XIV. soup',
  ],
  ['<ol><li>tea</li><li value="7"> soup</li></ol>', '1. tea 7. soup'],
  ['<table><caption>Prices</caption><tr><td>tea</td></tr></table>', 'Prices tea'],
  ['<li><input type="checkbox" checked> tea</li><li><input type="checkbox">soup</li>', '[x] tea [ ] soup'],
  [
    '<li role="checkbox" aria-checked="true"><img alt="checked"><p>tea</p></li><li role="checkbox" aria-checked="false"><p>soup</p></li>',
    '[x] tea [ ] soup',
  ],
  [
    '<p><span style="font-family:Wingdings">ü<span style="font:7.0pt Times"> </span></span>tea <span style="font-family:Wingdings;mso-char-type:symbol"><span style="mso-symbol-font-family:Wingdings">à</span></span> J</p>',
    '✓ tea → J',
  ],
  ['<p>tea<span style="display:none;mso-hide:all"> for the vendor</span></p>', 'tea'],
  ['<h2>Menu</h2><a href="https://a.test">tea</a> <i>soup</i>', 'Menu tea soup'],
  ['<header>Menu</header><span>tea</span> <i>soup</i>', 'Menu tea soup'],
  ['<details><summary>Menu</summary>tea</details><b>soup</b>', 'Menu tea soup'],
  ['10<sup style="position: relative; vertical-align: baseline; top: -0.5em">3</sup> m', '10³ m'],
])('keeps what %j shows', (copied, shown) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  act(() => void result.current.view.pasteHTML(copied));
  // Runs of line breaks become one blank, so the rows compare words and leave open into which
  // blocks they were put.
  expect(result.current.getText().replace(/\n+/g, ' ').trim()).toBe(shown);
});

it('leaves the entries of a list that are copied alone their numbers', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  const { view } = result.current;
  // As a page gives them.
  act(
    () =>
      void view.pasteHTML(
        '<ol start="1"><li value="3">tea</li><li value="4">soup</li><li value="5">rice</li></ol>',
      ),
  );
  // 9 is inside the second entry, in front of its paragraph. Three places before the end, those of
  // the closing paragraph, entry and list, is the caret behind "rice".
  act(() => void result.current.commands.setTextSelection({ from: 9, to: view.state.doc.content.size - 3 }));
  const copied = view.serializeForClipboard(view.state.selection.content());
  expect(copied.text).toBe('4. soup\n5. rice');
  act(() => void result.current.commands.setContent(''));
  act(() => void view.pasteHTML(copied.dom.innerHTML));
  // The pasted list counts from the first entry that was copied, 4, and neither from the 3 of the
  // whole list nor from 1.
  expect(view.state.doc.firstChild?.attrs.start).toBe(4);
});

it('keeps what was copied before when an empty text is cut', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  const { commands, view } = result.current;
  // Selecting all of an empty paragraph still spans its opening and closing, so ProseMirror does
  // not take this for an empty selection and would go on to clear the clipboard and write to it.
  act(() => void commands.selectAll());
  const clipboardData = new DataTransfer();
  const clear = vi.spyOn(clipboardData, 'clearData');
  act(() => void view.dom.dispatchEvent(new ClipboardEvent('cut', { clipboardData, bubbles: true })));
  expect(clear).not.toHaveBeenCalled();
});

it('writes on below pasted code', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: '' }));
  act(() => void result.current.view.pasteHTML('<pre><code>ls</code></pre>'));
  // Goes in at the caret, which the paste must have put below the code; otherwise "Now" would
  // become a part of it.
  act(() => void result.current.commands.insertContent('Now'));
  expect(result.current.getHTML()).toBe('<pre><code>ls</code></pre><p>Now</p>');
});

it('writes on behind a pasted word in bold as before it', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: 'He said “' }));
  const { commands, view } = result.current;
  act(() => void commands.setTextSelection(10));
  act(() => void view.pasteHTML('<b>two</b>'));
  // As the browser has a typed letter written.
  act(() => view.dispatch(view.state.tr.insertText('” ropes')));
  // Text inserted at a caret takes on the marks of what stands before it, so the bold would spread
  // to "ropes" unless the paste has ended it.
  expect(result.current.getHTML()).toBe('<p>He said “<strong>two</strong>” ropes</p>');
});

// Whole words get a blank where they would touch their neighbours. Part of a word gets none: "ga"
// put behind "gate" leaves "te" in front of it, which gives "tega".
it.each([
  ['again', 'in front of all', 0, 'again The gate is up '],
  ['The', 'behind all', 20, ' gate is up again The'],
  ['ga', 'with the rest of its word', 8, 'The tega is up again'],
])('keeps words apart that are dragged elsewhere and back: "%s" %s', (dragged, _, place, left) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content: 'The gate is up again' }));
  const { commands, view } = result.current;
  const from = result.current.getText().indexOf(dragged) + 1;
  act(() => void commands.setTextSelection({ from, to: from + dragged.length }));
  // Does by hand what dragstart would: the slice that is carried, and that its source is to be
  // removed.
  view.dragging = { slice: view.state.selection.content(), move: true };
  // The event has no coordinates worth looking up, so the place is given. The index in the text is
  // one less than the position, because the paragraph opens first.
  vi.spyOn(view, 'posAtCoords').mockReturnValue({ pos: place + 1, inside: 0, affinity: 1 });
  const drop = Object.assign(new Event('drop', { bubbles: true }), { dataTransfer: new DataTransfer() });
  act(() => void view.dom.dispatchEvent(drop));
  expect(result.current.getText()).toBe(left);
  // One undo has to bring back the words, their old place and the blanks together, so a drop must
  // not be cut into several steps.
  act(() => void result.current.commands.undo());
  expect(result.current.getText()).toBe('The gate is up again');
});

it('goes on behind an entry of a list that was dragged in front of a line, not behind that', () => {
  const content = '<ul><li>The gate</li><li>The boat</li></ul><p>is up</p>';
  const { result } = renderHook(() => useEditorBase({ label: 'Message', content }));
  const { commands, view } = result.current;
  // 15 to 23 is "The boat" in the second entry. The list closes at 26, where the paragraph opens,
  // so 27 is in front of "is up".
  act(() => void commands.setTextSelection({ from: 15, to: 23 }));
  view.dragging = { slice: view.state.selection.content(), move: true };
  vi.spyOn(view, 'posAtCoords').mockReturnValue({ pos: 27, inside: 26, affinity: 1 });
  const drop = Object.assign(new Event('drop', { bubbles: true }), { dataTransfer: new DataTransfer() });
  act(() => void view.dom.dispatchEvent(drop));
  act(() => view.dispatch(view.state.tr.insertText(' now')));
  expect(result.current.getText()).toMatch(/The boat now is up$/);
});

/**
 * Created once outside of the component: use needs the same promise at each render, and a new one
 * each time would suspend again and again.
 */
const loaded = Promise.resolve();

function Greeting({ onShown }: { onShown(text: string): void }) {
  use(loaded);
  const editor = useEditorBase({ label: 'Message', content: 'Hello' });
  // A layout effect runs in the same commit that shows the component, earlier than effects of
  // useEffect, so the editor has to take commands by then. 6 is the place behind "Hello".
  useLayoutEffect(() => {
    editor.commands.insertContentAt(6, ' Owen');
    onShown(editor.getText());
  }, [editor, onShown]);
  return null;
}

it('can be used as soon as it is on the page, also when React shows it late', async () => {
  // Outside of tests React holds back what was loaded on demand, for a moment after it has drawn what stands in for it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  const onShown = vi.fn();
  const root = createRoot(document.createElement('div'));
  root.render(
    <Suspense>
      <Greeting onShown={onShown} />
    </Suspense>,
  );
  // Compares the whole list of calls, so a second run of the effect, as a replaced editor would
  // cause, fails here too.
  await vi.waitFor(() => expect(onShown.mock.calls).toEqual([['Hello Owen']]));
  root.unmount();
  vi.unstubAllGlobals();
});

it('goes on at its end for anyone who comes back from the words of others, also with habits of its own', () => {
  const keydown = () => false;
  const { result } = renderHook(() =>
    useEditorBase({
      label: 'Message',
      content: '<p>The gate</p>',
      editorProps: { handleDOMEvents: { keydown } },
    }),
  );
  const { commands, view } = result.current;
  const read = document.createElement('p');
  read.textContent = 'Which one?';
  document.body.append(read, view.dom);
  // Clears the page even when the expectation below fails, so that no leftover element or
  // selection reaches another test.
  onTestFinished(() => document.body.replaceChildren());
  act(() => void commands.setTextSelection(9));
  // The selection now lies in the text of another element, as if somebody had marked a place while
  // reading. The editor's state keeps 9, the end of "The gate", which has to come back as offset 8
  // on focus.
  document.getSelection()?.collapse(read.firstChild, 5);
  act(() => view.dom.focus());
  const { focusNode, focusOffset } = document.getSelection() ?? {};
  expect([focusNode?.textContent, focusOffset]).toEqual(['The gate', 8]);
});
