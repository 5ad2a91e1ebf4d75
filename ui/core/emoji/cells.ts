import names from 'generated:emoji-names';
import { resolveAssetUrl } from '../assets';
import { holdsWords, plainLetters } from '../text';
import { customEmojiTable, findCustomEmoji, getCustomEmojiUrl } from './custom';
import { COLUMNS } from './sheets';
import { standardEmojiUrl } from './standard';

/** An emoji to choose. */
export interface Cell {
  emoji: string;
  /** Of a custom emoji. */
  name?: string;
  label: string;
  /** Of its picture, or of the sheet on which it has this place. */
  url?: string;
  place?: number;
}

const customCell = ({ name, alias }: { name: string; alias: string }): Cell => ({
  emoji: alias,
  name,
  label: name.replace('rivive_', '').replaceAll('_', ' '),
  url: getCustomEmojiUrl(name),
});

const CUSTOM = customEmojiTable.map((emoji) => ({ cell: customCell(emoji), words: emoji.keywords }));

const STANDARD = names.split('\n\n').map((group, number) => {
  const url = resolveAssetUrl(`emoji/sheet-${number}.png`);
  return group.split('\n').map((line, place) => {
    const [emoji = '', text = ''] = line.split(/ (.*)/s);
    const [label = '', words = ''] = text.split('|');
    return { cell: { emoji, label, url, place }, words };
  });
});

const GROUPS = ['Smileys', 'People', 'Nature', 'Food', 'Places', 'Activities', 'Objects', 'Symbols'];
const SECTIONS = [CUSTOM, ...STANDARD];
/** What the sections of the picker are called, in their order. */
export const SECTION_NAMES = ['Recent', 'Rivive', ...GROUPS];

const cellOf = (emoji: string): Cell => {
  const custom = findCustomEmoji(emoji.replaceAll(':', ''));
  return custom ? customCell(custom) : { emoji, label: emoji, url: standardEmojiUrl(emoji) };
};

export type Row = { key: string; section: number } & ({ title: string } | { cells: Cell[] });

function rowsOf(cells: Cell[], section: number): Row[] {
  const title = SECTION_NAMES[section] ?? 'Found';
  const rows: Row[] = [{ key: `${section}`, section, title }];
  for (let n = 0; n < cells.length; n += COLUMNS)
    rows.push({ key: `${section}:${n}`, section, cells: cells.slice(n, n + COLUMNS) });
  return cells.length > 0 ? rows : [];
}

/** How far a text is from what was searched for: as a word of it, as the beginning of one, or somewhere. */
function distanceOf(text: string, search: string): number {
  const words = ` ${plainLetters(text)} `;
  if (words.includes(` ${search} `)) return 0;
  return words.includes(` ${search}`) ? 1 : 2;
}

/** What the picker shows: everything in its sections, or what a search finds, the best first. */
export function findEmoji(search: string, recent: string[]): Row[] {
  const sought = plainLetters(search).trim();
  if (!sought)
    return [recent.map(cellOf), ...SECTIONS.map((section) => section.map(({ cell }) => cell))].flatMap(
      rowsOf,
    );
  const found = SECTIONS.flat().flatMap(({ cell, words }) => {
    if (!holdsWords(`${cell.label} ${words}`, sought)) return [];
    return { cell, rank: Math.min(distanceOf(cell.label, sought), distanceOf(words, sought) + 0.5) };
  });
  const cells = found.sort((a, b) => a.rank - b.rank).map(({ cell }) => cell);
  return rowsOf(cells, SECTION_NAMES.length);
}
