import { type Row, row } from '../phrases';
import { assistantGet } from '../request';

/** Asks the server, within the checks of one call only once for the same thing. */
export type Look = (path: string) => Promise<Row>;

/** Every answer is a new one: what is remembered may have changed since. */
export function liveLookups(signal?: AbortSignal): Look {
  const answers = new Map<string, Promise<Row>>();
  return (path) => {
    const known = answers.get(path);
    if (known) return known;
    const answer = assistantGet(`${path}${path.includes('?') ? '&' : '?'}_=${Date.now()}`, signal).then(row);
    answers.set(path, answer);
    return answer;
  };
}
