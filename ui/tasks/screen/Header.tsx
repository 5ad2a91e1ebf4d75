/*
 * Builds the top of the tasks screen: one row for the place and its main actions, a second one for
 * tabs, filters and display options, and the filter chips below. The route decides which of these
 * parts appear, while the lists supply the numbers and the tasks that the filters draw on. The
 * header holds no state of its own; its buttons call into the shared view or are links that change
 * the route.
 */
import { ChevronRight, Plus } from 'lucide-react';
import { Link } from 'react-router';
import { Button, cn } from '../../core/controls';
import type { ProjectLists } from '../data/project-lists';
import { useProject } from '../data/projects';
import { UnsavedMark } from '../description/UnsavedMark';
import { AnimatedSwap } from '../pieces/AnimatedSwap';
import { ProgressRing } from '../pieces/ProgressRing';
import { PROJECT_TEXTS } from '../projects/changes';
import { DisplayPopover } from './DisplayPopover';
import { FilterChips } from './FilterChips';
import { FilterPopover } from './FilterPopover';
import type { TasksRoute } from './route';
import { ScopeMenu } from './ScopeMenu';
import { StatusTabs } from './StatusTabs';
import { totalOf } from './sections';
import type { Lists } from './use-lists';
import { openComposer, openNewProject } from './view';

function Progress({ sections }: Pick<Lists, 'sections'>) {
  // Without a status totalOf covers the whole of the sections; with 'done' it covers that status
  // alone.
  const [all, done] = [totalOf(sections), totalOf(sections, 'done')];
  // Must come before the division below, since 0 / 0 would hand NaN to the ring. With 3 done out
  // of 12 the ring gets 0.25.
  if (all === 0) return null;
  return (
    <span
      className="ml-2 flex items-center gap-2 text-sm whitespace-nowrap text-quiet max-md:hidden"
      title="Done out of all tasks"
    >
      <ProgressRing value={done / all} />
      <span>
        <AnimatedSwap swapKey={done}>{done}</AnimatedSwap> of {all} done
      </span>
    </span>
  );
}

/** The two pages of a project. */
function ProjectNav({ project, shows }: { project: number; shows: TasksRoute['shows'] }) {
  // Each entry holds the page, its name and the end of its address. For project 7 they lead to
  // /projects/7 and /projects/7/tasks.
  const pages = [
    ['overview', 'Overview', ''],
    ['tasks', 'Tasks', '/tasks'],
  ] as const;
  // The mark for unsaved texts sits on the overview link only while the other page is open.
  return (
    <nav aria-label="Project" className="mr-2 ml-4 flex shrink-0 gap-5 text-sm">
      {pages.map(([page, name, path]) => (
        <Link
          key={page}
          to={`/projects/${project}${path}`}
          aria-current={page === shows ? 'page' : undefined}
          className="-mb-px flex h-head items-center gap-1.5 border-b-2 border-transparent text-quiet transition-colors hover:text-ink aria-[current]:border-ink aria-[current]:font-medium aria-[current]:text-ink"
        >
          {name}
          {page === 'overview' && shows !== page && <UnsavedMark id={project} texts={PROJECT_TEXTS} />}
        </Link>
      ))}
    </nav>
  );
}

interface HeaderProps {
  route: TasksRoute;
  lists: Lists;
  projects: ProjectLists;
}

export function Header({ route, lists, projects }: HeaderProps) {
  const { project, shows } = route;
  // Trash takes precedence: even if the route carries a project, its navigation is left out there.
  const isProject = project !== undefined && shows !== 'trash';
  // Called without a condition, as hooks must be, so it also runs when there is no project.
  const { project: record, error } = useProject(project);
  // The first match wins, so the project's own record is preferred to the summaries. Those let the
  // title appear when the record is absent but a list already has the project. Own projects may
  // not be there yet, hence the empty fallback. Without a project, an absent record matches at
  // once, as undefined equals undefined, and nothing is shown.
  const shown = [record, ...(projects.mine ?? []), ...projects.all].find(
    (one) => one?.project_id === project,
  );
  // The overview goes without the outer bottom border, the New task button and the second row.
  // openComposer is wrapped in an arrow function because it takes options for the new task, and
  // would otherwise receive the click event as those.
  return (
    <header className={cn('shrink-0 border-line', shows !== 'overview' && 'border-b')}>
      <div
        className={cn('flex h-head items-center gap-1 border-line px-6 max-xl:px-4', isProject && 'border-b')}
      >
        {project && (
          <>
            <Link
              to="/tasks"
              className="-ml-2 inline-flex h-7 shrink-0 items-center rounded-md px-2 text-sm text-quiet transition-colors hover:bg-hover hover:text-ink"
            >
              My tasks
            </Link>
            <ChevronRight className="size-3.5 text-mute" />
          </>
        )}
        <ScopeMenu route={route} shown={shown} isMissing={error !== null} lists={projects} />
        {isProject && <ProjectNav project={project} shows={shows} />}
        {shows === 'tasks' && <Progress sections={lists.sections} />}
        <span className="flex-1" />
        {projects.canCreate && shows !== 'trash' && (
          <Button variant="outline" onClick={openNewProject}>
            <Plus className="size-4" />
            New project
          </Button>
        )}
        {shows !== 'overview' && (
          <Button className="ml-1" onClick={() => openComposer()}>
            <Plus className="size-4" />
            New task
            <kbd className="ml-0.5 grid h-4.5 min-w-4.5 place-items-center rounded-sm bg-black/16 font-sans text-2xs">
              C
            </kbd>
          </Button>
        )}
      </div>
      {shows === 'tasks' && (
        <div className="flex h-head items-center gap-1 px-6 max-xl:px-4">
          <StatusTabs sections={lists.sections} />
          <span className="flex-1" />
          <FilterPopover project={project} loaded={lists.loaded} />
          <DisplayPopover project={project} />
        </div>
      )}
      <FilterChips project={project} loaded={lists.loaded} />
    </header>
  );
}
