/*
 * Runs pasteAsSummaryLines in a real editor and compares the HTML that it leaves. What is typed
 * afterwards shows where the caret ended, and whether the line begun behind the paste was kept or
 * taken back.
 */
import { Editor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, it } from 'vitest';
import { characterLimit } from '../../core/rich-text/character-limit';
import { pasteAsSummaryLines } from './paste-lines';

/** Pastes where the text says "|", then writes "!" where the caret is, or presses a key. */
function pasted(html: string, text: string, key?: string, formatted = '', limit = 5000): string {
  // Without its trailing node the editor adds no empty paragraph of its own behind a list, which
  // would blur what the paste has added.
  const editor = new Editor({
    extensions: [StarterKit.configure({ trailingNode: false }), characterLimit(limit)],
    content: html,
  });
  let caret = 0;
  editor.state.doc.descendants((node, at) => {
    const found = node.text?.indexOf('|') ?? -1;
    // A text node's position plus the index in it: in "<p>Hello |</p>" the text starts at 1 and
    // the mark is its character 6, so the caret is 7.
    if (found >= 0) caret = at + found;
  });
  editor.commands.deleteRange({ from: caret, to: caret + 1 });
  editor.commands.setTextSelection(caret);
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  clipboardData.setData('text/html', formatted);
  const isTaken = pasteAsSummaryLines(editor.view, { clipboardData } as ClipboardEvent);
  // Comes before the insertion, as in a browser: the listener left by the paste may delete the new
  // line first. The event itself types nothing.
  if (key) editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key }));
  editor.commands.insertContent(key ?? '!');
  const after = editor.getHTML();
  editor.destroy();
  return isTaken ? after : 'left to the editor';
}

const list = (...entries: string[]) =>
  `<ul>${entries.map((entry) => `<li><p>${entry}</p></li>`).join('')}</ul>`;

// Numbers count as marks only beside a neighbour: 2 and 3 make a list from 2, while 31 alone stays
// text. In a bullet list they stay in the words. "- 3 °C" behind a space is part of the sentence,
// but "- One" right behind "Done:" is an entry.
it.each([
  [
    '<p>|</p>',
    '2. One\r\n3. Two\r\n- Three\r\n',
    `<ol start="2"><li><p>One</p></li><li><p>Two</p></li></ol>${list('Three')}<p>!</p>`,
  ],
  [list('|'), '1. One\n2. Two', list('1. One', '2. Two', '!')],
  [
    '<p>|</p>',
    'Done:\n\n  - One\n• Two\nNext',
    `<p>Done:</p><p></p>${list('One', 'Two')}<p>Next</p><p>!</p>`,
  ],
  ['<p>|</p>', '31. December: crane\n- Permit', `<p>31. December: crane</p>${list('Permit')}<p>!</p>`],
  ['<p>|</p>', 'Tea\vat 3\u2028Soup', '<p>Tea</p><p>at 3</p><p>Soup</p><p>!</p>'],
  ['<p>Hello |</p>', 'world', '<p>Hello world</p><p>!</p>'],
  ['<p>Outside: |</p>', '- 3 °C', '<p>Outside: - 3 °C</p><p>!</p>'],
  ['<p>Done:|</p>', '- One', `<p>Done:</p>${list('One')}<p>!</p>`],
  ['<p>Hello |world</p>', 'big ', '<p>Hello big !world</p>'],
  ['<p>Hello |world</p>', 'river\nBig', '<p>Hello river</p><p>Big</p><p>!world</p>'],
  [list('One |'), 'more\n- Two', list('One more', 'Two', '!')],
  [list('One |line'), 'more ', list('One more !line')],
  ['<p>|</p>', '', 'left to the editor'],
])('into %s it pastes %j', (html, text, after) => {
  expect(pasted(html, text)).toBe(after);
});

// Punctuation takes the new line back, a letter does not. A double quote does so only where one is
// still open, as in 'Closed "GF-118'.
it.each([
  ['<p>Closed |</p>', ',', '<p>Closed GF-118,</p>'],
  [list('Closed |'), ' ', list('Closed GF-118 ')],
  ['<p>Closed |</p>', 'A', '<p>Closed GF-118</p><p>A</p>'],
  ['<p>Closed |</p>', "'", "<p>Closed GF-118'</p>"],
  ['<p>Closed "|</p>', '"', '<p>Closed "GF-118"</p>'],
  ['<p>Closed |</p>', '"', '<p>Closed GF-118</p><p>"</p>'],
])('goes on in %s behind a pasted word with the key %j', (html, key, after) => {
  expect(pasted(html, 'GF-118\n\n', key)).toBe(after);
});

// Only the first is left to the editor. The table has a tag that the summary lacks, and the last
// list has no data-pm-slice.
it.each([
  [
    '<meta charset="utf-8"><ol data-pm-slice="3 3 []"><li><p>Ropes &amp; lamps</p></li></ol>',
    'left to the editor',
  ],
  ['<table data-pm-slice="1 1 []"><tr><td><p>Ropes</p></td></tr></table>', '<p>Ropes</p><p>!</p>'],
  ['<ol><li>Ropes</li></ol>', '<p>Ropes</p><p>!</p>'],
])('keeps the numbers of own lines, as %j', (formatted, after) => {
  expect(pasted('<p>|</p>', 'Ropes', undefined, formatted)).toBe(after);
});

it('leaves the line in which a text ends that is too long, whatever is typed behind it', () => {
  // "Crane" and "Per" fill the 8 characters. The caret is then inside a line, so the space finds
  // no listener that would delete anything.
  expect(pasted('<p>|</p>', 'Crane\nPermit', ' ', '', 8)).toBe('<p>Crane</p><p>Per</p>');
});

it('gives copied entries of lists the marks that they had on their page', () => {
  const page =
    '<p>Tea</p><ol start="2"><li>Tea</li><li><p>Soup <img alt="🍵"></p><ul><li>hot</li></ul></li></ol><p>See 3.</p>';
  // The plain text has lost its marks. "Tea" stands there twice, and only the second is entry 2;
  // the nested "hot" becomes a list of its own.
  const after = pasted('<p>|</p>', 'Tea\n\nTea\nSoup 🍵\nhot\nSee 3.', undefined, page);
  expect(after).toBe(
    `<p>Tea</p><p></p><ol start="2"><li><p>Tea</p></li><li><p>Soup 🍵</p></li></ol>${list('hot')}<p>See 3.</p><p>!</p>`,
  );
});
