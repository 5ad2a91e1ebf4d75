/*
 * Draws the head of one group: its title and total in a button that folds the group, and a button
 * for a new task where the group has `onCreate`. It does not keep whether the group is folded; a
 * click goes up through `onToggle`, and the answer comes back in `group`.
 */
import { ChevronDown, Plus } from 'lucide-react';
import { useState } from 'react';
import { cn, IconButton } from '../../../core/controls';
import type { PlacedGroup } from './layout';

/** Lights up when it changes. */
function Total({ total }: { total: number }) {
  // The first total is drawn without the effect, since `hasChanged` starts as false. From 4 to 5
  // it turns true, and the new `key` remounts the span, which starts the animation again.
  const [last, setLast] = useState({ total, hasChanged: false });
  // Set while rendering, so React renders again at once; the comparison ends the loop.
  if (last.total !== total) setLast({ total, hasChanged: true });
  return (
    <span
      key={total}
      className={cn('inline-block font-normal text-faint', last.hasChanged && 'total-changed')}
    >
      {total}
    </span>
  );
}

interface GroupHeadProps {
  group: PlacedGroup;
  onToggle(): void;
}

export function GroupHead({ group, onToggle }: GroupHeadProps) {
  const { title, icon, total, isCollapsed, onCreate } = group;
  return (
    <h2
      className={cn(
        'group/head pointer-events-auto sticky top-0 flex h-9 items-center border-line bg-sunken pr-2',
        !isCollapsed && 'border-b',
      )}
    >
      <button
        type="button"
        aria-expanded={!isCollapsed}
        onClick={onToggle}
        className="ring-inside flex h-full flex-1 items-center gap-2 px-3 text-sm font-medium"
      >
        <ChevronDown
          className={cn(
            'size-3.5 text-faint transition-transform duration-base',
            isCollapsed && '-rotate-90',
          )}
        />
        {icon}
        {title}
        <Total total={total} />
      </button>
      {onCreate && (
        <IconButton
          size="sm"
          label="New task"
          title="New task (C)"
          onClick={() => onCreate()}
          className="opacity-0 group-hover/head:opacity-100 focus-visible:opacity-100"
        >
          <Plus className="size-4" />
        </IconButton>
      )}
    </h2>
  );
}
