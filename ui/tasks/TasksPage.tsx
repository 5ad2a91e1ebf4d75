import './pieces/springs.css';
import { startTransition, useEffect, useState } from 'react';
import { openBoard } from './data/board/loading';
import { useProjectLists } from './data/project-lists';
import { BulkActionBar } from './screen/bulk/BulkActionBar';
import { Dialogs } from './screen/Dialogs';
import { Header } from './screen/Header';
import { useLiveTask, useOpenTask } from './screen/open-task';
import { useTasksRoute } from './screen/route';
import { TasksContent } from './screen/TasksContent';
import { useLists } from './screen/use-lists';
import { useScreenKeys } from './screen/use-screen-keys';
import { clearSelection, enterScreen } from './screen/view';

/**
 * Whether the keyboard passes the list by, as a task covers it. The whole list is styled anew for that, which can wait until
 * the task is seen.
 */
function useCovered(isTaskOpen: boolean): boolean {
  const [isSeen, setSeen] = useState(false);
  useEffect(() => startTransition(() => setSeen(isTaskOpen)), [isTaskOpen]);
  return isTaskOpen && isSeen;
}

/** The employee's own tasks, those of a project, its overview or the trash, as the address says. */
export function Tasks() {
  const route = useTasksRoute();
  const lists = useLists(route);
  const projects = useProjectLists();
  useEffect(enterScreen, []);
  useEffect(openBoard, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was ticked belongs to the list that was left
  useEffect(() => clearSelection, [route.project]);
  const task = useOpenTask(route);
  useScreenKeys(route);
  useLiveTask(task);
  const isCovered = useCovered(task !== undefined);
  return (
    <div className="relative flex h-full flex-col">
      <div inert={isCovered} data-keys="cjk" className="contents">
        <Header route={route} lists={lists} projects={projects} />
        <TasksContent route={route} lists={lists} />
        <BulkActionBar tasks={lists.groups.flatMap(({ tasks }) => tasks)} />
      </div>
      <Dialogs route={route} task={task} projects={projects} />
    </div>
  );
}
