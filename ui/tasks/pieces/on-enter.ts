import type { KeyboardEvent } from 'react';

/** For a field of one line: Enter leads on, so that the next words go where they belong. With the command key it creates. */
export const onEnter =
  (leadOn: () => void) =>
  (event: KeyboardEvent): void => {
    if (event.key !== 'Enter' || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    leadOn();
  };
