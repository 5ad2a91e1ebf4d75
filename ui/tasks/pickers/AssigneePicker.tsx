/*
 * Wraps the given element as the trigger of a popover in which people are picked. The choice
 * itself stays with the caller, whose props go on to `PeoplePicker`.
 */
import type { ComponentProps, ReactElement } from 'react';
import { Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import { PeoplePicker } from '../../core/people';

type PeopleProps = Pick<
  ComponentProps<typeof PeoplePicker>,
  'selected' | 'onToggle' | 'savingId' | 'options' | 'onRetry' | 'note' | 'tag'
>;

/** `tag` says what somebody is who was chosen. */
export function AssigneePicker({
  children,
  tag = 'Assignee',
  ...people
}: PeopleProps & { children: ReactElement }) {
  // The popover's label is the tag with an "s", "Assignee" becoming "Assignees", so a tag needs a
  // regular plural.
  return (
    <Popover>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label={`${tag}s`} className="w-80">
        <PeoplePicker {...people} tag={tag} />
      </PopoverContent>
    </Popover>
  );
}
