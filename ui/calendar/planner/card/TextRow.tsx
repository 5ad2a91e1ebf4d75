import { X } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import { IconButton } from '../../../core/controls';
import { isCalledAway } from '../../../core/window/layers';
import { CardRow } from './CardRow';

interface TextRowProps {
  icon: ReactNode;
  label: string;
  placeholder: string;
  value: string;
  onChange(text: string): void;
  /** The field is there from the start. */
  isOpen?: boolean;
  /** Enter leads to the next line: it would save a new item, and invite everybody, before that is written. */
  leadsOn: boolean;
}

function leadOn(event: KeyboardEvent): void {
  if (event.key !== 'Enter') return;
  event.preventDefault();
  const next = event.currentTarget.closest('label')?.nextElementSibling;
  if (next instanceof HTMLElement) next.focus();
}

/** A line that becomes a field when it is pressed, and again a line when it is left empty. */
export function TextRow({
  icon,
  label,
  placeholder,
  value,
  onChange,
  isOpen = false,
  leadsOn,
}: TextRowProps) {
  const [isWriting, setWriting] = useState(false);
  const field = useRef<HTMLInputElement>(null);

  /** Another text is to take its place. */
  function clear(): void {
    setWriting(true);
    onChange('');
    field.current?.focus();
  }

  if (!value && !isWriting && !isOpen)
    return (
      <CardRow isText icon={icon} isEmpty onClick={() => setWriting(true)}>
        {placeholder}
      </CardRow>
    );
  return (
    <label className="flex h-9 items-center gap-3 rounded-md pl-2 text-sm transition-colors [:where(&>svg)]:text-faint focus-within:bg-hover hover:bg-hover">
      {icon}
      <input
        ref={field}
        // It takes the place of the line that was pressed.
        // biome-ignore lint/a11y/noAutofocus: the focus was on that line
        autoFocus={isWriting}
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.currentTarget.value)}
        onKeyDown={leadsOn ? leadOn : undefined}
        // Whoever takes out the last letter writes another text there.
        onFocus={() => setWriting(true)}
        onBlur={(event) => isCalledAway(event) || setWriting(false)}
        className="min-w-0 flex-1 outline-none"
      />
      {value && (
        <IconButton size="sm" label={`Clear ${label.toLowerCase()}`} onClick={clear}>
          <X />
        </IconButton>
      )}
    </label>
  );
}
