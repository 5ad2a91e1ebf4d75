import { strToU8 } from 'fflate';

/** An object of a PDF file: a value, or a dictionary with a content, whose length is added to it. */
export type PdfObject = string | { entries?: string; content: Uint8Array };

/** Text of the file, in which each character is a byte. */
export const toBytes = (text: string): Uint8Array => strToU8(text, true);

/** Puts the objects into a file, numbered from 1 in their order. The first one is the catalogue. */
export function joinPdfObjects(objects: readonly PdfObject[]): Blob {
  const pieces: Uint8Array[] = [];
  let length = 0;
  const write = (piece: string | Uint8Array) => {
    const bytes = typeof piece === 'string' ? toBytes(piece) : piece;
    pieces.push(bytes);
    length += bytes.length;
  };

  write('%PDF-1.4\n');
  const offsets = objects.map((object, index) => {
    const offset = length;
    write(`${index + 1} 0 obj\n`);
    if (typeof object === 'string') {
      write(object);
    } else {
      const { entries = '', content } = object;
      write(`<< ${entries}/Length ${content.length} >>\nstream\n`);
      write(content);
      write('\nendstream');
    }
    write('\nendobj\n');
    return offset;
  });
  const table = length;
  const entries = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`);
  write(`xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${entries.join('')}`);
  write(`trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF`);
  // Out of thousands of pieces a blob is slow to make.
  const file = new Uint8Array(length);
  let offset = 0;
  for (const piece of pieces) {
    file.set(piece, offset);
    offset += piece.length;
  }
  return new Blob([file], { type: 'application/pdf' });
}
