/*
 * Offers the ordering, the showing of completed tasks and the properties to display. The current
 * choices are read from the shared view through useView, and a click writes the new one straight
 * back through changeDisplay. The controls therefore keep no copy of their own, and there is
 * nothing to confirm or undo on closing.
 */
import { List, SlidersHorizontal } from 'lucide-react';
import { Button, PillGroup, Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import { type TaskSortOption, taskSortOptions } from '../data/listing';
import { DEFAULT_DISPLAY, type TaskProperty, taskPropertyColumns } from './display';
import { changeDisplay, useView } from './view';

/**
 * Stands in the picker for a sort that is undefined. It is put in when the value is shown and
 * turned back into undefined when it is chosen, so "smart" itself is not written to the display. A
 * sort option with this same key would clash with it.
 */
const SMART = 'smart';
const ORDERINGS = [
  { value: SMART, label: 'Smart' },
  ...Object.entries(taskSortOptions).map(([value, label]) => ({ value, label })),
];
/**
 * The literal types let the chosen value go to changeDisplay as it is, while the ordering, whose
 * values are plain strings, needs a cast.
 */
const COMPLETED = [
  { value: 'show', label: 'Show' },
  { value: 'hide', label: 'Hide' },
] as const;

function Properties({ project }: { project?: number }) {
  const props = useView((view) => view.display.props);
  const columns = Object.entries(taskPropertyColumns) as [TaskProperty, string][];
  // Makes a new array and leaves the current one untouched. A property that is on is filtered out,
  // one that is off goes to the end, so switching "project" off and on again moves it last in
  // props. The buttons don't move, since they follow taskPropertyColumns.
  const toggle = (key: TaskProperty) =>
    changeDisplay({ props: props.includes(key) ? props.filter((one) => one !== key) : [...props, key] });
  // With a project given, the "project" button is left out, but props is not changed: if that
  // property was on, it is still on where the button shows again.
  return (
    <div className="flex flex-wrap gap-1.5">
      {columns
        .filter(([key]) => !project || key !== 'project')
        .map(([key, label]) => (
          <button
            key={key}
            type="button"
            aria-pressed={props.includes(key)}
            onClick={() => toggle(key)}
            className="h-6.5 rounded-md border border-line px-2 text-xs text-quiet transition-colors hover:border-edge hover:text-ink aria-pressed:border-brand-line aria-pressed:bg-brand-tint aria-pressed:font-medium aria-pressed:text-brand"
          >
            {label}
          </button>
        ))}
    </div>
  );
}

/** Chooses how the tasks are shown. */
export function DisplayPopover({ project }: { project?: number }) {
  const { sort, completed } = useView((view) => view.display);
  // The reset at the bottom names sort as undefined besides the defaults. changeDisplay is given
  // only the fields that change, so a chosen ordering could otherwise survive the reset if the
  // defaults don't mention sort.
  return (
    <Popover>
      <PopoverTrigger>
        <Button
          variant="quiet"
          title="Display options"
          className="aria-expanded:bg-black/5 aria-expanded:text-ink"
        >
          <SlidersHorizontal className="size-4" />
          Display
        </Button>
      </PopoverTrigger>
      <PopoverContent align="end" aria-label="Display options" className="w-85 p-0">
        <div className="space-y-4 p-3">
          <span className="inline-flex h-7 items-center gap-1.5 rounded-md bg-ground px-2.5 text-sm font-medium">
            <List className="size-4 text-quiet" />
            List
          </span>
          <section>
            <h3 className="mb-2 text-xs text-faint">Ordering</h3>
            <PillGroup
              label="Ordering"
              choices={ORDERINGS}
              value={sort ?? SMART}
              onChange={(next) =>
                changeDisplay({ sort: next === SMART ? undefined : (next as TaskSortOption) })
              }
            />
          </section>
          <section className="flex items-center justify-between">
            <h3 className="text-xs text-faint">Completed tasks</h3>
            <PillGroup
              label="Completed tasks"
              choices={COMPLETED}
              value={completed}
              onChange={(next) => changeDisplay({ completed: next })}
            />
          </section>
          <section>
            <h3 className="mb-2 text-xs text-faint">Display properties</h3>
            <Properties project={project} />
          </section>
        </div>
        <div className="border-t border-line px-1 py-1.5">
          <Button
            variant="quiet"
            size="sm"
            className="px-2"
            onClick={() => changeDisplay({ ...DEFAULT_DISPLAY, sort: undefined })}
          >
            Reset to default
          </Button>
        </div>
      </PopoverContent>
    </Popover>
  );
}
