import { strToU8, zipSync } from 'fflate';
import { beforeEach, expect, it } from 'vitest';
import { fire } from '../../core/events';
import { currentScope } from '../core/scope';
import { addKnowledgeDocument, listKnowledgeDocuments, removeKnowledgeDocument } from './documents';
import { countKnowledgeDocuments } from './on-device';
import { chunkKnowledgeDocument, tokenizeForSearch } from './passages';
import { addKnowledgeFile, readKnowledgeFile } from './read-file';
import { rankKnowledgePassages } from './search';
import { knowledgeTools } from './tools';

beforeEach(() => localStorage.clear());

const documentOf = (text: string, title = 'Handbook') => ({ id: title, title, text, addedAt: '' });
const fileOf = (name: string, content: string | Uint8Array) => new File([content as BlobPart], name);
const wordFile = (text: string, part = 'word/document.xml') =>
  fileOf('Leave.docx', zipSync({ [part]: strToU8(text) }));

it('keeps cleaned documents under their company until they are removed', () => {
  const first = addKnowledgeDocument(' Leave Policy ', '\0 a \t\r\nb\r\r\r\rc\u0007 ', 'Leave.txt');
  expect(first).toMatchObject({ title: 'Leave Policy', text: 'a\nb\n\nc', fileName: 'Leave.txt' });
  const second = addKnowledgeDocument('', 'x');
  expect(second.title).toBe('Untitled');
  addKnowledgeDocument('Other', 'y', undefined, '9:9');
  expect(countKnowledgeDocuments()).toBe(2);
  // Both were made in the same moment.
  removeKnowledgeDocument(first.id);
  expect(listKnowledgeDocuments()).toEqual([second]);
});

it('tells documents of one title apart', () => {
  const titles = ['old', 'new', 'newest'].map((text) => addKnowledgeDocument('Leave', text).title);
  expect(titles).toEqual(['Leave', 'Leave (2)', 'Leave (3)']);
});

it('refuses what is empty, too long or more than fits', () => {
  const add = (length: number) => () => addKnowledgeDocument('x', 'x'.repeat(length));
  expect(add(0)).toThrow('That document has no readable text.');
  expect(add(300_001)).toThrow(
    'That document is too long (300k characters; the limit is 300k). Split it into smaller parts.',
  );
  for (let n = 0; n < 3; n++) add(300_000)();
  add(100_000)();
  expect(add(200_001)).toThrow('Company knowledge is full on this device. Remove a document first.');
  add(200_000)();
  expect(listKnowledgeDocuments()).toHaveLength(5);
});

it.each([
  ['notes.MD', '# a &amp; b', '# a &amp; b'],
  ['utf-8.csv', '\uFEFFGröße;€', 'Größe;€'],
  ['ansi.csv', Uint8Array.of(0x47, 0x72, 0xf6, 0xdf, 0x65), 'Größe'],
  ['utf-16.txt', Uint8Array.of(0xff, 0xfe, 0xf6, 0x00), 'ö'],
  [
    'a.html',
    '<style>p {}</style><H1 class="x">Fees</H1><p>5&nbsp;&lt; 6 &amp;lt; &rsquo;<br/>b</p>',
    'Fees\n 5 < 6 &lt; ’\nb\n',
  ],
])('reads the text of %s', async (name, content, text) => {
  expect((await readKnowledgeFile(fileOf(name, content))).trim()).toBe(text.trim());
});

it('reads what a Word file shows', async () => {
  const text =
    '<w:p><w:r><w:t>A &amp;amp; B</w:t><w:tab/><w:t>c</w:t><w:br w:type="page"/></w:r></w:p>' +
    '<w:p><w:del><w:r><w:delText>30 days</w:delText></w:r></w:del><w:r><w:t>20 days</w:t></w:r></w:p>' +
    `<w:tbl>${'<w:tr><w:tc><w:p>Oslo</w:p></w:tc><w:tc><w:p>180</w:p></w:tc></w:tr>'.repeat(2)}</w:tbl>`;
  expect(await readKnowledgeFile(wordFile(text))).toBe('A &amp; B\tc\n\n20 days\nOslo\t180\t\nOslo\t180\t\n');
  for (const broken of [wordFile(text, 'x'), fileOf('Leave.docx', 'x'), fileOf('Leave.docx', '')])
    await expect(readKnowledgeFile(broken)).rejects.toThrow("That Word file couldn't be read.");
});

it('reads a PDF through the code that can, and no other kind of file nor one of 50 MB', async () => {
  const huge = Object.defineProperty(fileOf('a.txt', 'x'), 'size', { value: 50_000_000 });
  await expect(readKnowledgeFile(huge)).rejects.toThrow('a.txt is larger than 20 MB.');
  const pdf = fileOf('Report.PDF', 'x');
  expect(await readKnowledgeFile(pdf, async ({ name }) => `text of ${name}`)).toBe('text of Report.PDF');
  await expect(readKnowledgeFile(pdf)).rejects.toThrow("PDFs can't be read here.");
  for (const name of ['notes', 'sheet.xlsx'])
    await expect(readKnowledgeFile(fileOf(name, 'x'))).rejects.toThrow(
      `${name}: add a .txt, .md, .markdown, .csv, .json, .html, .htm, .docx, .pdf file.`,
    );
});

it('gives a file to no other company than the one in which it was chosen', async () => {
  const adding = addKnowledgeFile(fileOf('Report.pdf', 'x'), async () => {
    fire('workspace:changed');
    return 'text';
  });
  await expect(adding).rejects.toThrow('The workspace has changed');
  expect(countKnowledgeDocuments()).toBe(0);
  expect((await addKnowledgeFile(fileOf('Q3.report.txt', 'x'))).title).toBe('Q3.report');
});

it('finds words by their stems', () => {
  expect(tokenizeForSearch('The policies of 14 classes: days, bus, status, analysis!')).toEqual([
    'policy',
    '14',
    'class',
    'day',
    'bus',
    'status',
    'analysis',
  ]);
});

it.each([
  ['年假', '员工每年有二十五天年假。', '停车是免费的。'],
  ['छुट्टी', 'हर साल छुट्टी के 25 दिन', 'पार्किंग मुफ़्त है'],
  ['ลา', 'พนักงานลาได้ 25 วัน', 'ที่จอดรถฟรี'],
])('finds %s also where words have no blanks between them or marks on them', async (query, text, other) => {
  const found = await rankKnowledgePassages(query, [documentOf(other, 'A'), documentOf(text, 'B')]);
  expect(found.map(({ title }) => title)).toEqual(['B']);
});

it('cuts a document into passages that know their heading', () => {
  const long = `${'One sentence. '.repeat(100)}${'x'.repeat(1000)} end`;
  const passages = chunkKnowledgeDocument(
    documentOf(`## Annual leave\n\n20 days.\n\n${'a '.repeat(440)}.\n\nContact details:\n\n${long}`),
  ).map(({ text }) => text);
  expect(passages[0]).toBe('Annual leave\n## Annual leave\n\n20 days.');
  expect(passages[1]).toMatch(/^Annual leave\na a a .*\n\nContact details:$/s);
  const rest = passages.slice(2).map((text) => text.replace('Annual leave\n', ''));
  expect(rest[0]).toMatch(/^One sentence\..*One sentence\.$/);
  for (const text of rest) expect(text.length).toBeLessThanOrEqual(901);
  expect(rest.join(' ').replace(/\s/g, '')).toBe(long.replace(/\s/g, ''));
});

it('ranks by rare words and by the phrase itself', async () => {
  const documents = [
    documentOf('Leaves are granted by the manager.', 'A'),
    documentOf('You carry over annual things. Leave it.', 'B'),
    documentOf('Annual leave carry over is five days.', 'C'),
    documentOf('Parking is free.', 'D'),
  ];
  const titles = async (query: string) =>
    (await rankKnowledgePassages(query, documents)).map(({ title }) => title);
  expect((await titles('annual leave carry over'))[0]).toBe('C');
  expect((await titles('leave')).sort()).toEqual(['A', 'B', 'C']);
  expect(await titles('the')).toEqual([]);
  const same = ['1', '2'].map((title) => ({ ...documentOf('Parking is free.', 'P'), id: title }));
  expect(await rankKnowledgePassages('parking', same)).toHaveLength(2);
});

it('answers from the documents of the company that asked', async () => {
  const search = (query: unknown) => knowledgeTools.search_knowledge?.({ query }, currentScope());
  expect(await search('leave')).toMatchObject({ summary: 'No documents' });
  addKnowledgeDocument('Other', 'Leave is 99 days.', undefined, '9:9');
  expect(await search('leave')).toMatchObject({ summary: 'No documents' });
  addKnowledgeDocument('Leave Policy', 'Leave is 20 days.');
  const found = await search(' leave ');
  expect(found?.summary).toBe('1 passages · Leave Policy');
  expect(found?.text).toMatch(/say so\.\n\n\[1\] From "Leave Policy":\nLeave is 20 days\.$/);
  expect(await search(undefined)).toMatchObject({ summary: 'No match' });
});
