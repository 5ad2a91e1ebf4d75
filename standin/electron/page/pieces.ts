/** Long texts are sent in pieces, which is several times faster in Chromium. */

const LENGTH = 65_536;

/** A piece begins with `+` if more follow, else with `.`. */
export function cut(text: string): string[] {
  const pieces: string[] = [];
  for (let start = 0; start < text.length; start += LENGTH) {
    const end = start + LENGTH;
    pieces.push((end < text.length ? '+' : '.') + text.slice(start, end));
  }
  return pieces;
}

/** Calls back with each complete text. */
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
