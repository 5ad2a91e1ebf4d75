import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isCalledAway, useLayer } from '../window/layers';
import { cn } from './cn';

interface InlineRenameProps {
  /** What gets another name, for a screen reader. */
  label: string;
  name: string;
  maxLength?: number;
  /** Told the new name, unless it is the old one or blank. */
  onRename(name: string): void;
  /** Told at the end in every case: the name takes the field's place again, and after a key also the focus. */
  onClose(key?: 'Enter' | 'Escape'): void;
  className?: string;
}

/** A field in the place of a name. Enter and leaving it or its screen keep what was typed, Escape does not. */
export function InlineRename({ label, name, maxLength, onRename, onClose, className }: InlineRenameProps) {
  /** Anyone who comes back to the field goes on where they were. */
  const isBegun = useRef(false);
  const isOver = useRef(false);
  /** Somebody else may give it another name meanwhile, which is to stay where nothing was typed. */
  const [before] = useState(name);
  const typed = useRef(name);

  function end(isKept: boolean, key?: 'Enter' | 'Escape'): void {
    // It also loses the focus because it goes.
    if (isOver.current) return;
    isOver.current = true;
    const text = typed.current.trim();
    if (isKept && text && text !== before) onRename(text);
    onClose(key);
  }
  useLayer(true, () => end(false, 'Escape'), undefined, 'beside');
  const leave = useEffectEvent(() => end(true));
  useEffect(() => () => leave(), []);
  const endWithPage = useEffectEvent(() => {
    // There is no time to draw first.
    flushSync(() => end(true));
  });
  useEffect(() => {
    const endNow = () => endWithPage();
    window.addEventListener('pagehide', endNow);
    return () => window.removeEventListener('pagehide', endNow);
  }, []);

  return (
    <input
      aria-label={label}
      defaultValue={name}
      maxLength={maxLength}
      // biome-ignore lint/a11y/noAutofocus: the employee asked for it
      autoFocus
      onFocus={({ currentTarget }) => {
        if (!isBegun.current) currentTarget.select();
        isBegun.current = true;
      }}
      onInput={(event) => {
        typed.current = event.currentTarget.value;
      }}
      onBlur={(event) => isCalledAway(event) || end(true)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return;
        // It would press what takes the field's place.
        event.preventDefault();
        end(true, 'Enter');
      }}
      onClick={(event) => event.stopPropagation()}
      className={cn('w-full min-w-0 rounded-sm border border-brand bg-surface px-1 outline-none', className)}
    />
  );
}
