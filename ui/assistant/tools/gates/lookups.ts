import { type Row, row } from '../phrases';
import { assistantGet } from '../request';

/** Asks the server, within the checks of one call only once for the same thing. */
export type Look = (path: string) => Promise<Row>;

export function liveLookups(signal?: AbortSignal): Look {
  const answers = new Map<string, Promise<Row>>();
  return (path) => {
    const known = answers.get(path);
    if (known) return known;
    const answer = assistantGet(path, signal).then(row);
    answers.set(path, answer);
    return answer;
  };
}
