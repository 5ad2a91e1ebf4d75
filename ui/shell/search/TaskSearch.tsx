import { useEffect, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { SearchBox } from './SearchBox';

/** On the screen of the tasks the field narrows their list. The words stand in the address, where the screen reads them. */
export function TaskSearch() {
  const [parameters, setParameters] = useSearchParams();
  const inAddress = parameters.get('search') ?? '';
  const [text, setText] = useState(inAddress);
  const written = useRef(inAddress);

  useEffect(() => {
    // What is typed reaches the address a little later and must not come back over what follows it.
    if (inAddress === written.current) return;
    written.current = inAddress;
    setText(inAddress);
  }, [inAddress]);

  function type(next: string): void {
    setText(next);
    const { length } = next.trim();
    if (length === 1) return;
    written.current = length ? next : '';
    setParameters(length ? { search: next } : {}, { replace: true });
  }

  return (
    <SearchBox
      aria-label="Search tasks"
      value={text}
      onChange={(event) => type(event.currentTarget.value)}
      onKeyDown={({ key, currentTarget }) => key === 'Escape' && currentTarget.blur()}
    />
  );
}
