/*
 * Draws one chosen person with picture, name and a button to remove them. It holds no selection: a
 * press only calls `onRemove`, and the chip stays until its parent stops drawing it.
 */
import { X } from 'lucide-react';
import { cn } from '../controls';
import { AvatarWithFallback } from '../images';
import { type PersonOption, useNamesakeHint } from './employees';
import { PersonName } from './PersonName';

interface PersonChipProps {
  person: PersonOption;
  onRemove(): void;
  /** Pixels of the picture. */
  size: number;
  className: string;
}

/** Somebody among the chosen. */
export function PersonChip({ person: { id, name, image }, onRemove, size, className }: PersonChipProps) {
  // `PersonName` shows this hint by itself; here it goes into the button's label, so that the
  // buttons of two namesakes differ for a screen reader as well.
  const hint = useNamesakeHint(id, name);
  return (
    <span className={cn('flex items-center gap-1.5 text-xs', className)}>
      <AvatarWithFallback src={image} name={name} size={size} radius={size / 2} />
      <PersonName id={id} name={name} />
      <button
        type="button"
        aria-label={`Remove ${name}${hint ? `, ${hint}` : ''}`}
        onClick={onRemove}
        className="pointer-events-auto grid size-6 shrink-0 place-items-center rounded-full text-faint transition-colors hover:text-ink"
      >
        <X className="size-3" />
      </button>
    </span>
  );
}
