import type { ReactElement } from 'react';
import { Menu, MenuCaption, MenuItem, MenuNote } from '../../core/controls';
import { statusLabels, type TaskUiStatus } from '../data/status';
import { StatusIcon } from '../glyphs';

const STATUSES = Object.keys(statusLabels) as TaskUiStatus[];

interface StatusMenuProps {
  /** Missing where several tasks have one each. */
  value: TaskUiStatus | undefined;
  /** Told of another status only. */
  onChange(status: TaskUiStatus): void;
  /** Why no status can be chosen, if so. */
  disabledReason?: string;
  align?: 'start' | 'end';
  /** Left out, the control itself opens and closes it. */
  open?: boolean;
  onOpenChange?(open: boolean): void;
  children: ReactElement;
}

export function StatusMenu({ value, onChange, disabledReason, children, ...menu }: StatusMenuProps) {
  return (
    <Menu trigger={children} className="w-52" {...menu}>
      <MenuCaption>Change status…</MenuCaption>
      {STATUSES.map((status, place) => (
        <MenuItem
          key={status}
          icon={<StatusIcon status={status} />}
          keys={`${place + 1}`}
          chosen={status === value}
          disabled={Boolean(disabledReason)}
          onSelect={() => status !== value && onChange(status)}
        >
          {statusLabels[status]}
        </MenuItem>
      ))}
      <MenuNote>{disabledReason ?? 'Press 1–4 to choose'}</MenuNote>
    </Menu>
  );
}
