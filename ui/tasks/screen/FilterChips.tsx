/*
 * Shows the filters in force as a row of removable chips, and folds that row away when there are
 * none. The outer component counts the filters in the shared view and mounts the chips only when
 * the count is above zero. A click on a chip, or on Clear, writes to that view, and the row then
 * follows from the changed view. The chips keep no copy of the filters, so the row and the filter
 * menu read the same state.
 */
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { cn } from '../../core/controls';
import { useTaskLabels } from '../data/labels';
import type { Task } from '../data/records';
import { priorityLabels } from '../data/status';
import { PriorityIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import { assigneeFilters, countFilters, projectsAmong, toggleFilter } from './filters';
import { changeView, clearFilters, useView } from './view';

/**
 * The chip itself is the button, so a click on the name removes the filter just as a click on the
 * cross does.
 */
function Chip({ icon, children, onRemove }: { icon?: ReactNode; children: string; onRemove(): void }) {
  return (
    <button
      type="button"
      title="Remove filter"
      onClick={onRemove}
      className="inline-flex h-6.5 max-w-60 items-center gap-1.5 rounded-full border border-line pr-1.5 pl-2.5 text-xs text-quiet transition-colors hover:border-edge hover:text-ink"
    >
      {icon}
      <span className="truncate">{children}</span>
      <X className="size-3 text-faint" />
    </button>
  );
}

/**
 * The assignee chip needs a project and a value other than 'all', which stands for no choice and
 * is written back on removal. Label chips are built from the known labels, so they take that
 * list's order, and a chosen id absent from it gets no chip. A project key without a name among
 * the loaded tasks still gets a chip, titled 'Project'.
 */
function Chips({ project, loaded }: { project?: number; loaded: readonly Task[] }) {
  const { filters, assignee } = useView((view) => view);
  const { labels } = useTaskLabels();
  const names = projectsAmong(loaded);
  return (
    <>
      {project && assignee !== 'all' && (
        <Chip onRemove={() => changeView({ assignee: 'all' })}>{assigneeFilters[assignee]}</Chip>
      )}
      {filters.priorities.map((key) => (
        <Chip
          key={key}
          icon={<PriorityIcon priority={key === 'none' ? undefined : key} />}
          onRemove={() => toggleFilter('priorities', key)}
        >
          {priorityLabels[key] ?? key}
        </Chip>
      ))}
      {labels
        .filter(({ id }) => filters.labels.includes(id))
        .map(({ id, name, color }) => (
          <Chip key={id} icon={<LabelDot color={color} />} onRemove={() => toggleFilter('labels', id)}>
            {name}
          </Chip>
        ))}
      {filters.projects.map((key) => (
        <Chip key={key} onRemove={() => toggleFilter('projects', key)}>
          {names.get(key) ?? 'Project'}
        </Chip>
      ))}
      <button
        type="button"
        onClick={clearFilters}
        className="ml-1 h-6.5 rounded-md px-1.5 text-xs text-quiet transition-colors hover:text-ink"
      >
        Clear
      </button>
    </>
  );
}

/** The filters in force, each with the way out of it. */
export function FilterChips(props: { project?: number; loaded: readonly Task[] }) {
  // The wrapper stays mounted at zero so that its grid row can move between 1fr and 0fr. While
  // folded it is inert, which keeps it out of reach of focus and clicks.
  const isFiltered = useView((view) => countFilters(view, props.project) > 0);
  return (
    <div
      inert={!isFiltered}
      className={cn(
        'grid overflow-hidden transition-[grid-template-rows] duration-base',
        isFiltered ? 'grid-rows-[1fr]' : 'grid-rows-[0fr]',
      )}
    >
      <div className="min-h-0">
        {isFiltered && (
          <div className="flex flex-wrap items-center gap-1.5 px-6 pt-0.5 pb-2.5 max-xl:px-4">
            <Chips {...props} />
          </div>
        )}
      </div>
    </div>
  );
}
