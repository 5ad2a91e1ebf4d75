import { type ReactElement, useState } from 'react';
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

/** Wall times of the display zone as a date input writes them, "2024-03-05T18:00"; the empty text is none. */
export interface TaskDates {
  start: string;
  due: string;
}

const FIELDS = { start: 'Start', due: 'Due' } as const;

function DatesForm({ onDone, ...given }: TaskDates & { onDone(dates: TaskDates): void }) {
  const [dates, setDates] = useState<TaskDates>(given);
  const { start, due } = dates;
  const isReversed = start !== '' && due !== '' && due < start;
  return (
    <Form onSubmit={() => !isReversed && onDone(dates)} className="space-y-3 px-2 pt-1.5 pb-2">
      {(['start', 'due'] as const).map((which) => (
        <Checked key={which} error={which === 'due' && isReversed && 'Due must be after start.'}>
          {/* biome-ignore lint/a11y/noLabelWithoutControl: the field is inside */}
          <label className="block">
            <span className="mb-1.5 block text-xs text-quiet">{FIELDS[which]}</span>
            <Input
              dense
              type="datetime-local"
              max="9999-12-31T23:59"
              defaultValue={given[which]}
              onInput={({ currentTarget }) => setDates({ ...dates, [which]: currentTarget.value })}
              className="[&::-webkit-calendar-picker-indicator]:opacity-55"
            />
          </label>
        </Checked>
      ))}
      <div className="flex justify-end gap-2 pt-1">
        <Button size="sm" variant="quiet" onClick={() => onDone({ start: '', due: '' })}>
          Clear
        </Button>
        <Button size="sm" type="submit" disabled={isReversed}>
          Done
        </Button>
      </div>
    </Form>
  );
}

interface TaskDatesPopoverProps extends TaskDates {
  onChange(dates: TaskDates): void;
  children: ReactElement;
}

export function TaskDatesPopover({ start, due, onChange, children }: TaskDatesPopoverProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label="Dates" className="w-66">
        <MenuCaption>Dates</MenuCaption>
        <DatesForm
          key={`${start} ${due}`}
          start={start}
          due={due}
          onDone={(dates) => {
            setOpen(false);
            onChange(dates);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
