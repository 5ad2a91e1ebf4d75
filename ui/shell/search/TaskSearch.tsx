import { useEffect, useRef, useState } from 'react';
import { useRouteParameter } from '../../core/window/navigation';
import { SearchBox } from './SearchBox';

/** On the screen of the tasks the field narrows their list. The words stand in the address, where the screen reads them. */
export function TaskSearch() {
  // Anyone who searches from the page of a task wants to see the list.
  const [inAddress, setInAddress] = useRouteParameter('search', 'taskId');
  const [task, openTask] = useRouteParameter('taskId');
  /** The task from whose page the words in the field have led to the list. */
  const left = useRef('');
  const [text, setText] = useState(inAddress);
  /** The words in the address, and behind them those on their way there. */
  const written = useRef([inAddress]);

  useEffect(() => {
    const at = written.current.indexOf(inAddress);
    written.current = at < 0 ? [inAddress] : written.current.slice(at);
    // What was typed here comes back a little later, when more may follow it in the field.
    if (at < 0) setText(inAddress);
  }, [inAddress]);

  function type(next: string): void {
    setText(next);
    const { length } = next.trim();
    if (length === 1) return;
    if (task) left.current = task;
    const words = length ? next : '';
    written.current.push(words);
    setInAddress(words);
  }

  return (
    <SearchBox
      aria-label="Search tasks"
      value={text}
      onChange={(event) => type(event.currentTarget.value)}
      onClear={() => type('')}
      onBack={() => left.current && openTask(left.current)}
      onBlur={() => {
        left.current = '';
      }}
    />
  );
}
