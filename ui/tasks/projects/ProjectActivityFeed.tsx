/*
 * Requests a project's activity, has projectTimeline turn it into items together with the project
 * itself, and lists them under a heading.
 */
import { useAnswer } from '../../core/data/queries';
import { TimelineList } from '../activity/TimelineList';
import { projectService } from '../data/project-service';
import type { Project } from '../data/records';
import { projectTimeline } from './activity';

/** What happened to the project. Whatever changes the project has the list requested again. */
export function ProjectActivityFeed({ project }: { project: Project }) {
  const { project_id } = project;
  const { value = [], loading } = useAnswer({
    queryKey: ['project', project_id, 'activity'],
    queryFn: () => projectService.getProjectActivity(project_id),
    staleTime: 10_000,
  });
  // Until the answer is there, value is an empty list, so this can run on each render.
  const items = projectTimeline(project, value);
  // Emptiness is judged by the items, not the answer, since the project contributes to them too.
  if (loading || items.length === 0) return null;
  return (
    <section className="mt-8 border-t border-line pt-6">
      <h2 className="text-base font-semibold">Activity</h2>
      <TimelineList items={items} />
    </section>
  );
}
