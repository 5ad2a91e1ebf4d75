import { assistants } from '../demo/assistants';
import { withNames } from '../mentions';
import { type Employee, known, type Person, type Records } from '../records';
import { Refusal } from '../server/endpoints';

/** A colleague, or the assistant, as lists and messages name them. */
export function cardOf(records: Records, employee: number) {
  const assistant = assistants.find(({ id }) => id === employee);
  if (assistant) return { id: employee, name: assistant.name, profile_image: assistant.icon };
  const { name, picture } = known(records.people, known(records.employees, employee).person);
  return { id: employee, name, profile_image: picture };
}

export function personAt(records: Records, address: string): Person {
  const person = records.people.find(({ email }) => email === address);
  if (!person) throw new Refusal(404, `Nobody here has the address ${address}.`);
  return person;
}

/** Of somebody who works at several companies it is the first. */
export function employeeAt(records: Records, address: string): Employee {
  const { id, name } = personAt(records, address);
  const employee = records.employees.find(({ person }) => person === id);
  if (!employee) throw new Refusal(404, `${name} works nowhere.`);
  return employee;
}

/** A text with the names of those whom it mentions. */
export const readable = (records: Records, text: string) =>
  withNames(text, (id) =>
    records.employees.some((employee) => employee.id === id) ? cardOf(records, id).name : undefined,
  );

export const colleaguesOf = (records: Records, me: Employee) =>
  records.employees.filter(({ workspace, disabledReason }) => workspace === me.workspace && !disabledReason);
