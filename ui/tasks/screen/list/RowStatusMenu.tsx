import { createPortal } from 'react-dom';
import type { Task } from '../../data/records';
import { editPermissionReason, type TaskUiStatus, toUiStatus } from '../../data/status';
import { StatusMenu } from '../../pickers';

interface RowStatusMenuProps {
  task: Task;
  /** Of the row; the menu opens at it. */
  button: HTMLElement;
  onChange(task: Task, to: TaskUiStatus): void;
  onClose(): void;
}

/** All rows share one menu: one for each would take as long to draw as the rows themselves. */
export function RowStatusMenu({ task, button, onChange, onClose }: RowStatusMenuProps) {
  function close(): void {
    onClose();
    // What the menu holds for its opener is inside the button and takes no focus.
    setTimeout(() => button.focus());
  }
  return createPortal(
    <StatusMenu
      open
      onOpenChange={close}
      value={toUiStatus(task)}
      onChange={(to) => onChange(task, to)}
      disabledReason={editPermissionReason(task)}
    >
      <span aria-hidden className="pointer-events-none absolute inset-0" />
    </StatusMenu>,
    button,
  );
}
