/** How many backticks follow each other at most. */
export const longestTicks = (code: string): number =>
  Math.max(0, ...(code.match(/`+/g) ?? []).map(({ length }) => length));

/** Code between more backticks than it holds. */
export function codeSpan(code: string): string {
  const fence = '`'.repeat(longestTicks(code) + 1);
  const edge = /^`|`$|^ .* $/.test(code) ? ' ' : '';
  return fence + edge + code + edge + fence;
}

/** The same for lines of code. */
export function codeFence(code: string): string {
  return '`'.repeat(Math.max(3, longestTicks(code) + 1));
}
