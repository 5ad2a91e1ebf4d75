/*
 * Fills a chat that has no messages yet: a greeting with the employee's first name above the
 * composer, and a grid of starter prompts below it. Choosing a starter sends nothing. It writes
 * into the shared draft, from which the composer gets its text, and then puts the caret behind it.
 */
import type { RefObject } from 'react';
import { firstName, greetingNow } from '../../attendance';
import { cn } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { conversation } from './conversation';
import { COLUMN, Problem } from './Messages';
import { begun, STARTER_PROMPTS } from './starters';

const AssistantOrb = () => (
  <span className="orb mx-auto" style={{ '--orb': '96px' } as React.CSSProperties} aria-hidden>
    <span>
      <i />
      <i />
    </span>
  </span>
);

export function Greeting() {
  const { employee } = useAuthContext();
  // The employee may be absent, and without a name the greeting stands alone, with no comma.
  const name = firstName(employee?.name);
  const { text: greeting } = greetingNow();
  return (
    <div className={cn(COLUMN, 'shrink-0 pt-[clamp(16px,100dvh-540px,16dvh)]')}>
      <AssistantOrb />
      <h2 className="mt-9 mb-8 text-center text-2xl font-semibold text-balance wrap-anywhere">
        <span className="block text-faint">{name ? `${greeting}, ${name}` : greeting}</span>
        What can I help you with?
      </h2>
      <Problem className="mb-4" />
    </div>
  );
}

export function Starters({ field }: { field: RefObject<HTMLTextAreaElement | null> }) {
  function write(prompt: string): void {
    // The draft is read at the click, so what has been typed since the last drawing counts too.
    const text = begun(prompt, conversation.state.getState().draft.text);
    conversation.writing.write({ text });
    // The field gets the new text when it is drawn again. A caret set before that would be placed
    // in the old text, so this waits for the next frame.
    requestAnimationFrame(() => {
      field.current?.focus();
      field.current?.setSelectionRange(text.length, text.length);
    });
  }
  return (
    <ul className="my-4 grid grid-cols-3 overflow-hidden rounded-lg border border-line max-sm:grid-cols-2">
      {STARTER_PROMPTS.map(({ Icon, label, prompt }) => (
        <li key={label} className="-mt-px -ml-px flex border-t border-l border-line">
          <button
            type="button"
            onClick={() => write(prompt)}
            className="ring-inside flex h-11 min-w-0 flex-1 items-center gap-2.5 px-3.5 text-sm text-quiet transition-colors hover:bg-hover hover:text-ink"
          >
            <Icon className="size-4 text-faint" />
            <span className="truncate">{label}</span>
          </button>
        </li>
      ))}
    </ul>
  );
}
