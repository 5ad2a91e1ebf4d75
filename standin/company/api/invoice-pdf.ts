/** In Courier each sign is 6 points wide, so that these fill the page between its margins. */
const SIGNS_OF_LINE = 80;
const LINES_OF_PAGE = 46;
const FIRST_PAGE_OBJECT = 4;

/** The signs of the PDF's letters that have other numbers elsewhere. */
const WIN_ANSI: Record<string, string> = Object.fromEntries(
  [...'€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ'].map((sign, index) => [sign, String.fromCharCode(0x80 + index)]),
);

/** As the letters of the document can write it; what has no sign there loses its accents first. */
const inWinAnsi = (line: string): string =>
  line.replace(/[^\x20-\xff]/gu, (sign) => {
    const plain = sign.normalize('NFKD').replace(/\p{M}/gu, '');
    return WIN_ANSI[sign] ?? (/^[\x20-\xff]+$/.test(plain) ? plain : '?');
  });

/** In lines that fit, parted between words where there are any. */
const wrapped = (line: string): string[] =>
  line.match(new RegExp(`.{1,${SIGNS_OF_LINE}}(?:\\s+|$)|.{${SIGNS_OF_LINE}}`, 'g')) ?? [''];

function inPages(lines: string[]): string[][] {
  const count = Math.ceil(lines.length / LINES_OF_PAGE);
  return Array.from({ length: count }, (_, page) =>
    lines.slice(page * LINES_OF_PAGE, (page + 1) * LINES_OF_PAGE),
  );
}

/** Plain pages with these lines of text, as a PDF document. */
export function pdfOf(lines: string[]): Blob {
  const text = lines
    .map(inWinAnsi)
    .flatMap(wrapped)
    .map((line) => line.trimEnd().replace(/[\\()]/g, '\\$&'));
  const pages = inPages(text);
  const places = pages.map((_, index) => FIRST_PAGE_OBJECT + 2 * index);
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${places.map((place) => `${place} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((page, index) => {
      const content = `BT /F1 10 Tf 16 TL 56 796 Td ${page.map((line) => `(${line}) '`).join('\n')} ET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${(places[index] ?? 0) + 1} 0 R /Resources << /Font << /F1 3 0 R >> >> >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ];
    }),
  ];
  let document = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = document.length;
    document += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${document.length}\n%%EOF\n`;
  return new Blob([Buffer.from(document + table + trailer, 'latin1')], { type: 'application/pdf' });
}
