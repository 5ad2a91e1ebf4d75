/*
 * Floats a toolbar over the list while tasks are ticked, and applies one change to all of them.
 * The ticked ids come from the shared view and the tasks from the caller; the bar joins the two at
 * the moment of the change. Priority and label changes pass through one wrapper that counts the
 * running work, which disables the buttons and shows the dots.
 */
import { X } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button, Dots, IconButton, Menu, MenuItem } from '../../../core/controls';
import { useTaskLabels } from '../../data/labels';
import type { Task } from '../../data/records';
import { PriorityIcon, StatusIcon } from '../../glyphs';
import { LabelDot, PriorityPicker, StatusMenu } from '../../pickers';
import { useLeaving } from '../../pieces/use-leaving';
import { clearSelection, useView } from '../view';
import { addLabel, changePriorities, changeStatuses } from './changes';

/**
 * Handed to useLeaving together with 'bar-out' for the bar's departure.
 */
const LEAVING_MS = 330;

interface BulkActionBarProps {
  /** In the order of the list; those that are ticked in it are changed. */
  tasks: readonly Task[];
}

function Bar({ tasks }: BulkActionBarProps) {
  const { ids } = useView((view) => view.selection);
  const { labels } = useTaskLabels();
  // A count and not a flag, because changes can overlap: the label menu stays open, so a second
  // label can be picked while the first is being added. The count then goes 2, 1, 0, and the bar
  // is busy until the last one ends.
  const [working, setWorking] = useState(0);
  const bar = useRef<HTMLDivElement>(null);
  useLeaving(bar, 'bar-out', LEAVING_MS);
  const isWorking = working > 0;

  async function change(act: (targets: Task[]) => Promise<void>): Promise<void> {
    // The updater form matters on both sides of the wait, since the value captured by this render
    // may be outdated by then.
    setWorking((count) => count + 1);
    // Filters the caller's tasks, so the targets keep the order of the list, and a ticked id that
    // is not among those tasks is passed over. The targets are fixed here; later ticks do not join
    // a running change.
    await act(tasks.filter(({ id }) => ids.has(id)));
    setWorking((count) => count - 1);
  }

  // Shared by the three buttons. The const assertion keeps 'quiet' a literal type, where a plain
  // object would widen it to string.
  const look = { variant: 'quiet', className: 'aria-expanded:bg-black/5 aria-expanded:text-ink' } as const;
  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label="Selected tasks"
      className="bar-in absolute bottom-6 left-1/2 z-panel flex -translate-x-1/2 items-center gap-0.5 rounded-xl bg-surface p-1.5 shadow-lg"
    >
      <span className="pr-1 pl-3 text-sm font-medium whitespace-nowrap">
        <output>{ids.size}</output> selected
      </span>
      <IconButton size="sm" label="Clear selection" title="Clear selection (Esc)" onClick={clearSelection}>
        <X className="size-4" />
      </IconButton>
      <span className="mx-2 h-5 w-px bg-line" />
      <StatusMenu
        value={undefined}
        onChange={(status) =>
          void changeStatuses(
            tasks.filter(({ id }) => ids.has(id)),
            status,
          )
        }
      >
        <Button {...look} disabled={isWorking}>
          <StatusIcon status="inProgress" />
          Status
        </Button>
      </StatusMenu>
      <PriorityPicker
        value={undefined}
        allowNone={false}
        onChange={(priority) => priority && void change((targets) => changePriorities(targets, priority))}
      >
        <Button {...look} disabled={isWorking}>
          <PriorityIcon priority="high" />
          Priority
        </Button>
      </PriorityPicker>
      <Menu
        side="top"
        align="center"
        className="w-56"
        trigger={
          <Button {...look} disabled={isWorking}>
            <span className="flex gap-0.5">
              <LabelDot color="#EF4444" />
              <LabelDot color="#3B82F6" />
            </span>
            Add label
          </Button>
        }
      >
        <div className="scroll-bare max-h-65">
          {labels.map((label) => (
            <MenuItem
              key={label.id}
              icon={<LabelDot color={label.color} />}
              onSelect={(event) => {
                // Keeps the menu open, so that several labels can be added in a row.
                event.preventDefault();
                void change((targets) => addLabel(targets, label));
              }}
            >
              {label.name}
            </MenuItem>
          ))}
          {labels.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">No labels yet.</p>}
        </div>
      </Menu>
      {isWorking && <Dots className="mx-2 size-4" />}
    </div>
  );
}

/** Changes all ticked tasks together. */
export function BulkActionBar(props: BulkActionBarProps) {
  // The bar is mounted only while something is ticked, so its hooks start afresh with each new
  // selection, the count of running work at zero.
  const isShown = useView((view) => view.selection.ids.size > 0);
  return isShown && <Bar {...props} />;
}
