/*
 * Offers the reminder choices in a menu where each press adds or removes one, and sends the whole
 * new list up through `onChange`.
 */
import { Bell } from 'lucide-react';
import { Button, Menu, MenuItem } from '../../../core/controls';
import { type PlannerCard, REMINDER_CHOICES } from './card';

interface RemindersProps {
  /**
   * Each number is the `minutes` of a choice; the list follows the order of the presses and is not
   * sorted.
   */
  reminders: readonly number[];
  onChange(changes: Partial<PlannerCard>): void;
}

/** When to be reminded; any number of choices. */
export function Reminders({ reminders, onChange }: RemindersProps) {
  const count = reminders.length;
  return (
    <Menu
      side="top"
      trigger={
        <Button variant="quiet" className="gap-3 px-2 font-normal">
          <Bell className="text-faint" />
          {count > 0 ? `${count} Reminder${count > 1 ? 's' : ''}` : 'Add Reminder'}
        </Button>
      }
    >
      {REMINDER_CHOICES.map(({ minutes, label }) => {
        const isChosen = reminders.includes(minutes);
        return (
          <MenuItem
            key={minutes}
            chosen={isChosen}
            onSelect={(event) => {
              // Others may follow.
              event.preventDefault();
              // With [10, 30], pressing 30 leaves [10], and pressing it again gives [10, 30].
              // Because the value is filtered out first, it cannot stand there twice.
              const others = reminders.filter((one) => one !== minutes);
              onChange({ reminders: isChosen ? others : [...others, minutes] });
            }}
          >
            {label}
          </MenuItem>
        );
      })}
    </Menu>
  );
}
