type Lines = readonly string[];

const isSame = (lines: Lines, others: Lines): boolean =>
  lines.length === others.length && lines.every((line, at) => line === others[at]);

/** Where each line stands in a later text that has as many of them as can be in the same order; -1 for one that is gone. */
function placesIn(later: Lines, lines: Lines): number[] {
  /** How many lines both have from there on. */
  const shared: number[][] = lines.map(() => []);
  const from = (at: number, place: number): number => shared[at]?.[place] ?? 0;
  for (let at = lines.length - 1; at >= 0; at--)
    for (let place = later.length - 1; place >= 0; place--)
      (shared[at] as number[])[place] =
        lines[at] === later[place]
          ? from(at + 1, place + 1) + 1
          : Math.max(from(at + 1, place), from(at, place + 1));
  let place = 0;
  return lines.map((line, at) => {
    while (later[place] !== line && from(at, place + 1) > from(at + 1, place)) place++;
    return later[place] === line ? place++ : -1;
  });
}

/** Whether somebody has only gone on with what the other one has written there, and lacks nothing of it. */
function goesOn(mine: Lines, theirs: Lines, before: Lines): boolean {
  const [text = '', known = '', old = ''] = [mine, theirs, before].map((lines) => lines.join('\n').trimEnd());
  return text.startsWith(known) && known.startsWith(old);
}

/** Puts what one of them has only added above or below some lines around what the other has made of these. */
function around(longer: Lines, before: Lines, changed: Lines): Lines | undefined {
  const added = longer.length - before.length;
  if (isSame(longer.slice(0, before.length), before)) return [...changed, ...longer.slice(before.length)];
  if (added > 0 && isSame(longer.slice(added), before)) return [...longer.slice(0, added), ...changed];
}

/** What stands between two lines that both have left alone. */
function between(before: Lines, mine: Lines, theirs: Lines): Lines | undefined {
  if (isSame(mine, before) || isSame(mine, theirs) || goesOn(theirs, mine, before)) return theirs;
  if (isSame(theirs, before) || goesOn(mine, theirs, before)) return mine;
  // Another entry of a list or a table comes before a new paragraph.
  if (before.length === 0 && mine[0] !== '' && theirs[0] === '') return [...mine, ...theirs];
  const joined = around(mine, before, theirs) ?? around(theirs, before, mine);
  if (joined) return joined;
  // Of entries that follow each other each has changed another one.
  if (before.length === 1 || mine.length !== before.length || theirs.length !== before.length) return;
  const entries = before.map((line, at) => between([line], mine.slice(at, at + 1), theirs.slice(at, at + 1)));
  return entries.every((entry) => entry !== undefined) ? entries.flat() : undefined;
}

const END = '\0';

/** What two people have made of one text, with the words of both; nothing where they have changed the same line. */
export function textOfBoth(before: string, mine: string, theirs: string): string | undefined {
  const linesOf = (text: string): Lines => [...text.split('\n'), END];
  const [lines, own, others] = [linesOf(before), linesOf(mine), linesOf(theirs)];
  const [inOwn, inOthers] = [placesIn(own, lines), placesIn(others, lines)];
  const both: string[] = [];
  let [last, lastOwn, lastOther] = [-1, -1, -1];
  for (const [at, line] of lines.entries()) {
    const [toOwn = -1, toOther = -1] = [inOwn[at], inOthers[at]];
    if (toOwn < 0 || toOther < 0) continue;
    const changed = between(
      lines.slice(last + 1, at),
      own.slice(lastOwn + 1, toOwn),
      others.slice(lastOther + 1, toOther),
    );
    if (!changed) return;
    both.push(...changed, line);
    [last, lastOwn, lastOther] = [at, toOwn, toOther];
  }
  return both.slice(0, -1).join('\n');
}
