import './pieces/springs.css';
import { useEffect } from 'react';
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
  return (
    <div className="relative flex h-full flex-col">
      {/* An open task covers it. */}
      <div inert={task !== undefined} className="contents">
        <Header route={route} lists={lists} projects={projects} />
        <TasksContent route={route} lists={lists} />
        <BulkActionBar tasks={lists.groups.flatMap(({ tasks }) => tasks)} />
      </div>
      <Dialogs route={route} task={task} projects={projects} />
    </div>
  );
}
