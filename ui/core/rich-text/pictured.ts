/**
 * Office programs write ":)", "-->" and the marks of lists as letters in a font of signs. Wherever it is missing, readers would
 * see a "J" behind a sentence.
 */
const SIGNS: Record<string, string> = {
  ...{ J: '🙂', K: '😐', L: '🙁', à: '→', ß: '←', è: '→', ç: '←', ó: '↔' },
  ...{ ü: '✓', û: '✗', þ: '☑', ý: '☒', '¨': '☐', o: '☐', q: '☐', '§': '▪', n: '■', l: '●', Ø: '➢', v: '❖' },
};

/** Writes the signs themselves, and tells whose place they took. */
export function keepPictured(body: HTMLElement): string[] {
  const letters: string[] = [];
  for (const element of body.querySelectorAll<HTMLElement>('[style*="Wingdings"]')) {
    const letter = element.textContent.trim();
    const sign = /^\W*Wingdings/.test(element.style.fontFamily) && SIGNS[letter];
    if (!sign) continue;
    element.textContent = element.textContent.replace(letter, sign);
    letters.push(letter);
  }
  return letters;
}

/** The same for the plain text that was copied with it, in which these letters stand alone. */
export function withPictured(lines: string[], body: HTMLElement): string[] {
  const letters = keepPictured(body);
  return lines.map((line) =>
    line.replace(/(?<!\S)\S(?!\S)/g, (letter) => {
      const at = letters.indexOf(letter);
      if (at >= 0) letters.splice(at, 1);
      return (at >= 0 && SIGNS[letter]) || letter;
    }),
  );
}
