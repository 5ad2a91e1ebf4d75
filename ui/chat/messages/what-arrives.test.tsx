/*
 * Takes texts through the way of a chat message and compares what stands in the writer's field
 * with what a reader sees. `inField` mounts the input, lets a test type, paste or run commands in
 * its editor, and returns the text it holds and the lines it shows. `drawn` renders a text as a
 * message. Both get their lines from `seen`, so field and message can be compared line by line.
 * Some tests run over random texts whose seeds are the same each time, the others over single
 * texts.
 */
import { act, render } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { randomPlainText, randomText, seen, WRITING } from '../../core/rich-text/written-and-seen';
import { randomFrom } from '../../core/text/random';
import { prepareSendText } from './composer/send-text';
import { mentionIdsToNames, mentionNamesToIds } from './item/edit-mentions';
import { writePlainText } from './rich-input/lines';
import { RichChatInput } from './rich-input/RichChatInput';
import { MarkdownMessage } from './text/MarkdownMessage';

const drawn = (view: ReactNode): string[] => {
  const { container, unmount } = render(view);
  // Has to be read before `unmount`, which empties the container.
  const lines = seen(container);
  unmount();
  return lines;
};

/** Writes in a field that begins with a text, and tells what it shows and what it holds. */
function inField(value: string, write?: (editor: Editor) => void) {
  // Stays the starting value until the field reports a change.
  let text = value;
  // `value` is only the start: what is written lands in `text` and is not passed back into the
  // field.
  const field = (
    <RichChatInput
      value={value}
      onChange={({ target }) => {
        text = target.value;
      }}
    />
  );
  const { container, unmount } = render(field);
  // Tiptap hangs its editor on the element it edits, which is how the tests get hold of it.
  const input = container.querySelector('[role=textbox]') as HTMLElement & { editor: Editor };
  // `act` lets React finish its updates before the lines are read.
  act(() => write?.(input.editor));
  const lines = seen(input);
  unmount();
  return { text, lines };
}

/** Blanks around a message are not sent. */
const trimmed = ([first = '', ...lines]: string[]): string[] => [first.trimStart(), ...lines];

it.each(['typed', 'pasted'] as const)(
  'whoever reads, forwards, resumes or edits a text sees what was %s',
  (way) => {
    for (let seed = 1; seed <= 100; seed += 1) {
      const text = randomText(randomFrom(seed * 7919));
      const written = inField('', (editor) => WRITING[way](editor, text));
      const sent = prepareSendText(written.text, [], []);
      const edited = mentionIdsToNames(sent, {});
      // `text` stands on both sides only so that a failure shows the sample. `resumed` puts the
      // held text into a new field, which must show the same lines. `stored` is the sent text
      // after its mentions went from ids to names and back, and must not differ in a single
      // character.
      expect({
        text,
        read: trimmed(drawn(<MarkdownMessage text={sent} />)),
        resumed: inField(written.text).lines,
        stored: mentionNamesToIds(edited.text, edited.ids, {}),
      }).toEqual({ text, read: trimmed(written.lines), resumed: written.lines, stored: sent });
    }
  },
);

it.each([
  '# 5 of *.js and *.ts',
  'a*b*c\n~~d~~ `e`',
  '5. I disagree\nB. Brown __init__',
  '    2 * 3',
  '[map](https://a.test) of __init__',
  '![map](https://a.test/a.png)',
])('readers see "%s" as it stands in a field that formats nothing', (text) => {
  const read = drawn(<MarkdownMessage text={writePlainText(text)} />);
  expect(read).toEqual(text.split('\n'));
});

it.each([
  '- 3 degrees',
  '> 5 people',
  '>5',
  '+ 1',
  '* * *',
  '---',
  '5.',
  '# 5',
  '```not code',
  '~~~ about 5',
])('in such a field "%s" begins no list, quote or code', (text) => {
  const { container } = render(<MarkdownMessage text={writePlainText(text)} />);
  // The bullet of a list is not part of the text content, so a text that turned into a list would
  // lose its sign here.
  expect(container.textContent).toBe(text);
});

it('in such a field a number behind an "@" is a price', () => {
  expect(writePlainText('2 clamps @12')).toBe('2 clamps @\u206312');
});

it.each(['typed', 'pasted'] as const)('signs that format nothing stay where they were %s', (way) => {
  for (let seed = 1; seed <= 40; seed += 1) {
    const text = randomPlainText(randomFrom(seed * 7919));
    expect(inField('', (editor) => WRITING[way](editor, text)).lines).toEqual([text]);
  }
});

it.each([
  '+ £4.50 for the post',
  '+ Owen and Leila',
  '^(ab)*$ or [cd]*',
  '"*" or ["*"]',
  'tide-*-log, tide-*-old',
  '=19%*B2*C2',
  'grep ".*tide.*" logs/*amber*',
  '    # every third sample',
  'Calls go to *21*01632960415#, the safe opens by *22*33#',
])('"%s" arrives as it was typed', (text) => {
  const { text: written, lines } = inField('', (editor) => WRITING.typed(editor, text));
  const read = drawn(<MarkdownMessage text={prepareSendText(written, [], [])} />);
  // The field keeps blanks at the start, the reader does not get them: "    # every third sample"
  // arrives as "# every third sample".
  expect({ lines, read }).toEqual({ lines: [text], read: [text.trim()] });
});

it.each(['>>> read_level(amber)', '> 20 kg', '> £500', '- >5 people', '- --'])(
  'the signs of "%s" reach readers',
  (text) => {
    for (const way of ['typed', 'pasted'] as const) {
      const { text: sent } = inField('', (editor) => WRITING[way](editor, text));
      const { container } = render(<MarkdownMessage text={sent} />);
      // "- >5 people" does become a list item, so its bullet is missing from the text content and
      // ">5 people" is left. The "> " of "> 20 kg" has to stay.
      expect(container.textContent).toBe(text.replace(/^- /, ''));
    }
  },
);

it('a link leaves the "!" in front of it there', () => {
  const { text } = inField('', (editor) => WRITING.typed(editor, 'It is open![Map](https://a.test/map)'));
  const { container } = render(<MarkdownMessage text={text} />);
  // Right before a link in Markdown, "!" would make it an image, and "Map" would not be text any
  // more.
  expect(container.textContent).toBe('It is open!Map');
});

it('words behind pasted code stand below it', () => {
  const { text } = inField('', (editor) => {
    WRITING.pasted(editor, '```\nls\n```');
    WRITING.typed(editor, 'Run it');
  });
  expect(text).toBe('```\nls\n```\nRun it');
});

it('a line whose mark was taken away by Backspace stays one', () => {
  const { text } = inField('', (editor) => {
    WRITING.typed(editor, '- Two gauges\n');
    // The line break has begun a second item, and this key takes its mark away. The event goes
    // straight to the element on which the editor listens.
    editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace' }));
    WRITING.typed(editor, 'Thank you!');
  });
  expect(text).toBe('- Two gauges\nThank you!');
});

it.each(['- 5 °C at night', '* without tax', '> 5 kg'])(
  'readers see "%s" as it stands once its list or quote was taken back',
  (text) => {
    const { text: sent } = inField('', (editor) => {
      WRITING.typed(editor, text.slice(0, 2));
      // The first two characters, such as "- ", have just begun a list or quote. This turns it
      // back into the characters typed, which is why the text is written in two parts.
      editor.commands.undoInputRule();
      WRITING.typed(editor, text.slice(2));
    });
    const { container } = render(<MarkdownMessage text={sent} />);
    expect(container.textContent).toBe(text);
  },
);

it.each([
  '9. one\n10. two\n11. three',
  '- one\n- two',
  '3. May\n3. June\n15. June\n30. June\n1. July\n1. August',
  '1. Bank\n2. 5. Street',
  '1. January\n1. February\n1. March',
  '~~~~ about 5\nand a*b*c',
])('%j has each mark once', (text) => {
  // Only bullets look different once drawn. Numbers must stay as written, even where they repeat
  // or jump, as in "3. June" and "15. June".
  const seenLines = text.replaceAll('- ', '• ').split('\n');
  for (const way of ['typed', 'pasted'] as const) {
    const { text: sent, lines } = inField('', (editor) => WRITING[way](editor, text));
    const read = drawn(<MarkdownMessage text={sent} />);
    expect({ way, lines, read }).toEqual({ way, lines: seenLines, read: seenLines });
  }
});

it('signs alone in a line are no heading', () => {
  const { text, lines } = inField('', (editor) => WRITING.typed(editor, 'one\n###\ntwo'));
  expect(drawn(<MarkdownMessage text={text} />)).toEqual(lines);
});

it('a text from Windows is pasted with its own lines and no others', () => {
  // A "\r\n" is one line break, not two, and the empty line stays.
  expect(inField('', (editor) => WRITING.pasted(editor, 'one\r\ntwo\r\n\r\nthree')).text).toBe(
    'one\ntwo\n\nthree',
  );
});

// Each case is what is pasted and what the field then holds. In the second, an invisible U+2060
// stands before the signs of the first two lines, while the block that begins with words stays as
// it was, its "> 20 kg" included.
it.each([
  ['3. May', 'Until 3. May'],
  ['\n> 20 kg\n> 2.5 m\n\n> We had\n> 20 kg', 'Until \n\u2060> 20 kg\n\u2060> 2.5 m\n\n> We had\n> 20 kg'],
  ['<ol><li>one</li><li>two</li></ol>', 'Until \n1. one\n2. two'],
  [
    '<ol><li>Vans<ul><li>blue</li><li>red<ol><li>old</li></ol></li></ul>both</li><li>Keys</li><ul><li>two</li></ul><li>Maps</li></ol>',
    'Until \n1. Vans\n- blue\n- red\n- old\nboth\n2. Keys\n- two\n3. Maps',
  ],
  [
    '<table><tr><td>Gauge</td><td>Level</td></tr><tr><td>Tarn</td><td>1.4</td></tr></table>',
    'Until \n| Gauge | Level |\n| --- | --- |\n| Tarn | 1.4 |',
  ],
  ['<div>Tuesday.</div><div><br></div><div>Ines</div>', 'Until Tuesday.\n\nInes'],
])('%j keeps its marks and lines where it is pasted behind words', (pasted, text) => {
  // A sample that begins with "<" is pasted as HTML, any other as plain text. `void` drops the
  // result, as `write` returns nothing.
  const paste = ({ view }: Editor) =>
    void (pasted.startsWith('<') ? view.pasteHTML(pasted) : view.pasteText(pasted));
  // The paste begins in the middle of a line: "3. May" simply goes on there, while lists, tables
  // and quotes start on a new one.
  expect(inField('Until ', paste).text).toBe(text);
});
