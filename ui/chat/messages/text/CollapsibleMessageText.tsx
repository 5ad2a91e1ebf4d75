/*
 * Cuts a message of more than COLLAPSE_LINES lines, unless it is mostly code, and hands the
 * visible part to the caller's render. Each press adds up to COLLAPSE_STEP_CHARS characters, and
 * once all is shown the next press returns to the first lines.
 */
import { type ReactNode, useState } from 'react';
import { COLLAPSE_LINES, COLLAPSE_STEP_CHARS, isCodeHeavy, trimCollapsedText } from './collapse';

interface CollapsibleMessageTextProps {
  text: string;
  render(text: string, isCut: boolean): ReactNode;
}

/** Shows a long message by its first lines and goes on at the reader's wish. */
export function CollapsibleMessageText({ text, render }: CollapsibleMessageTextProps) {
  // The limit ends the split one line past the fold, which is enough to tell that the text is
  // longer.
  const lines = text.split('\n', COLLAPSE_LINES + 1);
  const isLong = lines.length > COLLAPSE_LINES && !isCodeHeavy(text);
  // Stands above the early return because hooks must run in the same order on each render.
  const [added, setAdded] = useState(0);
  if (!isLong) return render(text, false);

  const length = Math.min(lines.slice(0, COLLAPSE_LINES).join('\n').length + added, text.length);
  const hidden = text.length - length;
  const next = Math.min(COLLAPSE_STEP_CHARS, hidden);
  return (
    <>
      {hidden > 0 ? render(trimCollapsedText(text.slice(0, length)), true) : render(text, false)}
      {hidden > 0 && <span className="text-faint">… </span>}
      <button
        type="button"
        className="mt-0.5 rounded-sm text-sm font-medium text-brand select-none hover:underline"
        title={hidden > 0 ? `Show next ${next} characters` : 'Collapse message'}
        onClick={(event) => {
          event.stopPropagation();
          setAdded(hidden > 0 ? added + next : 0);
        }}
      >
        {hidden > 0 ? 'Show more' : 'Show less'}
      </button>
    </>
  );
}
