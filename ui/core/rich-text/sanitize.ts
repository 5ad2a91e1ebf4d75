const SUMMARY_ALLOWED_TAGS = new Set(
  'p br b i em strong u s strike ul ol li h1 h2 h3 h4 h5 h6 blockquote pre code span div a'.split(' '),
);

const SUMMARY_ALLOWED_ATTRIBUTES: Record<string, string[]> = {
  a: ['href', 'title', 'target', 'rel'],
  ol: ['start'],
  span: ['class'],
  div: ['class'],
  p: ['class'],
  code: ['class'],
  pre: ['class'],
};

const BLOCKED_URL_SCHEMES = ['javascript:', 'data:', 'vbscript:', 'file:'];

const ESCAPED: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#x27;',
  '/': '&#x2F;',
};

const escapeHtmlText = (text: string) => text.replace(/[&<>"'/]/g, (character) => ESCAPED[character] ?? '');

function neutraliseUnsafeHref(href: string): string {
  // As browsers read an address: without control characters around it, or tabs and line breaks anywhere.
  const read = href.replace(/^[\0- ]+|[\t\n\r]/g, '').toLowerCase();
  return BLOCKED_URL_SCHEMES.some((scheme) => read.startsWith(scheme)) ? '#' : href;
}

function attributesOf(element: Element, tag: string): string {
  const kept = [...element.attributes]
    .map(({ name, value }) => ({ name: name.toLowerCase(), value }))
    .filter(({ name }) => SUMMARY_ALLOWED_ATTRIBUTES[tag]?.includes(name))
    .map(({ name, value }) => ({ name, value: name === 'href' ? neutraliseUnsafeHref(value) : value }));
  const leadsAway = kept.some(({ name, value }) => name === 'href' && !value.startsWith('#'));
  return kept
    .filter(({ name }) => !(leadsAway && name === 'rel'))
    .map(({ name, value }) => {
      const safeRel = leadsAway && name === 'href' ? ' rel="noopener noreferrer"' : '';
      return `${safeRel} ${name}="${escapeHtmlText(value)}"`;
    })
    .join('');
}

/** What parts the cells and rows of a table, of which only the words are left. */
const APART = new Map([
  ['td', ' '],
  ['th', ' '],
  ['tr', '<br />'],
  ['tbody', '<br />'],
  ['tfoot', '<br />'],
]);

function written(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return escapeHtmlText(node.textContent ?? '');
  if (node.nodeType !== Node.ELEMENT_NODE) return '';
  const element = node as Element;
  const tag = element.tagName.toLowerCase();
  const inner = () => [...element.childNodes].map(written).join('');
  if (!SUMMARY_ALLOWED_TAGS.has(tag))
    return ((element.previousElementSibling && APART.get(tag)) ?? '') + inner();
  const start = `<${tag}${attributesOf(element, tag)}`;
  return tag === 'br' ? `${start} />` : `${start}>${inner()}</${tag}>`;
}

/** The body of a document from elsewhere. Nothing in it was run or loaded. */
export function parseHtml(html: string): HTMLElement {
  const parsed = new DOMParser().parseFromString(html, 'text/html');
  // A form's fields and a document's pictures hide its own properties under their names: `<input name="childNodes">`.
  const named: NodeListOf<Element> = Document.prototype.querySelectorAll.call(parsed, '[id], [name]');
  for (const element of named)
    for (const name of ['id', 'name']) Element.prototype.removeAttribute.call(element, name);
  return parsed.body;
}

/** Rich text from the server, with nothing left in it but formatting and links: safe to insert as markup. */
export function sanitizeSummaryHtml(html: string | null | undefined): string {
  return html ? [...parseHtml(html).childNodes].map(written).join('') : '';
}
