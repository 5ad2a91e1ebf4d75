import { Plus } from 'lucide-react';
import { Button } from '../../core/controls';
import { useProjectLists } from './project-lists';
import { useTasksRoute } from './route';
import { openComposer } from './view';

export function Header() {
  const { project, shows } = useTasksRoute();
  const { mine, all } = useProjectLists();
  const name = [...mine, ...all].find(({ project_id }) => project_id === project)?.project_name;
  return (
    <header className="flex h-head shrink-0 items-center gap-2 border-b border-line px-6 max-xl:px-4">
      <h1 className="truncate text-lg font-semibold">
        {shows === 'trash' ? 'Trash' : project ? name : 'My tasks'}
      </h1>
      <span className="flex-1" />
      <Button onClick={() => openComposer()}>
        <Plus className="size-4" />
        New task
      </Button>
    </header>
  );
}
