import { useMemo } from 'react';
import { fetchAnswer, invalidate, useAnswer } from '../data/queries';
import { listen } from '../events';
import { request } from '../request';

/** A colleague as the company's list gives one. */
export interface CompanyEmployee {
  id?: number;
  employee_id?: number;
  name?: string;
  email?: string;
  profile_image?: string;
  profile_image_url?: string;
  job_title?: string;
}

/** A person to choose. */
export interface PersonOption {
  id: number;
  name: string;
  /** Key or address of the picture; the empty text without one. */
  image: string;
  /** What the person does in the company. */
  job?: string;
}

interface CompanyEmployees {
  data?: CompanyEmployee[];
}

const question = (notice?: string) => ({
  queryKey: ['company employees'],
  queryFn: () => request<CompanyEmployees>('/employee/company-employees', { notice, endsSession: false }),
  staleTime: 30 * 60_000,
});
const NOTICE = 'Failed to load company employees';

const MEMBERSHIP_ACTIVITIES = [
  'workspace_member_joined',
  'workspace_member_removed',
  'employee_joined_workspace',
  'employee_removed_from_workspace',
];

listen('pusher:new_activity', (event) => {
  const activity = event.activity ?? event;
  if (MEMBERSHIP_ACTIVITIES.includes(activity.data?.type ?? activity.type ?? ''))
    invalidate('company employees');
});

/** Everybody who works in this workspace. A silent caller shows nothing of a failure. */
export const getCompanyEmployees = ({ silent = false } = {}): Promise<CompanyEmployees> =>
  fetchAnswer(question(silent ? undefined : NOTICE));

const idOf = ({ id, employee_id }: CompanyEmployee): number => Number(id ?? employee_id);

function toOption(employee: CompanyEmployee): PersonOption {
  const { name = '', profile_image, profile_image_url, job_title: job } = employee;
  return { id: idOf(employee), name, image: profile_image || profile_image_url || '', ...(job && { job }) };
}

/** The same people to choose from, once `enabled`; null while they are loading, none when they could not be loaded. */
export function useCompanyEmployees(enabled: boolean): PersonOption[] | null {
  const { value, error } = useAnswer({ ...question(NOTICE), enabled });
  return useMemo(() => {
    if (!value) return error ? [] : null;
    return (value.data ?? []).map(toOption).filter(({ id, name }) => Number.isFinite(id) && name);
  }, [value, error]);
}

/** What tells somebody from a colleague of the same name: their address, else what they do. */
export function useNamesakeHint(id: number, name: string): string | undefined {
  const { value } = useAnswer(question());
  return useMemo(() => {
    const namesakes = (value?.data ?? []).filter((employee) => employee.name === name);
    const self = namesakes.find((employee) => idOf(employee) === id);
    return namesakes.length > 1 ? self?.email || self?.job_title : undefined;
  }, [value, id, name]);
}
