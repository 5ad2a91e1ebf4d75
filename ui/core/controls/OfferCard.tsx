import { X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button } from './Button';
import { cn } from './cn';
import { useExpiry } from './use-expiry';

interface OfferCardProps {
  icon: ReactNode;
  title: string;
  text: string;
  /** What it offers to do, named by its verb. */
  action: string;
  onAccept(): void;
  /** The other answer; the cross gives it as well. */
  otherwise?: string;
  onDecline(): void;
  /** Milliseconds after which no answer is taken for the other one; without them it waits. */
  duration?: number;
  className?: string;
}

/** Offers something that can wait, without keeping anyone from work. */
export function OfferCard({
  icon,
  title,
  text,
  action,
  onAccept,
  otherwise = 'Later',
  onDecline,
  duration,
  className,
}: OfferCardProps) {
  const [isHeld, setHeld] = useState(false);
  const hold = () => setHeld(true);
  const release = () => setHeld(false);
  useExpiry(duration ?? 0, isHeld || !duration, onDecline);
  return (
    <section
      aria-label={title}
      onPointerEnter={hold}
      onPointerLeave={release}
      onFocus={hold}
      onBlur={release}
      // Nobody has asked for it: a press here leaves the focus where somebody is writing.
      onMouseDown={(event) => event.preventDefault()}
      className={cn(
        'flex w-75 animate-rise items-start gap-2.5 rounded-lg bg-surface p-3 shadow-md',
        className,
      )}
    >
      <span className="mt-0.5 text-brand">{icon}</span>
      <div className="min-w-0 flex-1">
        <h2 className="text-sm font-medium">{title}</h2>
        <p className="text-xs wrap-anywhere text-quiet">{text}</p>
        <div className="mt-2 flex gap-2">
          <Button variant="outline" size="sm" onClick={onAccept}>
            {action}
          </Button>
          <Button variant="quiet" size="sm" onClick={onDecline}>
            {otherwise}
          </Button>
        </div>
      </div>
      <button
        type="button"
        aria-label="Close"
        className="grid size-5 shrink-0 place-items-center rounded-sm text-faint hover:text-ink"
        onClick={onDecline}
      >
        <X className="size-3.5" />
      </button>
    </section>
  );
}
