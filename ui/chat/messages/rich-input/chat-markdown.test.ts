/*
 * Tries both directions of ChatMarkdown against a real editor with the nodes of the chat, since
 * its schema has a say in what a text becomes. The first table goes from HTML to text, and the
 * second from text into the editor and back. The last test looks at the HTML in between, where a
 * mistake that both directions share would show.
 */
import { Editor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, test } from 'vitest';
import { withoutMarksOfText } from '../../../core/text/plain-signs';
import { chatEditorToMarkdown, chatMarkdownToEditorHtml } from './chat-markdown';
import { CHAT_KIT, CHAT_NODES } from './document';

function inEditor<Result>(html: string, read: (editor: Editor) => Result): Result {
  // With trailingNode on, StarterKit would put an empty paragraph behind a last block such as
  // code, and it would be written as one more line.
  const editor = new Editor({
    extensions: [StarterKit.configure({ trailingNode: false, ...CHAT_KIT }), ...CHAT_NODES],
    content: html,
    parseOptions: { preserveWhitespace: 'full' },
  });
  const result = read(editor);
  editor.destroy();
  return result;
}

// In the list that starts at 3, the empty entry between others keeps its number 4, so that the
// next is still 5, while the empty last one is left out. Empty bullets go wherever they stand.
test.each([
  ['<p></p>', ''],
  ['<p></p><p></p>', '\n'],
  ['<p>a<br>b</p>', 'a\nb'],
  ['<p>a<strong> b </strong>c<strong> </strong></p>', 'a **b** c '],
  ['<p><strong><em>a</em></strong></p>', '***a***'],
  ['<p><strong>a<s>b</s></strong><em>c<strong>d</strong></em></p>', '**a~~b~~***c**d***'],
  ['<p><a href="https://a.b/c"> <strong>a</strong></a> b</p>', ' [**a**](https://a.b/c) b'],
  ['<p><a href="https://a.b/my list (2).pdf">a</a></p>', '[a](https://a.b/my%20list%20(2).pdf)'],
  ['<p>a[i](x) b*c*d</p>', 'a[i](x) b*c*d'],
  ['<ol start="3"><li><p>a</p></li><li></li><li><p>b</p><p>c</p></li><li></li></ol>', '3. a\n4. \n5. b c'],
  ['<ul><li>a</li><li></li><li>b</li></ul><ol><li></li></ol><p>c</p>', '- a\n- b\nc'],
  ['<ul><li>a<ul><li>b</li></ul></li><li>c</li></ul>', '- a\n- b\n- c'],
  ['<blockquote><p>a</p><p></p><p>b</p></blockquote>', '> a\n> \n> b'],
  ['<pre><code>a ****\n  b</code></pre><h2>c</h2>', '```\na ****\n  b\n```\n## c'],
])('%s is written as %j', (html, text) => {
  expect(withoutMarksOfText(inEditor(html, chatEditorToMarkdown))).toBe(text);
});

// "1. August" below "1. July" would come back as "2. August" if both were one list. The 31 above
// them keeps countsOn from joining them, so each begins a list of its own.
test.each([
  '',
  '\n',
  'Two  blanks, <b>no bold</b> &amp; "quotes"',
  '**a** ***b*** ~~c~~ *d* `e`',
  '[**a**](https://a.b/c?d=*e*&f="g" onclick="h)',
  '2 * 3 * 4 ** 5 ** 6 ~~ 7 ~~ 8',
  '`a *b* **c** <d> 👍`, `**kwargs`',
  '- a\n- **b**\nc\n1. d\n2. e',
  '3. May\n3. June\n31. June\n1. July\n1. August',
  '1. January\n1.  February\n1. March\n\n1. April',
  '> a\n> \n> b',
  '```\n3. a *b * c*\n\n```\nd',
  '```js\n3. a *b * c*\n```',
  '# a \u2060##\n-b\n\u2060* c\n  \u2060- d\n---',
  'Well done 👍🏽 👩‍💻 🕶️ ✅!',
])('%j comes back from the editor as it was', (text) => {
  expect(inEditor(chatMarkdownToEditorHtml(text), chatEditorToMarkdown)).toBe(text);
});

test('the editor shows what it reads', () => {
  const text = '3. ***a***\n9. b~~c~~\n> `*d*`\n>*e* ✅\n```\nf\n```\n# g <b> 2*3*4';
  expect(inEditor(chatMarkdownToEditorHtml(text), (editor) => editor.getHTML())).toBe(
    [
      '<ol start="3"><li><p><strong><em>a</em></strong></p></li></ol><ol start="9"><li><p>b<s>c</s></p></li></ol>',
      '<blockquote><p><code>*d*</code><br><em>e</em> ',
      '<img data-glyph="✅" src="/custom-emojis/rivive_verified.gif" alt="✅" class="rivive-emoji" draggable="false">',
      '</p></blockquote><pre><code>f</code></pre><h1>g &lt;b&gt; 2*3*4</h1>',
    ].join(''),
  );
});
