/*
 * Edits a project's key in a small form inside a popover. What is typed goes through
 * `toProjectKey` before it is kept, and `isProjectKey` then decides whether it may be handed on.
 * The popover closes before the parent hears of the key, and saving is left to the parent.
 */
import { type ReactElement, useId, useState } from 'react';
import {
  Button,
  Checked,
  Form,
  Input,
  MenuCaption,
  Popover,
  PopoverContent,
  PopoverTrigger,
} from '../../core/controls';
import { usePressBeside } from '../../core/controls/press-beside';
import { isProjectKey, toProjectKey } from './record';

function KeyForm({ value, onDone }: { value: string; onDone(key: string): void }) {
  // Starts from `value` and then goes its own way; a later change of `value` does not reach a form
  // that is already open.
  const [key, setKey] = useState(value);
  const isValid = isProjectKey(key);
  const id = useId();
  // This way out passes on a key only if it is valid and differs from the old one. Submitting the
  // form passes on an unchanged key too, so the receiver must compare for itself.
  usePressBeside(id, () => isValid && key !== value && onDone(key));
  return (
    <Form id={id} onSubmit={() => isValid && onDone(key)} className="px-2 pt-1 pb-2">
      <Checked error={!isValid && '2–10 letters or numbers, starting with a letter.'}>
        <Input
          dense
          aria-label="Project key"
          placeholder="ENG"
          value={key}
          onChange={(event) => setKey(toProjectKey(event.currentTarget.value))}
          className="font-medium"
        />
      </Checked>
      {isValid && <p className="mt-1.5 text-xs text-faint">Tasks will look like {key || 'KEY'}-12.</p>}
      <div className="mt-3 flex justify-end">
        <Button size="sm" type="submit" disabled={!isValid}>
          Done
        </Button>
      </div>
    </Form>
  );
}

interface ProjectKeyPickerProps {
  value: string;
  onChange(key: string): void;
  children: ReactElement;
}

export function ProjectKeyPicker({ value, onChange, children }: ProjectKeyPickerProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label="Project key" className="w-66">
        <MenuCaption>Project key</MenuCaption>
        <KeyForm
          value={value}
          onDone={(key) => {
            setOpen(false);
            onChange(key);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
