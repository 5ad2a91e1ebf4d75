import { Search, X } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from './cn';
import { DENSE, FIELD } from './Fields';

interface ClearButtonProps {
  onClear(): void;
  className?: string;
}

/** Stands beside the input that it empties. */
export function ClearButton({ onClear, className }: ClearButtonProps) {
  return (
    <button
      type="button"
      // Tab leads from the search to what is written next: those letters would go nowhere.
      tabIndex={-1}
      onClick={(event) => {
        onClear();
        event.currentTarget.parentElement?.querySelector('input')?.focus();
      }}
      aria-label="Clear search"
      className={cn(
        'grid size-5 shrink-0 place-items-center rounded-sm text-faint hover:text-ink',
        className,
      )}
    >
      <X className="size-3.5" />
    </button>
  );
}

interface SearchFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string;
  onChange(text: string): void;
}

/** The attributes go to the field, the classes to the whole. */
export function SearchField({ value, onChange, className, ...rest }: SearchFieldProps) {
  return (
    <span className={cn('relative block', className)}>
      <Search className="pointer-events-none absolute top-2 left-2.5 size-4 text-faint" />
      <input
        inputMode="search"
        {...rest}
        value={value}
        onChange={(event) => onChange(event.currentTarget.value)}
        className={cn(FIELD, DENSE, 'pr-8 pl-8.5')}
      />
      {value && <ClearButton onClear={() => onChange('')} className="absolute top-1.5 right-1.5" />}
    </span>
  );
}
