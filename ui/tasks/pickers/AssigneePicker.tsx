import type { ComponentProps, ReactElement } from 'react';
import { Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import { PeoplePicker } from '../../core/people';

type PeopleProps = Pick<
  ComponentProps<typeof PeoplePicker>,
  'selected' | 'onToggle' | 'savingId' | 'options' | 'note'
>;

export function AssigneePicker({ children, ...people }: PeopleProps & { children: ReactElement }) {
  return (
    <Popover>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label="Assignees" className="w-66">
        <PeoplePicker {...people} tag="Assignee" />
      </PopoverContent>
    </Popover>
  );
}
