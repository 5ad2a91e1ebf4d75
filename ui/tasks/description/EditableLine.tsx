import type { ComponentProps, KeyboardEvent, Ref } from 'react';
import { finishText } from '../../core/window/in-use';
import { asWritten, noteWritten } from '../editor';
import { usePendingEdit } from '../pieces/use-pending-edit';

interface EditableLineProps
  extends Pick<
    ComponentProps<'input'>,
    'aria-label' | 'className' | 'maxLength' | 'placeholder' | 'readOnly' | 'required'
  > {
  /** Of one that wraps. */
  ref?: Ref<HTMLTextAreaElement>;
  value: string;
  /** Shows all of a long text, below each other, where others end at the edge. */
  wraps?: boolean;
  /** Told what was written, without blanks around it. */
  onCommit(text: string): void;
  /** Told of every letter. */
  onWrite?(text: string): void;
  /** Told that what was written is not wanted. */
  onDrop?(): void;
  /** Enter leads on to where the next words belong, and so does Tab: a blank would press a button between. */
  onEnter?(): void;
}

/** One line that is written in its place. Enter and leaving it save, Escape does not. */
export function EditableLine({
  value,
  wraps = false,
  onCommit,
  onWrite,
  onDrop,
  onEnter,
  className,
  ref,
  ...rest
}: EditableLineProps) {
  const { shown, change, finish, drop } = usePendingEdit<string>((text) => onCommit(text.trim()));
  const written = asWritten(value);
  const field = {
    ...rest,
    value: shown ?? (typeof written === 'string' ? written : value),
    onChange({ currentTarget }: { currentTarget: HTMLInputElement | HTMLTextAreaElement }): void {
      const { value: entered, selectionEnd } = currentTarget;
      const text = entered.replace(/\n/g, ' ');
      if (text !== entered) {
        currentTarget.value = text;
        // Another value takes the caret to its end, and the next words with it.
        currentTarget.setSelectionRange(selectionEnd, selectionEnd);
      }
      change(text);
      onWrite?.(text);
      noteWritten(text.trim(), text.trimStart());
    },
    onBlur: finish,
    onKeyDown(event: KeyboardEvent<HTMLElement>): void {
      const { key, currentTarget } = event;
      const leadsOn = key === 'Enter' || (key === 'Tab' && !event.shiftKey && onEnter && !rest.readOnly);
      if (!leadsOn && key !== 'Escape') return;
      // It would begin a line where it leads to.
      event.preventDefault();
      if (leadsOn) {
        currentTarget.blur();
        onEnter?.();
        return;
      }
      drop();
      onDrop?.();
      finishText(currentTarget);
    },
  };
  return wraps ? (
    <textarea {...field} ref={ref} rows={1} className={`field-sizing-content resize-none ${className}`} />
  ) : (
    <input {...field} className={className} />
  );
}
