/** `tsx scripts/draw-icons.ts` draws the application's icons and the pictures of the file types anew. */
import { mkdir, writeFile } from 'node:fs/promises';
import sharp from 'sharp';
import { fileTypeIcons } from './file-type-icons';

const icon = (margin = 0) => `<svg xmlns="http://www.w3.org/2000/svg"
  viewBox="${-margin} ${-margin} ${16 + 2 * margin} ${16 + 2 * margin}">
  <rect width="16" height="16" rx="3.6" fill="#12715b"/>
  <path fill="#fff" d="M4 3h3v10H4zM8 3h1.5a2.5 2.5 0 0 1 0 5H8zM8 9a4 4 0 0 1 4 4H8z"/></svg>`;

const png = (svg: string, width: number) =>
  sharp(Buffer.from(svg), { density: 72 * Math.ceil(width / 16) })
    .resize({ width })
    .png({ palette: true, effort: 10 })
    .toBuffer();

/** A Windows icon: a table of contents, then the pictures themselves. */
async function ico(sizes: number[]): Promise<Buffer> {
  const pictures = await Promise.all(sizes.map((size) => png(icon(), size)));
  const head = Buffer.alloc(6 + 16 * sizes.length);
  head.writeUInt16LE(1, 2);
  head.writeUInt16LE(sizes.length, 4);
  let offset = head.length;
  pictures.forEach((picture, n) => {
    const entry = 6 + 16 * n;
    // One byte each for width and height, in which 256 is written as 0.
    head.writeUInt8((sizes[n] as number) % 256, entry);
    head.writeUInt8((sizes[n] as number) % 256, entry + 1);
    head.writeUInt16LE(32, entry + 6);
    head.writeUInt32LE(picture.length, entry + 8);
    head.writeUInt32LE(offset, entry + 12);
    offset += picture.length;
  });
  return Buffer.concat([head, ...pictures]);
}

/** A macOS icon: every picture behind its four-letter type and its length. The system expects a margin around it. */
async function icns(types: Record<string, number>): Promise<Buffer> {
  const chunk = (type: string, body: Buffer) => {
    const head = Buffer.from(`${type}0000`);
    head.writeUInt32BE(head.length + body.length, 4);
    return Buffer.concat([head, body]);
  };
  const pictures = Object.entries(types).map(async ([type, size]) => chunk(type, await png(icon(1.9), size)));
  return chunk('icns', Buffer.concat(await Promise.all(pictures)));
}

await mkdir('public/assets/file_icons', { recursive: true });
for (const [name, svg] of fileTypeIcons) {
  await writeFile(`public/assets/file_icons/${name}.png`, await png(svg, 120));
}
await writeFile('public/assets/dedive-vaza.png', await png(icon(), 256));
await writeFile('build/icon.png', await png(icon(), 1024));
await writeFile('build/icon.ico', await ico([16, 24, 32, 48, 64, 128, 256]));
await writeFile(
  'build/icon.icns',
  await icns({ ic11: 32, ic12: 64, ic07: 128, ic08: 256, ic09: 512, ic10: 1024 }),
);
