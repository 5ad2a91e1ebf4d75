import { Search } from 'lucide-react';
import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { KeyCap } from '../../core/controls';
import { listen } from '../../core/events';
import { COMMANDS, capsOf } from '../keyboard/shortcuts';

const SHORTCUT = COMMANDS.find(({ event }) => event === 'keyboard-search');

/** The field in the top bar, with the key that leads there. */
export function SearchBox(props: ComponentProps<'input'>) {
  const { pathname } = useLocation();
  const field = useRef<HTMLInputElement>(null);
  // The chats answer the key by themselves: there it searches the open one.
  const hasKey = pathname !== '/chat';
  // From the moment that the field can be seen.
  useLayoutEffect(() => {
    if (!hasKey) return;
    return listen('keyboard-search', () => {
      field.current?.focus();
      field.current?.select();
    });
  }, [hasKey]);
  return (
    <label className="flex h-8 items-center gap-2 rounded-md border border-line bg-surface px-2.5 text-faint transition-colors focus-within:border-brand hover:border-edge">
      <Search className="size-4" />
      <input
        placeholder="Search"
        autoComplete="off"
        spellCheck={false}
        {...props}
        ref={field}
        className="min-w-0 flex-1 bg-transparent text-sm text-ink outline-none"
      />
      {hasKey && SHORTCUT && <KeyCap>{capsOf(SHORTCUT)}</KeyCap>}
    </label>
  );
}
