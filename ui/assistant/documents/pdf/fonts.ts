import sans from '@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf?url';
import sansBold from '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf?url';
import arabic from '@expo-google-fonts/noto-sans-arabic/400Regular/NotoSansArabic_400Regular.ttf?url';
import arabicBold from '@expo-google-fonts/noto-sans-arabic/700Bold/NotoSansArabic_700Bold.ttf?url';
import mono from 'dejavu-fonts-ttf/ttf/DejaVuSansMono.ttf?url';
import { hasRightToLeft } from '../direction';
import { DrawnFont } from './drawn-font';
import { EmbeddedFont } from './embedded-font';
import type { PdfObject } from './file';
import { FontFile } from './font-file';
import { isStandard, standardGlyph } from './standard-fonts';

export type Style = 'regular' | 'bold' | 'code';

/** A sign on paper. Its width is in thousandths of the font's size. */
export interface Glyph {
  font: string;
  code: string;
  width: number;
}

/** The first of them looks like the standard fonts, with the same widths. */
const FILES = { sans, sansBold, arabic, arabicBold, mono };
type FontName = keyof typeof FILES;

/** Where a character is looked for that the standard fonts lack. */
const CHOICE: Record<Style, FontName[]> = {
  regular: ['sans', 'arabic', 'mono'],
  bold: ['sansBold', 'arabicBold', 'mono'],
  code: ['mono', 'sans', 'arabic'],
};

const SHOWN_AS_PICTURE = /\p{Emoji_Presentation}|\uFE0F/u;
const INVISIBLE = /^[\p{Default_Ignorable_Code_Point}\p{Cc}]*$/u;

async function loadFonts(): Promise<Record<FontName, EmbeddedFont>> {
  const fonts = Object.entries(FILES).map(async ([name, address], n) => {
    const file = new FontFile(await (await fetch(address)).arrayBuffer());
    return [name, new EmbeddedFont(`F${n + 4}`, file, name)];
  });
  return Object.fromEntries(await Promise.all(fonts));
}

/** The fonts of one document: the standard ones, and what it takes of others. */
export class Fonts {
  readonly #embedded?: Record<FontName, EmbeddedFont>;
  readonly #drawn: DrawnFont[] = [];
  readonly #known = new Map<string, Glyph[]>();

  private constructor(embedded?: Record<FontName, EmbeddedFont>) {
    this.#embedded = embedded;
  }

  /** Loads fonts only for a text that needs them. */
  static async forText(text: string): Promise<Fonts> {
    const isPlain = [...text].every((character) => isStandard(character) || INVISIBLE.test(character));
    return new Fonts(isPlain ? undefined : await loadFonts());
  }

  glyphsOf(character: string, style: Style): Glyph[] {
    const key = `${style} ${character}`;
    const glyphs = this.#known.get(key) ?? this.#find(character, style);
    this.#known.set(key, glyphs);
    return glyphs;
  }

  #find(character: string, style: Style): Glyph[] {
    if (isStandard(character)) return [standardGlyph(character, style)];
    const embedded = this.#embedded;
    if (!embedded || INVISIBLE.test(character)) return [];
    const picture = SHOWN_AS_PICTURE.test(character) && this.#draw(character, style);
    if (picture) return [picture];
    // Only one of the fonts has all letters of Arabic and Urdu, in code as well.
    const names = CHOICE[style === 'code' && hasRightToLeft(character) ? 'regular' : style];
    for (const name of names) {
      const glyphs = embedded[name].glyphsOf(character);
      if (glyphs) return glyphs;
    }
    const drawn = this.#draw(character, style);
    return drawn ? [drawn] : (embedded.sans.glyphsOf(character, 'box') ?? []);
  }

  #draw(character: string, style: Style): Glyph | undefined {
    const last = this.#drawn.at(-1);
    const font = last && !last.isFull ? last : new DrawnFont(`D${this.#drawn.length + 1}`);
    const glyph = font.glyphOf(character, style === 'bold');
    if (glyph && font !== last) this.#drawn.push(font);
    return glyph;
  }

  /** What the document took, numbered from `first`, and the names under which its pages find it. */
  objects(first: number): { names: string; objects: PdfObject[] } {
    const used = [...Object.values(this.#embedded ?? {}).filter(({ isUsed }) => isUsed), ...this.#drawn];
    const objects: PdfObject[] = [];
    const names = used.map((font) => {
      const number = first + objects.length;
      objects.push(...font.objects(number));
      return ` /${font.name} ${number} 0 R`;
    });
    return { names: names.join(''), objects };
  }
}
