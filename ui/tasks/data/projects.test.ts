/*
 * Plays the server for one project and checks what `useProject` shows while changes, loads and
 * pushed events overlap. `stored` is the server's state: `told` alters it, and the mocked
 * `getProject` answers with it. Each test mounts the hook, starts changes through `rename`, and
 * settles them in an order of its own choosing.
 */
import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { toast } from '../../core/toast';
import { normalizeProject } from './forms';
import { projectService } from './project-service';
import { changeProject, useProject } from './projects';
import type { Project } from './records';

const refused = vi.spyOn(toast, 'error').mockImplementation(() => {});
/** What the server has. */
let stored: Project;
const told = (changes: Partial<Project>) => {
  stored = { ...stored, ...changes };
  return stored;
};
const getProject = vi.spyOn(projectService, 'getProject');

/** A change whose answer comes when the test says so. */
function rename(project_name: string) {
  // Placeholders for the type checker; the promise's executor runs at once and replaces both
  // before `rename` returns.
  let answer = (_: Partial<Project>) => {};
  let refuse = (_: Error) => {};
  const answered = new Promise<Project>((resolve, reject) => {
    answer = (changes) => resolve(told(changes));
    refuse = reject;
  });
  const done = changeProject(41, { shown: () => ({ project_name }), send: () => answered, failure: 'No' });
  // Waits for the whole change inside `act`, so its renders are done before the next expectation.
  // A refusal must not reject `done`, or the test itself would fail.
  const settle = (how: () => void) =>
    act(async () => {
      how();
      await done;
    });
  return {
    accept: (more = {}) => settle(() => answer({ project_name, ...more })),
    refuse: () => settle(() => refuse(new Error('Taken'))),
  };
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  stored = normalizeProject({ project_id: 41, project_name: 'Gauge', summary: 'Reports by radio' });
  // The reset also clears the call count, on which a test below relies. `stored` is read at each
  // call, so later changes are seen.
  getProject.mockReset().mockImplementation(async () => stored);
});
afterEach(() => {
  cleanup();
  fire('workspace:changed');
  refused.mockClear();
});

async function openProject() {
  const { result } = renderHook(() => useProject(41));
  await waitFor(() => expect(result.current.project).toBeDefined());
  // A getter, because `result.current` is replaced with each render.
  return () => result.current.project;
}

test('a change shows at once, and a refused one goes alone', async () => {
  const project = await openProject();
  let first = rename('Gauge 4');
  await act(async () => {});
  expect(project()?.project_name).toBe('Gauge 4');
  const second = rename('Gauge 5');
  // The older change fails while the newer one is still pending, so the newer name has to stay.
  await first.refuse();
  expect(project()?.project_name).toBe('Gauge 5');
  expect(refused).toHaveBeenCalledWith('No', 'Taken');
  await second.accept({ summary: 'Measures' });
  expect(project()).toMatchObject({ project_name: 'Gauge 5', summary: 'Measures' });
  // With nothing else pending, a refusal falls back to the accepted "Gauge 5", not to the first
  // "Gauge".
  first = rename('Gauge 6');
  await first.refuse();
  expect(project()?.project_name).toBe('Gauge 5');
});

test('an answer from before a change does not bring the former name back', async () => {
  const project = await openProject();
  let answer = (_: Project) => {};
  getProject.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  // `told` makes a new object for each change, so this one keeps the old name.
  const former = stored;
  fire('pusher:project_event', { event: 'project.updated', project: { id: 41 } });
  // The second load must have begun before the rename: only then does `answer` resolve its
  // promise.
  await waitFor(() => expect(getProject).toHaveBeenCalledTimes(2));
  await rename('Gauge 4').accept();
  await act(async () => answer(former));
  expect(project()?.project_name).toBe('Gauge 4');
});

test('a colleague’s change comes while an own one is under way, and both stay', async () => {
  const project = await openProject();
  const own = rename('Gauge 4');
  told({ summary: 'Measures' });
  // The id comes as text here and as a number within `project` above; both forms have to be
  // understood.
  fire('pusher:project_event', { event: 'project.updated', project_id: '41' });
  await waitFor(() => expect(project()?.summary).toBe('Measures'));
  expect(project()?.project_name).toBe('Gauge 4');
  // The answer was written before the colleague's change, and comes after it.
  await own.accept({ summary: 'Reports by radio' });
  // Accepting has put the old summary into `stored`. No event follows this correction, so the
  // summary has to come right without one.
  told({ summary: 'Measures' });
  await waitFor(() => expect(project()).toMatchObject({ project_name: 'Gauge 4', summary: 'Measures' }));
});

test('a deleted project is forgotten', async () => {
  const project = await openProject();
  // `stored` still holds the project, so its absence has to come from the event.
  act(() => fire('pusher:project_event', { event: 'project.deleted', project: { id: 41 } }));
  expect(project()).toBeUndefined();
});
