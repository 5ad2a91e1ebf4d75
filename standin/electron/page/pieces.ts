/** Long texts travel in pieces, which Chromium passes on several times faster than the whole. */

const LENGTH = 65_536;

/** A piece begins with a sign that tells whether more will follow. */
export function cut(text: string): string[] {
  const pieces: string[] = [];
  for (let start = 0; start < text.length; start += LENGTH) {
    const end = start + LENGTH;
    pieces.push((end < text.length ? '+' : '.') + text.slice(start, end));
  }
  return pieces;
}

/** Takes pieces in their order and hands on each whole text. */
export function joinPieces(onText: (text: string) => void): (piece: string) => void {
  let pieces: string[] = [];
  return (piece) => {
    pieces.push(piece.slice(1));
    if (piece.startsWith('+')) return;
    const text = pieces.join('');
    pieces = [];
    onText(text);
  };
}
