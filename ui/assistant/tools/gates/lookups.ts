import { calendarApi, loadEvents, meetingsApi } from '../../../calendar';
import type { CalendarDay } from '../../../core/time';
import { projectService, taskService } from '../../../tasks';
import { loadBoard } from '../board';
import { type Row, row } from '../phrases';
import { assistantGet, reading } from '../request';

/** Looks things up. Within the checks of one call the server is asked only once for each. */
export type Lookups = ReturnType<typeof liveLookups>;

export function liveLookups(signal?: AbortSignal) {
  const answers = new Map<string, Promise<unknown>>();
  const once = <Answer>(name: string, ask: () => Promise<Answer>): Promise<Answer> => {
    const known = answers.get(name) ?? ask();
    answers.set(name, known);
    return known as Promise<Answer>;
  };
  return {
    get: (path: string): Promise<Row> => once(path, () => assistantGet(path, signal).then(row)),
    task: (id: unknown) => once(`task ${id}`, () => reading(taskService.getTask(Number(id)))),
    board: () => once('board', loadBoard),
    meeting: (id: unknown) => once(`meeting ${id}`, () => reading(meetingsApi.getMeeting(Number(id)))),
    event: (id: unknown) => once(`event ${id}`, () => reading(calendarApi.getEvent(Number(id)))),
    /** Both days included, as the server counts them. */
    events: (from: CalendarDay, to: CalendarDay) =>
      once(`events ${from} ${to}`, () => reading(loadEvents(from, to))),
    project: (id: unknown) => once(`project ${id}`, () => reading(projectService.getProject(Number(id)))),
    /** Those in which the employee can make tasks. */
    projectsForTasks: () =>
      once('projects for tasks', async () => {
        const { projects } = await reading(
          projectService.getProjects({ forTaskCreate: true, isQuiet: true }),
        );
        return projects;
      }),
    companyProjects: () =>
      once('company projects', () =>
        reading(projectService.getProjects({ scope: 'company', isQuiet: true })),
      ),
    labels: () => once('labels', async () => (await reading(taskService.getTaskLabels())).labels),
    trash: () => once('trash', async () => (await reading(taskService.getTrash())).tasks),
  };
}
