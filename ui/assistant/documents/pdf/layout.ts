/*
 * Places markdown blocks below each other on A4 pages and gives back the drawing commands of each
 * page. A cursor holds the height down to which the current page is filled; it falls as blocks are
 * added, and returns to the top when a new page begins. Each type of block goes to its own method,
 * which wraps its text, makes room and then draws on the last page. Page numbers are written after
 * the last block, because they name the total.
 */
import { lacksTitle, linesOfCode, type MarkdownBlock, type MarkdownCell, plainTextOfRuns } from '../markdown';
import type { Fonts } from './fonts';
import { type Line, lineOf, type TextForm, textCommand, wrapCode, wrapPdfLines } from './text';

/** An A4 page, in points from its lower left corner. */
const LEFT = 56;
const WIDTH = 483.28;
const RIGHT = LEFT + WIDTH;
const TOP = 785.89;
const BOTTOM = 56;

const BLACK = '0 0 0';
const BRAND = '0.07 0.44 0.36';
const BODY: TextForm = { style: 'regular', size: 10.5, colour: BLACK };
const CODE: TextForm = { style: 'code', size: 9, colour: '0.2 0.2 0.2' };
const HEADING_SIZES = [20, 15, 13, 12, 11, 11];

const CELL_LINE = 12.5;
const CELL_EDGE = 6;
/**
 * 723.89 points are left for lines at 12.5 each, which gives 57. A row of 57 lines is 718.5 high
 * with its edge and still fits on an empty page.
 */
const LINES_OF_A_PAGE = Math.floor((TOP - BOTTOM - CELL_EDGE) / CELL_LINE);

const at = (value: number): string => value.toFixed(2);

/** Puts blocks below each other, on as many pages as they take. */
class Layout {
  /**
   * Begins with one page, so that a document without blocks has a sheet to draw on too.
   */
  readonly pages: string[][] = [[]];
  #y = TOP;

  constructor(readonly fonts: Fonts) {}

  #draw(...commands: string[]): void {
    this.pages.at(-1)?.push(...commands);
  }

  /** Begins a new page where the rest of this one is too low. */
  #makeRoom(height: number): void {
    // At most one page is added, and the cursor stays where it is otherwise. A height above 729.89
    // would cross the lower margin even on an empty page, so callers must split it first.
    if (this.#y - height >= BOTTOM) return;
    this.pages.push([]);
    this.#y = TOP;
  }

  /**
   * Moves before drawing, so the cursor is then the baseline of the new line: the first line of a
   * title, 30 high, lies at 755.89.
   */
  #place(height: number): void {
    this.#makeRoom(height);
    this.#y -= height;
  }

  /** A line within a width: what runs to the left begins at its end. */
  #write(line: Line, x: number, width: number, y: number, form: TextForm): void {
    this.#draw(textCommand(line, line.rightToLeft ? x + width - line.width : x, y, form));
  }

  #lines(text: string, height: number, form: TextForm): void {
    for (const line of wrapPdfLines(this.fonts, text, WIDTH, form)) {
      this.#place(height);
      this.#write(line, LEFT, WIDTH, this.#y, form);
    }
  }

  title(text: string): void {
    this.#lines(text, 30, { style: 'bold', size: 20, colour: BRAND });
    this.#y -= 8;
  }

  #heading(level: number, text: string): void {
    // Levels count from 1 to 6; another one would find no size and turn the coordinates into NaN.
    const size = HEADING_SIZES[level - 1] as number;
    this.#y -= 6;
    this.#lines(text, size * 1.4, { style: 'bold', size, colour: level === 1 ? BRAND : BLACK });
    this.#y -= 2;
  }

  #paragraph(text: string): void {
    this.#lines(text, BODY.size * 1.4, BODY);
    this.#y -= 4;
  }

  #item(level: number, mark: string, text: string): void {
    const indent = 14 + 14 * level;
    // Ten points stay free on the side where the lines end. At level 0 the text is 459.28 wide and
    // begins at 70, or ends 14 before the right margin when it runs to the left.
    const width = WIDTH - indent - 10;
    for (const [n, line] of wrapPdfLines(this.fonts, text, width, BODY).entries()) {
      this.#place(14.5);
      const { rightToLeft } = line;
      this.#write(line, rightToLeft ? RIGHT - indent - width : LEFT + indent, width, this.#y, BODY);
      // The mark stands beside the first line only, at the height which that line has just been
      // given.
      if (n > 0) continue;
      // Measured before it is placed: "10." is 14.6 wide and begins 17.6 before the text, while
      // "-" keeps the least distance of 12.
      const sign = lineOf(this.fonts, mark, BODY, rightToLeft);
      // A number with two digits begins further out.
      const markAt = rightToLeft ? RIGHT - indent + 4 : LEFT + indent - Math.max(12, sign.width + 3);
      this.#draw(textCommand(sign, markAt, this.#y, BODY));
    }
  }

  #code(text: string): void {
    const lines = linesOfCode(text).flatMap((line) => wrapCode(this.fonts, line, WIDTH - 12, CODE));
    for (const line of lines) {
      this.#place(12.5);
      // A little higher than the line, else white would shine through between two.
      this.#draw(`0.953 0.957 0.965 rg ${LEFT} ${at(this.#y - 3.5)} ${WIDTH} 13 re f`);
      this.#draw(textCommand(line, LEFT + 6, this.#y, CODE));
    }
    this.#y -= 4;
  }

  #rule(): void {
    // Asks for the 6 above and the 4 below together, so that the rule is not parted from its
    // space.
    this.#makeRoom(10);
    this.#y -= 6;
    this.#draw(`0.8 0.8 0.8 RG 0.5 w ${LEFT} ${at(this.#y)} m ${RIGHT} ${at(this.#y)} l S`);
    this.#y -= 4;
  }

  #table(header: MarkdownCell[], rows: MarkdownCell[][]): void {
    this.#y -= 4;
    // The longest row sets the number of columns, which may be more than the header has. Shorter
    // rows leave their last columns empty.
    const width = WIDTH / Math.max(header.length, ...rows.map(({ length }) => length));
    for (const [n, cells] of [header, ...rows].entries()) {
      const form: TextForm = { style: n ? 'regular' : 'bold', size: 9.5, colour: BLACK };
      const texts = cells.map((cell) => wrapPdfLines(this.fonts, plainTextOfRuns(cell), width - 8, form));
      // An empty cell still counts as one line. A row of 130 lines is drawn as 57, 57 and 16;
      // cells that end earlier have nothing in the later pieces.
      const length = Math.max(...texts.map((lines) => lines.length));
      // A row that is higher than a page goes on in further ones.
      for (let start = 0; start < length; start += LINES_OF_A_PAGE)
        this.#row(
          texts.map((lines) => lines.slice(start, start + LINES_OF_A_PAGE)),
          width,
          form,
        );
    }
    this.#y -= 8;
  }

  #row(cells: Line[][], width: number, form: TextForm): void {
    const height = Math.max(...cells.map(({ length }) => length)) * CELL_LINE + CELL_EDGE;
    this.#makeRoom(height);
    const top = this.#y;
    const bottom = top - height;
    const area = `${LEFT} ${at(bottom)} ${WIDTH} ${at(height)} re`;
    // Bold marks the header here. Its ground is painted before the text, which it would cover
    // otherwise.
    if (form.style === 'bold') this.#draw(`0.965 0.973 0.98 rg ${area} f`);
    for (const [column, lines] of cells.entries())
      for (const [k, line] of lines.entries())
        this.#write(line, LEFT + column * width + 4, width - 8, top - 13 - CELL_LINE * k, form);
    this.#draw(`0.82 0.84 0.87 RG 0.5 w ${area} S`);
    // The last step lands on the right edge, which the frame has drawn, give or take a rounding
    // error; the 1 keeps it out. Three columns give lines at 217.09 and 378.19.
    for (let x = LEFT + width; x < RIGHT - 1; x += width)
      this.#draw(`${at(x)} ${at(top)} m ${at(x)} ${at(bottom)} l S`);
    this.#y = bottom;
  }

  add(block: MarkdownBlock): void {
    if (block.type === 'code') this.#code(block.text);
    else if (block.type === 'rule') this.#rule();
    else if (block.type === 'table') this.#table(block.header, block.rows);
    else this.#text(block, plainTextOfRuns(block.inlines));
  }

  #text(block: Extract<MarkdownBlock, { inlines: unknown }>, text: string): void {
    if (block.type === 'heading') this.#heading(block.level, text);
    else if (block.type === 'bullet') this.#item(block.level, '-', text);
    else if (block.type === 'number') this.#item(block.level, `${block.n}.`, text);
    else this.#paragraph(text);
  }

  /**
   * Written at a height of 30, below the margin that blocks keep to, so it needs no room and
   * leaves the cursor alone.
   */
  numberPages(): void {
    for (const [n, page] of this.pages.entries())
      page.push(`BT 0.6 0.6 0.6 rg /F1 8 Tf 287.64 30 Td (${n + 1} / ${this.pages.length}) Tj ET`);
  }
}

/** The drawing commands of each page. */
export function layOut(blocks: readonly MarkdownBlock[], title: string, fonts: Fonts): string[][] {
  const layout = new Layout(fonts);
  if (lacksTitle(blocks)) layout.title(title);
  for (const block of blocks) layout.add(block);
  layout.numberPages();
  return layout.pages;
}
