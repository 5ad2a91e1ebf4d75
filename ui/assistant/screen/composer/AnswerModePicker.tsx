/*
 * Offers the answer modes in a menu that opens above its button. It keeps no choice of its own:
 * the mode comes in from outside, a pick goes out through onChange, and the button changes once
 * the new mode is handed back.
 */
import { ChevronDown } from 'lucide-react';
import { Menu, MenuItem } from '../../../core/controls';
import { RESPONSE_MODES } from '../../core/config';
import type { ResponseMode } from '../../core/types';

interface AnswerModePickerProps {
  mode: ResponseMode;
  onChange(mode: ResponseMode): void;
}

export function AnswerModePicker({ mode, onChange }: AnswerModePickerProps) {
  // A mode that isn't in the list is shown as the first one, both on the button and as the chosen
  // item. Nothing is reported for that, so the caller's value stays until the employee picks.
  const selected = RESPONSE_MODES.find(({ id }) => id === mode) ?? RESPONSE_MODES[0];
  return (
    <Menu
      side="top"
      align="end"
      className="w-68"
      trigger={
        <button
          type="button"
          aria-label={`Answer mode: ${selected?.name}`}
          className="flex h-8 items-center gap-1 rounded-md px-2 text-sm text-quiet transition-colors hover:bg-black/5 hover:text-ink aria-expanded:bg-black/5 aria-expanded:text-ink"
        >
          {selected?.name}
          <ChevronDown className="size-3.5" />
        </button>
      }
    >
      {RESPONSE_MODES.map(({ id, name, description, badge }) => (
        <MenuItem key={id} chosen={id === selected?.id} onSelect={() => onChange(id)} className="py-1.5">
          <span className="flex items-center gap-1.5 font-medium">
            {name}
            {badge && (
              <span className="rounded-sm bg-brand-tint px-1.5 text-2xs font-medium text-brand">{badge}</span>
            )}
          </span>
          <span className="block text-xs font-normal text-quiet">{description}</span>
        </MenuItem>
      ))}
    </Menu>
  );
}
