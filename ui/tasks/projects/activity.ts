import { parseServerTimestamp } from '../../core/time';
import type { TimelineEntry } from '../activity/Timeline';
import type { Project, TaskActivityEntry } from '../data/records';

const timeOf = (value: string | undefined): number | undefined =>
  Date.parse(parseServerTimestamp(value) ?? '') || undefined;

/** What happened to a project, a line for each change, down to its creation. */
export function projectHistory(project: Project, activity: readonly TaskActivityEntry[]): TimelineEntry[] {
  const { members, created_by } = project;
  const faceOf = (name: string, id?: number): string | undefined => {
    const person =
      members.find(({ employee_id }) => Number(employee_id) === Number(id)) ??
      members.find((member) => member.name === name);
    return person?.profile_image;
  };

  const entries = activity.flatMap(({ id, actor, messages, message = '', created_at }): TimelineEntry[] => {
    const name = actor?.name || (actor?.type === 'system' ? 'Rivive' : 'Someone');
    const image = faceOf(name, actor?.type === 'employee' ? actor.id : undefined);
    const deeds = messages?.length ? messages : message.split('; ');
    return deeds
      .filter(Boolean)
      .map((deed, place) => ({ key: `${id} ${place}`, name, image, at: timeOf(created_at), deed }));
  });

  const at = timeOf(project.created_at);
  if (!at || activity.some(({ action }) => action === 'created')) return entries;
  const name = created_by?.name || 'Someone';
  return [
    ...entries,
    { key: 'created', name, image: faceOf(name, created_by?.id), at, deed: 'created the project' },
  ];
}
