import type { ComponentProps } from 'react';
import { pasteWithMarks } from '../rich-text/list-marks';
import { cn } from './cn';
import { DENSE, FIELD } from './Fields';
import { useProblem } from './Form';

interface TextAreaProps extends ComponentProps<'textarea'> {
  /** Becomes higher with its text, between the `min-h` and `max-h` of its classes. */
  grows?: boolean;
}

/** Text of several lines; the employee can make it higher. */
export function TextArea({ grows = false, className, ...rest }: TextAreaProps) {
  return (
    <textarea
      onPaste={pasteWithMarks}
      {...useProblem()}
      {...rest}
      className={cn(
        FIELD,
        DENSE,
        'block h-auto py-1.5',
        grows ? 'field-sizing-content resize-none' : 'resize-y',
        className,
      )}
    />
  );
}
