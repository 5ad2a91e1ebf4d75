/*
 * Decides what the page of a project shows: the overview once there is a project, a card with the
 * reason if loading failed, and a skeleton until either is known. The project, its error and the
 * way to reload come from `useProject`. Retrying runs that reload in place, without leaving the
 * page.
 */
import { Lock } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Loading, Skeleton } from '../../core/controls';
import { navigate } from '../../core/window/navigation';
import { useProject } from '../data/projects';
import { EmptyStateCard } from '../pieces/EmptyStateCard';
import { ProjectOverview } from './ProjectOverview';

/** The shape of what comes. */
const ProjectSkeleton = () => (
  <Loading className="scroll-y min-h-0 flex-1">
    <div className="mx-auto max-w-224 px-12 pt-9">
      <div className="relative">
        <Skeleton className="absolute -left-12 size-9 rounded-lg" />
        <Skeleton className="h-7 w-72" />
        <Skeleton className="mt-4 h-4 w-105 max-w-full" />
      </div>
      <div className="mt-6 flex gap-1.5">
        {['w-27', 'w-18', 'w-32', 'w-34', 'w-33'].map((width) => (
          <Skeleton key={width} className={`h-7 rounded-full ${width}`} />
        ))}
      </div>
    </div>
  </Loading>
);

function ProjectRefusal({ text, onRetry }: { text: string; onRetry(): void }) {
  // The reason is known just by its wording, so a changed message from the server changes this
  // card. "You are not a member of this project." leads back to the tasks without a retry; other
  // errors offer both ways.
  const isForMembers = /not a member|permission/i.test(text);
  const back = { label: 'Back to my tasks', onClick: () => navigate('/tasks') };
  const retry = { label: 'Try again', onClick: onRetry, primary: true };
  return (
    <div className="grid flex-1 place-items-center pb-16">
      <EmptyStateCard
        icon={<Lock />}
        title={isForMembers ? "You're not in this project" : "Couldn't open this project"}
        text={text}
        tone={isForMembers || text.includes('403') ? 'neutral' : 'error'}
        actions={isForMembers ? [{ ...back, primary: true }] : [back, retry]}
      />
    </div>
  );
}

interface ProjectPageProps extends Omit<ComponentProps<typeof ProjectOverview>, 'project'> {
  project: number;
}

/** The overview of a project, or why there is none. */
export function ProjectPage({ project: id, ...overview }: ProjectPageProps) {
  const { project, error, reload } = useProject(id);
  // A project is shown even if there is an error beside it. The key starts the overview anew for
  // another id, so no state of one project passes to the next.
  if (project) return <ProjectOverview key={id} project={project} {...overview} />;
  return error ? <ProjectRefusal text={error} onRetry={() => void reload()} /> : <ProjectSkeleton />;
}
