/** What a page shows by its layout alone is no part of the text that is copied there. Here it becomes one. */

import { boxOf } from './list-marks';
import { parseHtml } from './sanitize';

/** Words that stand apart, as a name and the hour beside it, would run together. Hidden ones would show. */
function keepApart(body: HTMLElement): void {
  for (const element of body.querySelectorAll<HTMLElement>('[style*="display"]')) {
    const { display } = element.style;
    if (display === 'none') element.remove();
    if (/flex|grid/.test(display)) for (const part of element.children) part.after(' ');
    if (/^(flex|grid|block)$/.test(display))
      for (const side of ['before', 'after'] as const) element[side](' ');
  }
}

const INDENTED = /\n[ \t]+\S/;
const ENTRIES = /^\s*(?:[-*+]|\d+[.)])\s/m;

const isLine = (node: Node): boolean =>
  node instanceof HTMLElement &&
  /^(br|div|p)$/.test(node.localName) &&
  (node.textContent === '' || !node.querySelector('br, div, p'));

/** Code editors copy each line as a block, in which the blanks at its start would be lost. Notes that they copy are a text. */
function keepIndented(body: HTMLElement): void {
  for (const lines of body.querySelectorAll<HTMLElement>('div[style*="white-space"]')) {
    const text = [...lines.children].map(({ textContent }) => textContent).join('\n');
    const areLines = lines.style.whiteSpace === 'pre' && [...lines.childNodes].every(isLine);
    if (!areLines || !INDENTED.test(text) || ENTRIES.test(text)) continue;
    const code = document.createElement('pre');
    code.textContent = text;
    lines.replaceWith(code);
  }
}

const PLAIN_SIGNS = '0123456789+-−()';
const RAISED = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁽⁾';
const LOWERED = '₀₁₂₃₄₅₆₇₈₉₊₋₋₍₎';
const OWN_SIGNS: Record<string, string> = { sup: RAISED, super: RAISED, sub: LOWERED };

/** In one line with the others, "10³" would be 103, and a price with the number of a note ten times as high. */
function keepRaised(body: HTMLElement): void {
  for (const element of body.querySelectorAll<HTMLElement>('sup, sub, [style*="vertical-align"]')) {
    const signs = OWN_SIGNS[element.style.verticalAlign] ?? OWN_SIGNS[element.localName];
    const { textContent } = element;
    if (signs && /^[\d\s,+−()-]+$/.test(textContent))
      element.textContent = textContent.replace(
        /[^\s,]/g,
        (sign) => signs[PLAIN_SIGNS.indexOf(sign)] ?? sign,
      );
  }
}

/** Office programs write ":)", "-->" and bullets as letters in a font of signs. Readers would see a "J" behind a sentence. */
const LETTERS = 'JKLàßèçóüûþý¨oq§nlØv';
const PICTURED = [...'🙂😐🙁→←→←↔✓✗☑☒☐☐☐▪■●➢❖'];

function keepPictured(body: HTMLElement): void {
  for (const element of body.querySelectorAll<HTMLElement>('[style*="Wingdings"]')) {
    const letter = element.textContent.trim();
    const isLetter = letter.length === 1 && /^\W*Wingdings/.test(element.style.fontFamily);
    const sign = isLetter && PICTURED[LETTERS.indexOf(letter)];
    if (sign) element.textContent = element.textContent.replace(letter, sign);
  }
}

const letterOf = (number: number): string =>
  (number > 26 ? letterOf(Math.floor((number - 1) / 26)) : '') +
  String.fromCharCode(97 + ((number - 1) % 26));

const ROMAN = Object.entries({ x: 10, ix: 9, v: 5, iv: 4, i: 1 });
function romanOf(number: number): string {
  const [sign, worth] = ROMAN.find(([, value]) => value <= number) ?? ['', number];
  return sign + (number > worth ? romanOf(number - worth) : '');
}

/** How a list counts, by its `type` and by its style. */
const COUNTS: [kind: RegExp, write: (number: number) => string][] = [
  [/^(A|upper-(alpha|latin))$/, (number) => letterOf(number).toUpperCase()],
  [/^(a|lower-(alpha|latin))$/, letterOf],
  [/^(I|upper-roman)$/, (number) => romanOf(number).toUpperCase()],
  [/^(i|lower-roman)$/, romanOf],
];

/** Writes in front of the first word of an element. */
export function beginWith(words: string, element: Element): void {
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()?.textContent?.trim() === '');
  const { currentNode } = texts;
  if (currentNode !== element) currentNode.textContent = words + currentNode.textContent?.trimStart();
}

/** Lists count in steps here, by numbers. What "see b)" or "No. 12" is about stands in the words of its entry. */
function keepCounted(body: HTMLElement): void {
  for (const list of body.querySelectorAll('ol')) {
    const entries = [...list.children].filter((entry) => entry instanceof HTMLLIElement);
    const kind = list.style.listStyleType || entries[0]?.style.listStyleType || list.type;
    const [, write = String] = COUNTS.find(([name]) => name.test(kind)) ?? [];
    let number = list.start - 1;
    const numbers = entries.map((entry) => {
      number = entry.value || number + 1;
      return number;
    });
    const [first = 1] = numbers;
    if (write === String && numbers.every((one, at) => one === first + at)) {
      // Of a list that was copied in part, its own start is not there.
      list.start = first;
      continue;
    }
    const bullets = document.createElement('ul');
    for (const [at, entry] of entries.entries()) beginWith(`${write(numbers[at] ?? 0)}. `, entry);
    bullets.append(...list.childNodes);
    list.replaceWith(bullets);
  }
}

/** Tables have no title of their own here. */
function keepTitles(body: HTMLElement): void {
  for (const title of body.querySelectorAll('caption')) {
    const line = document.createElement('p');
    line.append(...title.childNodes);
    title.closest('table')?.before(line);
    title.remove();
  }
}

/** Mails are laid out in tables. The list of prices within one would come apart, as no cell holds a table here. */
function keepTables(body: HTMLElement): void {
  for (const table of body.querySelectorAll('table')) {
    if (!table.querySelector('table')) continue;
    const cells = [...table.querySelectorAll('td, th')].filter((cell) => cell.closest('table') === table);
    const lines = cells.map((cell) => {
      const line = document.createElement('div');
      line.append(...cell.childNodes);
      return line;
    });
    table.replaceWith(...lines.filter(({ textContent }) => textContent.trim()));
  }
}

/** Without its box, what is paid would look like what is not. */
function keepTicked(body: HTMLElement): void {
  for (const box of body.querySelectorAll<HTMLInputElement>('input[type="checkbox"]'))
    box.replaceWith(box.defaultChecked ? '[x] ' : '[ ] ');
  for (const entry of body.querySelectorAll('li[aria-checked]')) beginWith(boxOf(entry), entry);
}

/** What begins and ends lines of its own. */
export const BLOCKS =
  'address, article, aside, blockquote, dd, div, dl, fieldset, figcaption, figure, footer, form, ' +
  'h1, h2, h3, h4, h5, h6, header, hr, ol, p, pre, section, table, ul';
/** An editor takes them for parts of a line. */
const OTHER_BLOCKS = 'center, details, legend, main, nav, summary';

/** Words below a heading that were copied without the element around both would lose the blanks between them. */
function keepLines(body: HTMLElement): void {
  const elements = [...body.querySelectorAll<HTMLElement>(OTHER_BLOCKS)];
  if (body.querySelector(BLOCKS)) elements.push(body);
  for (const element of elements) {
    const line = document.createElement('div');
    line.append(...element.childNodes);
    element.append(line);
  }
}

const lineOf = (text: Text): Element | null | undefined =>
  text.parentElement?.closest(`li, td, th, ${BLOCKS}, ${OTHER_BLOCKS}`);

/** A row that was copied without the element around it has lost its layout. The plain text still has its words apart. */
function keepApartAsIn(plain: string, body: HTMLElement): void {
  const seen = plain.replace(/\s+/g, ' ');
  const nodes = document.createTreeWalker(body);
  let before: Text | undefined;
  while (nodes.nextNode()) {
    const { currentNode: node } = nodes;
    if (node instanceof HTMLBRElement) before = undefined;
    if (!(node instanceof Text)) continue;
    const [last] = (before && lineOf(before) === lineOf(node) && /\S+$/.exec(before.data)) || [];
    const [next] = /^\S+/.exec(node.data) ?? [];
    if (last && next && !seen.includes(last + next) && seen.includes(`${last} ${next}`))
      node.data = ` ${node.data}`;
    before = node;
  }
}

const KEEPERS = [
  keepIndented,
  keepApart,
  keepRaised,
  keepPictured,
  keepCounted,
  keepTitles,
  keepTicked,
  keepTables,
  keepLines,
];

/** What was copied in a text of this application says all of it already. `plain` is the same without its formats. */
export function asSeen(html: string, plain = ''): string {
  if (html.includes('data-pm-slice')) return html;
  const body = parseHtml(html);
  keepApartAsIn(plain, body);
  for (const keep of KEEPERS) keep(body);
  return body.innerHTML;
}
