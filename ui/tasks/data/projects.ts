/**
 * The projects that this window shows: what the server has of each, and over it what the employee has changed and the
 * server not yet answered.
 */
import { useStore } from 'zustand';
import { optimisticChanges } from '../../core/data/optimistic-changes';
import { invalidate, useAnswer } from '../../core/data/queries';
import { forgetOnWorkspaceChange, inThisWorkspace, workspaceStore } from '../../core/data/workspace';
import { listen } from '../../core/events';
import { withErrorToast } from '../../core/request';
import { afterTyping } from '../../core/window/after-typing';
import type { ProjectEvent } from '../events';
import { projectService } from './project-service';
import type { Project } from './records';

type Projects = ReadonlyMap<number, Project>;

const store = workspaceStore<Projects>(() => new Map());

/** The projects as the server has them. */
let known: Projects = new Map();
const show = () => store.setState(own.over(known), true);
const own = optimisticChanges<Projects>({
  accept(change) {
    known = change(known);
    show();
  },
  show,
});

function forget(): void {
  known = new Map();
}
forgetOnWorkspaceChange(forget);
listen('answers:forget', () => {
  forget();
  show();
});

function take(project: Project): void {
  known = new Map(known).set(project.project_id, project);
  show();
}

/** An answer that something newer has overtaken is asked for again. */
export async function loadProject(id: number): Promise<Project> {
  for (;;) {
    const before = known.get(id);
    const project = await inThisWorkspace(projectService.getProject(id));
    if (known.get(id) !== before) continue;
    take(project);
    return project;
  }
}

const keyOf = (id: number | undefined) => ['project', id];
/** A project that was left and is opened again is asked for again. */
const FRESH_MS = 10_000;

/** A project, which is loaded while somebody shows it; the error is about a missing one only. */
export function useProject(id: number | undefined) {
  const { error, reload } = useAnswer({
    queryKey: keyOf(id),
    queryFn: () => loadProject(Number(id)),
    staleTime: FRESH_MS,
    enabled: id !== undefined,
  });
  const project = useStore(store, (projects) => projects.get(Number(id)));
  return { project, error: project ? null : error, reload };
}

/** A project as it is shown, if somebody has opened it. */
export const projectNow = (id: number): Project | undefined => store.getState().get(id);

interface Change {
  /** The fields that it changes, as they are shown until the server has answered. */
  shown(project: Project): Partial<Project>;
  /** Returns the project as it is then. */
  send(): Promise<Project>;
  /** What is said of a refusal. */
  failure: string;
}

/** Shows a change of a project at once and sends it after earlier ones. Returns whether the server accepted it. */
export async function changeProject(id: number, { shown, send, failure }: Change): Promise<boolean> {
  const apply = (projects: Projects): Projects => {
    const project = projects.get(id);
    return project ? new Map(projects).set(id, { ...project, ...shown(project) }) : projects;
  };
  const isAccepted = await own.change([id], apply, async () => {
    const before = known.get(id);
    const project = await withErrorToast(failure, send());
    if (known.get(id) === before) return (projects: Projects) => new Map(projects).set(id, project);
    // Something newer has come meanwhile, maybe without this change.
    invalidate(...keyOf(id));
    return undefined;
  });
  if (isAccepted) {
    invalidate('projects');
    invalidate(...keyOf(id), 'activity');
  }
  return isAccepted;
}

/** The project that an event is about. */
export const projectOf = ({ project, project_id }: ProjectEvent): number => Number(project?.id ?? project_id);

export const isDeletion = ({ event, type }: ProjectEvent): boolean =>
  event === 'project.deleted' || type === 'project_deleted';

listen('pusher:project_event', (event) => {
  const id = projectOf(event);
  invalidate('projects');
  if (!isDeletion(event)) return invalidate(...keyOf(id));
  afterTyping(() => {
    known = new Map([...known].filter(([other]) => other !== id));
    show();
  });
});
