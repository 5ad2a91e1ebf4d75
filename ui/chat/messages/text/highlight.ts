/** Words that lead a line of code in the languages people paste most. */
const KEYWORDS = new Set(
  `abstract and as async await begin bool boolean break byte case catch char class const continue def default defer del
  delete do double elif else end enum except export extends extern false final finally float fn for foreach from func
  function go goto if impl implements import in include instanceof int interface is lambda let long loop match mod module
  mut namespace new nil none not null or override package pass private protected pub public raise return self short
  signed sizeof static struct super switch template this throw throws trait true try type typedef typeof union unsigned
  use using val var virtual void volatile where while with yield
  alter create drop group by having insert into join left limit on order select set table update values`.split(
    /\s+/,
  ),
);

const HASH_COMMENTS =
  /^(py|python|sh|bash|zsh|shell|ya?ml|toml|rb|ruby|perl|r|make|makefile|dockerfile|ini|conf)$/i;
const DASH_COMMENTS = /^(sql|lua|haskell|hs|elm|ada)$/i;
/** Languages without keywords, in which a comment mark may be part of the text. */
const PLAIN = /^(|text|txt|plain|plaintext|log|md|markdown|diff|csv|console)$/i;

/**
 * Joined in order, the texts give back the code unchanged; a piece without a kind is drawn
 * plainly.
 */
export interface CodePiece {
  text: string;
  kind?: 'comment' | 'keyword';
}

/** Tells the comments and keywords of a piece of code from the rest. */
export function highlightCode(code: string, lang: string): CodePiece[] {
  // The empty string is in this list, so code without a language stays in one piece.
  if (PLAIN.test(lang)) return [{ text: code }];
  const comment = HASH_COMMENTS.test(lang)
    ? '#.*'
    : DASH_COMMENTS.test(lang)
      ? '--.*'
      : '//.*|/\\*[\\s\\S]*?\\*/';
  // The order matters: strings are consumed whole, so that "//" or a keyword inside quotes is not
  // marked. Words are taken whole too, which keeps the "for" in "format" plain. A quote that is
  // not closed on its line matches nothing.
  const pattern = new RegExp(`(${comment})|"(?:\\\\.|[^"\\\\\\n])*"|'(?:\\\\.|[^'\\\\\\n])*'|[\\w$]+`, 'g');
  const pieces: CodePiece[] = [];
  let end = 0;
  for (const { 0: word, 1: isComment, index } of code.matchAll(pattern)) {
    // Skipped matches leave `end` where it is and so join the next plain piece. "return x // done"
    // gives "return", " x " and "// done". Only SQL is compared in lower case, so "SELECT" counts
    // there.
    if (!isComment && !KEYWORDS.has(/^sql$/i.test(lang) ? word.toLowerCase() : word)) continue;
    if (index > end) pieces.push({ text: code.slice(end, index) });
    pieces.push({ text: word, kind: isComment ? 'comment' : 'keyword' });
    end = index + word.length;
  }
  if (end < code.length) pieces.push({ text: code.slice(end) });
  return pieces;
}
