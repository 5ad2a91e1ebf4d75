import type { ReactNode } from 'react';
import { Button } from './Button';

interface OvertakenNoteProps {
  /** What has happened to the text, as a sentence. */
  what: string;
  onKeep(): void;
  onTake(): void;
  /** The other text. */
  children: ReactNode;
}

/** Stands below a text under way when another one was saved meanwhile: anyone who writes sees both and chooses. */
export const OvertakenNote = ({ what, onKeep, onTake, children }: OvertakenNoteProps) => (
  <section aria-label="The other text" className="mt-3 rounded-md border border-warning-line p-3">
    <p role="status" className="flex flex-wrap items-center text-xs text-warning-ink">
      {what} Yours isn't saved yet.
      <Button size="sm" variant="quiet" onClick={onKeep} className="ml-1">
        Keep mine
      </Button>
      <Button size="sm" variant="quiet" onClick={onTake} className="ml-1">
        Take the other
      </Button>
    </p>
    <div className="mt-2 text-sm text-quiet">{children}</div>
  </section>
);
