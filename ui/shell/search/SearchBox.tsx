import { Search } from 'lucide-react';
import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { ClearButton, KeyCap } from '../../core/controls';
import { listen } from '../../core/events';
import { COMMANDS, capsOf } from '../keyboard/shortcuts';

const SHORTCUT = COMMANDS.find(({ event }) => event === 'keyboard-search');

interface SearchBoxProps extends ComponentProps<'input'> {
  value: string;
  onClear(): void;
  /** Escape leads back: brings what the search has taken away. Returns whether it has taken anything. */
  onBack?(): boolean;
}

/** The field in the top bar, with the key that leads there. */
export function SearchBox({ onClear, onBack, onKeyDown, ...props }: SearchBoxProps) {
  const { pathname } = useLocation();
  const field = useRef<HTMLInputElement>(null);
  // From the moment that the field can be seen.
  useLayoutEffect(
    () =>
      listen('keyboard-search', () => {
        if (document.querySelector('[data-own-search]')) return;
        field.current?.focus();
        field.current?.select();
      }),
    [],
  );
  return (
    <label className="flex h-8 items-center gap-2 rounded-md border border-line bg-surface px-2.5 text-faint transition-colors focus-within:border-brand hover:border-edge">
      <Search className="size-4" />
      <input
        placeholder="Search"
        inputMode="search"
        autoComplete="off"
        spellCheck={false}
        {...props}
        onKeyDown={(event) => {
          onKeyDown?.(event);
          if (event.key !== 'Escape') return;
          const isBack = onBack?.();
          if (!props.value) return;
          // The key empties the field, and leaves it only then, or where somebody was called away from a text.
          event.stopPropagation();
          if (isBack) event.currentTarget.blur();
          else onClear();
        }}
        ref={field}
        className="min-w-0 flex-1 bg-transparent text-sm text-ink outline-none"
      />
      {props.value && <ClearButton onClear={onClear} className="-mr-1" />}
      {/* In the chats the key searches the open one. */}
      {!props.value && pathname !== '/chat' && SHORTCUT && <KeyCap>{capsOf(SHORTCUT)}</KeyCap>}
    </label>
  );
}
