import type { ComponentProps } from 'react';
import { usePendingEdit } from './use-pending-edit';

interface EditableLineProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string;
  /** Told what was written, without blanks around it. */
  onCommit(text: string): void;
  /** Told of every letter. */
  onWrite?(text: string): void;
  /** Told that what was written is not wanted. */
  onDrop?(): void;
  /** Enter leads on to where the next words belong. */
  onEnter?(): void;
}

/** One line that is written in its place. Enter and leaving it save, Escape does not. */
export function EditableLine({ value, onCommit, onWrite, onDrop, onEnter, ...rest }: EditableLineProps) {
  const { shown, change, finish, drop } = usePendingEdit<string>((text) => onCommit(text.trim()));
  return (
    <input
      {...rest}
      value={shown ?? value}
      onChange={({ currentTarget }) => {
        change(currentTarget.value);
        onWrite?.(currentTarget.value);
      }}
      onBlur={finish}
      onKeyDown={({ key, currentTarget }) => {
        if (key !== 'Enter' && key !== 'Escape') return;
        if (key === 'Escape') {
          drop();
          onDrop?.();
        }
        currentTarget.blur();
        if (key === 'Enter') onEnter?.();
      }}
    />
  );
}
