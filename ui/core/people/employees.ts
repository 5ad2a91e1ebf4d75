import { useMemo } from 'react';
import { fetchAnswer, invalidate, useAnswer } from '../data/queries';
import { listen } from '../events';
import { type Fields, listIn, request } from '../request';
import { asSeen, plainLetters } from '../text';

/** Somebody who works in this workspace. */
export interface CompanyEmployee {
  id: number;
  name: string;
  email?: string;
  /** Key or address of the picture. */
  profile_image?: string;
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
  email?: string;
}

function employeeIn({ id, employee_id, name, first_name, last_name, ...others }: Fields): CompanyEmployee {
  const { profile_image, profile_image_url, avatar } = others;
  return {
    ...others,
    id: (id ?? employee_id) as number,
    name: String(name || [first_name, last_name].filter(Boolean).join(' ')),
    profile_image: (profile_image || profile_image_url || avatar) as string | undefined,
  };
}

/** The list comes plain or as `data`, and names people in several ways. Anyone without a name cannot be chosen. */
const employeesIn = (body: unknown): CompanyEmployee[] =>
  (Array.isArray(body) ? body : listIn(body, 'data'))
    .map(employeeIn)
    .filter(({ id, name }) => Number.isFinite(id) && name);

const question = (notice?: string) => ({
  queryKey: ['company employees'],
  queryFn: () => request('/employee/company-employees', { notice, read: employeesIn, endsSession: false }),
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
export const getCompanyEmployees = ({ silent = false } = {}): Promise<CompanyEmployee[]> =>
  fetchAnswer(question(silent ? undefined : NOTICE));

const toOption = ({
  id,
  name,
  profile_image: image = '',
  job_title: job,
  email,
}: CompanyEmployee): PersonOption => ({
  id,
  name,
  image,
  ...(job && { job }),
  ...(email && { email }),
});

/** The same people to choose from, once `enabled`: null until they are here. What could not be loaded has a `retry`. */
export function useCompanyEmployees(enabled: boolean): { people: PersonOption[] | null; retry?(): void } {
  const { value, error, reload } = useAnswer({ ...question(NOTICE), enabled });
  const people = useMemo(() => value?.map(toOption) ?? null, [value]);
  return { people, ...(error && { retry: () => void reload() }) };
}

/** Cyrillic and Greek letters, and below each the Latin one that looks like it. */
const FOREIGN = 'АВЕКМНОРСТУХІЈЅаеорсухіјѕԁӏΑΒΕΖΗΙΚΜΝΟΡΤΥΧανορυ';
const LATIN = 'ABEKMHOPCTYXIJSaeopcyxijsdlABEZHIKMNOPTYXavopu';

/** Names that hardly anyone can tell apart give one text: "Ines" and "lnes", which begins with a small L. */
const seen = (name: string): string =>
  plainLetters(
    asSeen(name)
      .replace(/\s/g, '')
      .replace(/./gu, (letter) => LATIN[FOREIGN.indexOf(letter)] ?? letter)
      .replace(/[I1|]/g, 'l')
      .replaceAll('0', 'o'),
  );

/** What tells somebody from a colleague of the same name: their address, else what they do. */
export function useNamesakeHint(id: number, name: string): string | undefined {
  const { value } = useAnswer(question());
  return useMemo(() => {
    const namesakes = (value ?? []).filter((employee) => seen(employee.name) === seen(name));
    const self = namesakes.find((employee) => employee.id === id);
    return namesakes.length > 1 ? self?.email || self?.job_title : undefined;
  }, [value, id, name]);
}
