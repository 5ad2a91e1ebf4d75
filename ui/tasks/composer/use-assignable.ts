import { useMemo } from 'react';
import { useAnswer } from '../../core/data/queries';
import { personOf } from '../data/people';
import { taskService } from '../data/service';

const NOTES: Record<string, string> = {
  project: 'Only members of this project can be assigned.',
  company: 'This project is open to everyone in the company.',
};

/**
 * Who may be given a task of a project, with what is to be said of it: null while they are loading, and nothing where
 * that is everybody or cannot be known.
 */
export function useAssignable(project: number | null | undefined) {
  const { value, loading } = useAnswer({
    queryKey: ['assignable members', project],
    queryFn: () => taskService.getAssignableMembers(project ?? undefined),
    staleTime: 0,
    enabled: Boolean(project),
  });
  const people = useMemo(() => value?.members.map(personOf), [value]);
  return { people: loading ? null : people, note: NOTES[value?.scope ?? ''] };
}
