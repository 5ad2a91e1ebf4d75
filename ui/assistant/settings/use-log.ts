import { useEffect, useState } from 'react';
import { onAssistantLogChange } from '../core/logs';

/** What `list` reads of the assistant's logs, also while they go on. */
export function useLog<Entry>(list: () => Entry[]): Entry[] {
  const [entries, setEntries] = useState(() => list());
  useEffect(() => onAssistantLogChange(() => setEntries(list())), [list]);
  return entries;
}
