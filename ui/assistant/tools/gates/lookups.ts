/*
 * Gathers the reads that the gates need from chat, tasks, projects, calendar and attendance behind
 * one object. Most go through a shared map of promises, keyed by what is asked for, so checks and
 * names that need the same task or list share one answer. The map belongs to one object, so a new
 * one starts with nothing known.
 */
import { calendarApi, loadEvents, meetingsApi } from '../../../calendar';
import { chatReader, chatService, taskChatService } from '../../../chat';
import type { CalendarDay } from '../../../core/time';
import { projectService, taskService } from '../../../tasks';
import { loadSavedSummary, loadToday } from '../attendance-status';
import { loadBoard } from '../board';
import { asId, forModel, reading } from '../request';

/** Looks things up. Within the checks of one call the server is asked only once for each. */
export type Lookups = ReturnType<typeof liveLookups>;

export function liveLookups(signal?: AbortSignal) {
  const answers = new Map<string, Promise<unknown>>();
  const once = <Answer>(name: string, ask: () => Promise<Answer>): Promise<Answer> => {
    // The promise is kept, not its result, so lookups that run side by side share one request. A
    // failed one is kept too and fails again for whoever asks next.
    const known = answers.get(name) ?? ask();
    answers.set(name, known);
    // The cast holds only while each name stands for one type of answer.
    return known as Promise<Answer>;
  };
  return {
    today: () => once('today', () => loadToday(signal)),
    savedSummary: () => once('saved summary', () => loadSavedSummary(signal)),
    chats: () => once('chats', () => reading(chatService.getContacts(forModel(signal)))),
    /** The latest of a task's chat. */
    taskChat: (id: unknown) =>
      once(`chat of task ${id}`, async () => {
        const page = taskChatService.getTaskChatMessages(asId(id), 50, 1, forModel(signal));
        return (await reading(page)).messages;
      }),
    // Goes past the map, as does the search below: asking twice sends two requests.
    messagesAround: async (id: number, chat: { groupId?: number; partner?: number }) =>
      (await reading(chatReader(chat, forModel(signal)).around(id))).messages,
    messagesWith: async (query: string) => {
      const asked = { query, type: 'all', page: 1, per_page: 50 };
      return (await reading(chatService.searchAllMessages(asked, forModel(signal)))).items;
    },
    // The key is text, so 7 and "7" share an answer.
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
    // Needs a key of its own, since this list is asked for by scope and not by where tasks can be
    // made.
    companyProjects: () =>
      once('company projects', () =>
        reading(projectService.getProjects({ scope: 'company', isQuiet: true })),
      ),
    labels: () => once('labels', async () => (await reading(taskService.getTaskLabels())).labels),
    trash: () => once('trash', async () => (await reading(taskService.getTrash())).tasks),
  };
}
