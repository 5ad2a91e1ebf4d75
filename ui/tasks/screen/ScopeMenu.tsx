/*
 * Shows where the user is as the title of the screen, and opens a menu that leads to their own
 * tasks, a project or the trash. A pick resets the parts of the shared view tied to the place
 * being left, and then navigates. The title is worked out from the route and the project that the
 * header found. Whether the menu is open is also kept in the shared view, so other parts of the
 * screen can open it.
 */
import { Check, ChevronDown, Plus, Trash2 } from 'lucide-react';
import { cn, ListEnd, Menu, MenuCaption, MenuItem, MenuSeparator, Skeleton } from '../../core/controls';
import { pushRecentItem } from '../../core/storage/recents';
import { navigate } from '../../core/window/navigation';
import type { ProjectLists } from '../data/project-lists';
import type { ProjectSummary } from '../data/records';
import { UnsavedMark } from '../description/UnsavedMark';
import { AnimatedSwap } from '../pieces/AnimatedSwap';
import { PROJECT_TEXTS } from '../projects/changes';
import { ProjectIcon } from '../projects/ProjectIcon';
import { addressOf, type Scope, type TasksRoute } from './route';
import { changeView, openNewProject, useView } from './view';

const MyTasksGlyph = ({ className }: { className: string }) => (
  <span className={cn('grid shrink-0 place-items-center rounded-sm bg-brand text-white', className)}>
    <Check className="size-3/5 stroke-2" />
  </span>
);

/**
 * The view outlives the navigation, so the assignee filter and the editing state are reset first.
 * Otherwise the next place would start with those of the last one.
 */
function showScope(scope: Scope): void {
  changeView({ assignee: 'all', editing: undefined });
  navigate(addressOf(scope));
}

/**
 * Records the project among the recent items, then goes there. A missing name becomes an empty
 * title, while a missing or empty key is replaced by 'Project'.
 */
function showProject({ project_id, project_name = '', project_key }: ProjectSummary): void {
  pushRecentItem({
    kind: 'project',
    id: project_id,
    title: project_name,
    sub: project_key || 'Project',
  });
  showScope(project_id);
}

interface ScopeMenuProps {
  route: TasksRoute;
  /** The project that is shown; missing while it is not known. */
  shown?: ProjectSummary;
  /** It could not be loaded. */
  isMissing: boolean;
  lists: ProjectLists;
}

/** The title of the screen. It leads to the other places where tasks are. */
export function ScopeMenu({ route: { project, shows }, shown, isMissing, lists }: ScopeMenuProps) {
  // The empty list of own tasks opens this menu by setting the same flag. An unset flag becomes
  // false, so that Menu is given a definite state.
  const isOpen = useView((view) => view.isScopeMenuOpen ?? false);
  // While mine is undefined, neither projects nor the sentence about having none appears; that
  // sentence needs a list that is present and empty. The failure row depends on retryMine alone,
  // so it can stand below projects that are already there.
  const { mine, retryMine, canCreate } = lists;
  const isTrash = shows === 'trash';
  // A known name comes first. Failing that, a project that could not be loaded is called
  // 'Project', and one without an error stays undefined.
  const projectName = shown?.project_name ?? (isMissing ? 'Project' : undefined);
  // Trash is tested before the project, here as in the icon and the ticks of the menu, so a
  // project in the route never shows as chosen there. An undefined title draws the skeleton:
  // project 7 with no name and no error shows it, and after an error it reads 'Project'.
  const title = isTrash ? 'Trash' : project ? projectName : 'My tasks';
  return (
    <Menu
      open={isOpen}
      onOpenChange={(isScopeMenuOpen) => changeView({ isScopeMenuOpen })}
      className="w-75"
      trigger={
        <button
          type="button"
          className={cn(
            'group flex h-8 min-w-0 items-center gap-2 rounded-md px-2 transition-colors hover:bg-hover aria-expanded:bg-hover',
            !project && '-ml-2',
          )}
        >
          {isTrash ? (
            <Trash2 className="size-4 text-quiet" />
          ) : project ? (
            <ProjectIcon icon={shown?.icon} size={16} />
          ) : (
            <MyTasksGlyph className="size-5" />
          )}
          <h1 className="flex min-w-0 text-lg font-semibold">
            {title ? (
              <AnimatedSwap swapKey={isTrash ? 'trash' : title}>{title}</AnimatedSwap>
            ) : (
              <Skeleton role="img" aria-label="Loading project" className="h-4 w-32" />
            )}
          </h1>
          <ChevronDown className="size-3.5 text-faint transition-transform duration-base group-aria-expanded:rotate-180" />
        </button>
      }
    >
      <MenuItem
        icon={<MyTasksGlyph className="size-4" />}
        chosen={!project && !isTrash}
        onSelect={() => showScope('mine')}
      >
        My tasks
      </MenuItem>
      <MenuSeparator />
      <MenuCaption>Projects</MenuCaption>
      <div className="scroll-bare max-h-80">
        {mine?.map((entry) => (
          <MenuItem
            key={entry.project_id}
            icon={<ProjectIcon icon={entry.icon} size={15} />}
            chosen={entry.project_id === project && !isTrash}
            detail={
              <span className="flex items-center gap-1.5">
                <UnsavedMark id={entry.project_id} texts={PROJECT_TEXTS} />
                {entry.task_count}
              </span>
            }
            onSelect={() => showProject(entry)}
          >
            {entry.project_name}
          </MenuItem>
        ))}
      </div>
      {mine?.length === 0 && (
        <p className="px-2 pb-1.5 text-sm text-quiet">
          You're not a member of any project yet. Ask an admin to add you.
        </p>
      )}
      {retryMine && <ListEnd rest="failed" what="projects" onMore={retryMine} className="px-2" />}
      {canCreate && (
        <MenuItem icon={<Plus className="size-4" />} onSelect={openNewProject}>
          New project
        </MenuItem>
      )}
      <MenuSeparator />
      <MenuItem icon={<Trash2 className="size-4" />} chosen={isTrash} onSelect={() => showScope('trash')}>
        Trash
      </MenuItem>
    </Menu>
  );
}
