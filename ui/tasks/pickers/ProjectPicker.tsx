/*
 * Chooses the project of a task from a popover, or no project where personal tasks are allowed.
 * ProjectPicker holds whether it is open and closes it at a choice; ProjectList filters the given
 * projects, turns them into rows and feeds them to the list cursor. Loading is left to the caller,
 * who passes the projects and, after a failure, an onRetry. A short list is steered from the list
 * itself, a long one from a search field.
 */
import { type ReactElement, useState } from 'react';
import {
  keepHeight,
  ListEnd,
  MenuCaption,
  MenuRow,
  MenuSearch,
  Popover,
  PopoverContent,
  PopoverTrigger,
  useListCursor,
} from '../../core/controls';
import { plainLetters } from '../../core/text';
import type { ProjectSummary } from '../data/records';

export type ProjectOption = Pick<
  ProjectSummary,
  'project_id' | 'project_name' | 'project_key' | 'icon' | 'can_create_tasks'
>;

/** So many are seen at once; more can be searched. */
const FEW = 6;

interface Row {
  id: number | null;
  name: string;
  badge: string;
  /** A second line. */
  note?: string;
  disabled?: boolean;
}

/**
 * Its null id is what onChange receives, so choosing this row needs no case of its own.
 */
const PERSONAL: Row = {
  id: null,
  name: 'No project',
  badge: '—',
  note: 'Personal · only you can see it',
};

/**
 * Only an explicit false closes a project; an undefined can_create_tasks leaves it open. The badge
 * is the key cut to four characters, or else the first three of the name: "Project 7" without a
 * key gives "PRO".
 */
function rowOf({ project_id, project_name = '', project_key, can_create_tasks }: ProjectOption): Row {
  const isClosed = can_create_tasks === false;
  return {
    id: project_id,
    name: project_name,
    badge: (project_key || project_name.slice(0, 3)).toUpperCase().slice(0, 4),
    ...(isClosed && { disabled: true, note: "You're not a member" }),
  };
}

/**
 * Expects search to have gone through plainLetters already. An empty search is found in any text
 * that is defined.
 */
const holds = (text: string | undefined, search: string): boolean =>
  text !== undefined && plainLetters(text).includes(search);

interface ProjectListProps {
  projects: readonly ProjectOption[];
  /** Null for a personal task, nothing where none is chosen yet. */
  value: number | null | undefined;
  /** Told of the present project as well; null is a personal task. */
  onChange(project: number | null): void;
  allowPersonal?: boolean;
  /** Given where the projects could not be loaded. */
  onRetry?(): void;
}

function ProjectList({ projects, value, onChange, allowPersonal = false, onRetry }: ProjectListProps) {
  const [search, setSearch] = useState('');
  const wanted = plainLetters(search.trim());
  const found = projects.filter(
    ({ project_name, project_key }) => holds(project_name, wanted) || holds(project_key, wanted),
  );
  // "No project" is offered only while nothing is searched for, so it never stands among the
  // matches.
  const rows = [...(allowPersonal && !wanted ? [PERSONAL] : []), ...found.map(rowOf)];
  const { field, list, optionOf } = useListCursor({
    items: rows,
    // Made text to match startAt: null becomes "null", the key of "No project", while an undefined
    // value becomes "undefined", which is no row's key, so the cursor isn't sent to one.
    keyOf: ({ id }) => `${id}`,
    // Closed projects stay in the list with their note, so a choice of one has to be dropped here.
    onChoose: ({ id, disabled }) => !disabled && onChange(id),
    startAt: `${value}`,
    nameOf: ({ name }) => name,
  });
  // Counts all projects rather than those found; otherwise the search field would vanish as soon
  // as typing had narrowed the list to six.
  const isLong = projects.length > FEW;

  return (
    <>
      {isLong ? (
        <MenuSearch
          {...field}
          aria-label="Move to project…"
          placeholder="Move to project…"
          value={search}
          onChange={setSearch}
        />
      ) : (
        <MenuCaption>Set project…</MenuCaption>
      )}
      <div
        {...(!isLong && { ...field, tabIndex: 0 })}
        {...list}
        ref={keepHeight}
        role="listbox"
        aria-label="Projects"
        className="scroll-bare max-h-72 rounded-md outline-none"
      >
        {rows.map((row) => (
          <MenuRow
            key={row.id}
            {...optionOf(row)}
            disabled={row.disabled}
            chosen={row.id === value}
            icon={
              <span className="grid h-5 w-9 shrink-0 place-items-center rounded-sm bg-ground text-2xs font-medium text-quiet">
                {row.badge}
              </span>
            }
          >
            {row.name}
            {row.note && (
              <span className="-mt-0.5 block truncate pb-1 text-xs font-normal text-faint">{row.note}</span>
            )}
          </MenuRow>
        ))}
        {rows.length === 0 && !onRetry && (
          <p className="px-2 py-1.5 text-sm text-faint">
            {wanted ? 'No matching projects.' : 'No projects yet.'}
          </p>
        )}
      </div>
      {onRetry && <ListEnd rest="failed" what="projects" onMore={onRetry} className="px-2" />}
    </>
  );
}

export function ProjectPicker({
  children,
  onChange,
  ...list
}: ProjectListProps & { children: ReactElement }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label="Project" className="w-68">
        <ProjectList
          {...list}
          onChange={(project) => {
            // The popover is closed whichever row is chosen, the present project included, before
            // the caller is told.
            setOpen(false);
            onChange(project);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
