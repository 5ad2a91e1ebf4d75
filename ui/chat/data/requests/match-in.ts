import { shorten } from '../../../core/text';
import { wordsOf } from '../../messages/text/markdown';
import { withNames } from '../records/line';
import type { ChatSearchResult } from './search-result';

/** Characters that stand before what matched, so that it is seen in one line. */
const LEAD = 24;

/** The beginning of a message that was found, or what is around the match, in three pieces of which the middle one matched. */
export function matchIn(
  result: ChatSearchResult,
  query: string,
): [before: string, match: string, after: string] {
  const { message = '', mentions_data, file_name = '', search_highlight } = result;
  const text = withNames(wordsOf(message), mentions_data, 'mention').replace(/\s+/g, ' ').trim() || file_name;
  const found = typeof search_highlight === 'object' ? search_highlight.snippet : search_highlight;
  const wanted = (found || query).trim();
  const at = text.toLowerCase().indexOf(wanted.toLowerCase());
  if (at < 0) return [shorten(text), '', ''];
  const word = text.indexOf(' ', at - LEAD) + 1;
  const start = word > 0 && word <= at ? word : at - LEAD;
  const before = at > LEAD ? `…${text.slice(start, at)}` : text.slice(0, at);
  const rest = shorten(text.slice(at));
  return [before, rest.slice(0, wanted.length), rest.slice(wanted.length)];
}
