/** A notice has room for a line: a longer text is told from the first word that the other one lacks there. */
export function differingPart(text: string, other: string): string {
  const [words, others] = [text, other].map((whole) => whole.trim().split(/\s+/)) as [string[], string[]];
  const first = words.findIndex((word, index) => word !== others[index]);
  return text.length > 50 && first > 0 ? `…${words.slice(first).join(' ')}` : text;
}
