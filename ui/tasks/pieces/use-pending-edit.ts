import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isClosing } from '../../core/request';

/**
 * What is being written or chosen in the place of a value. It is saved when the employee leaves it, at the latest with
 * the page. Meanwhile the value itself may change, for others work on it too.
 */
export function usePendingEdit<Value>(save: (value: Value) => void) {
  const pending = useRef<{ value: Value }>(null);
  const [shown, setShown] = useState<Value>();

  function put(edit: { value: Value } | null): void {
    pending.current = edit;
    setShown(edit?.value);
  }
  function finish(): void {
    const edit = pending.current;
    put(null);
    if (edit) save(edit.value);
  }
  const leave = useEffectEvent(finish);
  useEffect(() => () => leave(), []);
  useEffect(() => {
    const hide = () => isClosing() && leave();
    document.addEventListener('visibilitychange', hide);
    return () => document.removeEventListener('visibilitychange', hide);
  }, []);

  return { shown, change: (value: Value) => put({ value }), finish, drop: () => put(null) };
}
