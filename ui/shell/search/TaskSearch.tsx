import { useEffect, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { useRouteParameter } from '../../core/window/navigation';
import { SearchBox } from './SearchBox';

/** On the screen of the tasks the field narrows their list. The words stand in the address, where the screen reads them. */
export function TaskSearch() {
  // Anyone who searches from the page of a task wants to see the list.
  const [inAddress, setInAddress] = useRouteParameter('search', 'taskId');
  const [task] = useRouteParameter('taskId');
  const navigate = useNavigate();
  /** Whether the words in the field have led from the page of a task to the list. */
  const hasLeft = useRef(false);
  const [text, setText] = useState(inAddress);
  /** The words in the address, and behind them those on their way there. */
  const written = useRef([inAddress]);

  useEffect(() => {
    const at = written.current.indexOf(inAddress);
    written.current = at < 0 ? [inAddress] : written.current.slice(at);
    // What was typed here comes back a little later, when more may follow it in the field.
    if (at < 0) setText(inAddress);
  }, [inAddress]);

  useEffect(() => {
    if (task) hasLeft.current = false;
  }, [task]);

  function type(next: string): void {
    setText(next);
    const { length } = next.trim();
    if (length === 1) return;
    // Back leads to the task as well.
    const isLeaving = task !== '' && !hasLeft.current;
    hasLeft.current ||= isLeaving;
    const words = length ? next : '';
    written.current.push(words);
    setInAddress(words, { replace: !isLeaving });
  }

  return (
    <SearchBox
      aria-label="Search tasks"
      value={text}
      onChange={(event) => type(event.currentTarget.value)}
      onClear={() => type('')}
      onBack={() => {
        if (hasLeft.current) navigate(-1);
        return hasLeft.current;
      }}
      onBlur={() => {
        hasLeft.current = false;
      }}
    />
  );
}
