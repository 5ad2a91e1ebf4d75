import './pieces/springs.css';
import { useEffect } from 'react';
import { openBoard } from './data/board/loading';
import { Dialogs } from './screen/Dialogs';
import { Header } from './screen/Header';
import { TasksContent } from './screen/TasksContent';
import { enterScreen } from './screen/view';

/** The employee's own tasks, those of a project, its overview or the trash, as the address says. */
export function Tasks() {
  useEffect(enterScreen, []);
  useEffect(openBoard, []);
  return (
    <div className="relative flex h-full flex-col">
      <Header />
      <TasksContent />
      <Dialogs />
    </div>
  );
}
