/*
 * Puts the filter choices in a menu behind a button that carries the number of filters in force.
 * The choices are read from the shared view and written back to it on each pick, so there is no
 * draft state and no step to apply them. Inside a project the menu offers the assignee, and
 * elsewhere it offers the projects found among the loaded tasks. Priorities and labels are offered
 * in both cases.
 */
import { ListFilter, Lock } from 'lucide-react';
import { useMemo } from 'react';
import { Button, cn, Menu, MenuCaption, MenuCheckbox, MenuItem, MenuSeparator } from '../../core/controls';
import { useTaskLabels } from '../data/labels';
import type { Task } from '../data/records';
import { priorityLabels } from '../data/status';
import { PriorityIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import {
  assigneeFilters,
  countFilters,
  PERSONAL,
  PRIORITY_KEYS,
  projectsAmong,
  toggleFilter,
} from './filters';
import { type AssigneeFilter, changeView, clearFilters, useView } from './view';

interface FilterPopoverProps {
  /**
   * Set inside a project. It decides whether the assignee or the project section appears, and it
   * is passed to countFilters for the badge.
   */
  project?: number;
  /** All tasks that could be shown. */
  loaded: readonly Task[];
}

/**
 * Priorities, labels and projects are lists that toggleFilter adds to or removes from, so several
 * can be ticked at once. The assignee is a single value, and therefore uses plain items with one
 * chosen. The priority key 'none' is a real filter value, but the icon expects undefined for it.
 */
function Choices({ project, loaded }: FilterPopoverProps) {
  const { filters, assignee } = useView((view) => view);
  const { labels } = useTaskLabels();
  // Spreads the key and name pairs into an array for mapping. Inside a project the array is empty,
  // which also hides the whole section through the length check below.
  const projects = useMemo(() => (project ? [] : [...projectsAmong(loaded)]), [project, loaded]);
  return (
    <>
      {project && (
        <>
          <MenuCaption>Assignee</MenuCaption>
          {(Object.keys(assigneeFilters) as AssigneeFilter[]).map((key) => (
            <MenuItem
              key={key}
              chosen={key === assignee}
              onSelect={(event) => {
                // Closing is a menu item's default reaction to being selected. Cancelling it keeps
                // the menu open, so that further filters can be set in the same visit.
                event.preventDefault();
                // Replaces the earlier assignee choice instead of adding to it.
                changeView({ assignee: key });
              }}
            >
              {assigneeFilters[key]}
            </MenuItem>
          ))}
          <MenuSeparator />
        </>
      )}
      <MenuCaption>Priority</MenuCaption>
      {PRIORITY_KEYS.map((key) => (
        <MenuCheckbox
          key={key}
          icon={<PriorityIcon priority={key === 'none' ? undefined : key} />}
          checked={filters.priorities.includes(key)}
          onToggle={() => toggleFilter('priorities', key)}
        >
          {priorityLabels[key]}
        </MenuCheckbox>
      ))}
      <MenuSeparator />
      <MenuCaption>Labels</MenuCaption>
      {labels.map(({ id, name, color }) => (
        <MenuCheckbox
          key={id}
          icon={<LabelDot color={color} />}
          checked={filters.labels.includes(id)}
          onToggle={() => toggleFilter('labels', id)}
        >
          {name}
        </MenuCheckbox>
      ))}
      {labels.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">No labels yet.</p>}
      {projects.length > 0 && (
        <>
          <MenuSeparator />
          <MenuCaption>Project</MenuCaption>
          {projects.map(([key, name]) => (
            <MenuCheckbox
              key={key}
              icon={key === PERSONAL && <Lock className="size-3.5" />}
              checked={filters.projects.includes(key)}
              onToggle={() => toggleFilter('projects', key)}
            >
              {name}
            </MenuCheckbox>
          ))}
        </>
      )}
    </>
  );
}

/** Chooses which tasks are shown. */
export function FilterPopover(props: FilterPopoverProps) {
  // Uses the same count as the chip row, so the two agree on whether anything is filtered. With 3
  // filters the button is tinted and shows a 3; with 0 the tint, the badge and the clearing item
  // all disappear.
  const count = useView((view) => countFilters(view, props.project));
  return (
    <Menu
      align="end"
      className="w-70"
      trigger={
        <Button
          variant="quiet"
          className={cn(
            'aria-expanded:bg-black/5 aria-expanded:text-ink',
            count > 0 &&
              'bg-brand-tint text-brand hover:bg-brand-tint hover:text-brand-pressed aria-expanded:bg-brand-tint aria-expanded:text-brand',
          )}
        >
          <ListFilter className="size-4" />
          Filter
          {count > 0 && (
            <span className="grid h-4 min-w-4 place-items-center rounded-full bg-brand px-1 text-2xs text-white">
              {count}
            </span>
          )}
        </Button>
      }
    >
      <div className="scroll-bare max-h-92">
        <Choices {...props} />
      </div>
      {count > 0 && (
        <div className="-mx-1 mt-1 border-t border-line px-1 pt-1">
          <MenuItem
            danger
            onSelect={(event) => {
              // Keeps the menu open after clearing. The item itself is removed once the count
              // reaches zero, while the choices above it remain and show their new state.
              event.preventDefault();
              clearFilters();
            }}
          >
            Clear all filters
          </MenuItem>
        </div>
      )}
    </Menu>
  );
}
