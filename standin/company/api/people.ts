import { assistants } from '../demo/assistants';
import { withNames } from '../mentions';
import { type Employee, known, type Records } from '../records';

/** A colleague, or the assistant, as lists and messages name them. */
export function cardOf(records: Records, employee: number) {
  const assistant = assistants.find(({ id }) => id === employee);
  if (assistant) return { id: employee, name: assistant.name, profile_image: assistant.icon };
  const { name, picture } = known(records.people, known(records.employees, employee).person);
  return { id: employee, name, profile_image: picture };
}

/** A text with the names of those whom it mentions. */
export const readable = (records: Records, text: string) =>
  withNames(text, (id) =>
    records.employees.some((employee) => employee.id === id) ? cardOf(records, id).name : undefined,
  );

export const colleaguesOf = (records: Records, me: Employee) =>
  records.employees.filter(({ workspace, disabledReason }) => workspace === me.workspace && !disabledReason);
