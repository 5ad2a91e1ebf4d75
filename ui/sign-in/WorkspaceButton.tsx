/*
 * Draws one workspace as a row to press, with its logo, its name, the employee's role there and,
 * if it is closed, the reason. The row decides nothing: it reports a press, and its owner says
 * which row is selected and whether a selection is running.
 */
import { ArrowRight, Ban } from 'lucide-react';
import { cn, DotSpinner } from '../core/controls';
import { AvatarWithFallback } from '../core/images';
import type { Workspace } from '../core/session';
import { isolated } from '../core/text';
import { disabledReason } from './select-workspace';

interface WorkspaceButtonProps {
  workspace: Workspace;
  /** This is the one that is being entered. */
  selected: boolean;
  /**
   * A selection is running in some row. The other rows are locked by it, while the selected one
   * stays enabled and shows a spinner in place of the arrow.
   */
  disabled: boolean;
  /**
   * Also called for a closed workspace, since aria-disabled does not stop a click. The owner must
   * refuse to enter it, as select in WorkspaceSelectorPage does by showing the reason.
   */
  onClick(): void;
}

export function WorkspaceButton({ workspace, selected, disabled, onClick }: WorkspaceButtonProps) {
  const { company, employee, is_disabled } = workspace;
  // An empty name counts as missing: with '' for the company and 'North' as workspace_name, the
  // row, its tooltip and the avatar all use 'North'.
  const name = company.name || workspace.workspace_name || 'Workspace';
  // Stays undefined for an open workspace, which leaves out both the badge and the explaining
  // line.
  const reason = is_disabled ? disabledReason(workspace) : undefined;
  return (
    <button
      type="button"
      // A closed workspace stays a button: it says why it is closed.
      aria-disabled={is_disabled || undefined}
      // The chosen one keeps the focus, for the case that it cannot be entered.
      disabled={disabled && !selected}
      onClick={onClick}
      className={cn(
        'ring-inside flex w-full items-center gap-2.5 p-3 pr-2 text-left transition-colors',
        selected ? 'bg-selected' : !is_disabled && 'hover:bg-hover disabled:opacity-50',
      )}
    >
      <AvatarWithFallback
        src={company.logo || workspace.workspace_logo}
        name={name}
        size={56}
        radius={12}
        className={cn(is_disabled && 'opacity-50 grayscale')}
      />
      <span className="min-w-0 flex-1">
        <span className="flex flex-wrap items-center gap-x-2 gap-y-0.5">
          <span
            className={cn('max-w-full truncate text-base font-medium', is_disabled && 'text-faint')}
            title={name}
          >
            {name}
          </span>
          {reason && (
            <span className="shrink-0 rounded-sm bg-draft-tint px-1.5 text-2xs font-medium text-draft">
              {reason.label}
            </span>
          )}
        </span>
        <span className="block truncate text-xs text-faint">
          {employee.name && `${isolated(employee.name)} · `}
          <span className="capitalize">{employee.role}</span>
          {employee.department && ` · ${employee.department}`}
        </span>
        {reason && <span className="mt-0.5 block text-xs text-quiet">{reason.text}</span>}
      </span>
      <span className="grid w-5 shrink-0 place-items-center">
        {is_disabled && <Ban className="text-mute" />}
        {!is_disabled && (selected ? <DotSpinner size="sm" /> : <ArrowRight className="text-faint" />)}
      </span>
    </button>
  );
}
