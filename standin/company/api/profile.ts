/*
 * Gives and changes the profile of the signed-in person. A person may have several employments,
 * one for each company they work at: name, picture, tagline, time zone and password belong to the
 * person, while department, designation and shift belong to the employment. A change is therefore
 * made once, on the person, and then announced to the company of each employment.
 */
import { type Employee, known, type Person, type Records } from '../records';
import { type EmployeeContext, type Endpoints, invalid, texts } from '../server/endpoints';
import { checkNewPassword } from './passwords';
import { CHAT_SETTINGS, employeeRecord, employmentsOf, REALTIME_APP } from './sign-in';

const fullRecord = (person: Person, employee: Employee) => ({
  ...employeeRecord(person, employee),
  profile_image: person.picture,
  profile_tagline: person.tagline,
  department: employee.department,
  designation: employee.designation,
});

function profileOf(records: Records, person: Person, me: Employee, url: string): object {
  const { storage, tracking } = known(records.workspaces, me.workspace);
  // employee is the employment of this request, whereas workspaces lists all employments of the
  // person, each with its own company. storage is spread last, so a type or endpoint of its own
  // would take precedence.
  return {
    employee: { ...fullRecord(person, me), timezone: person.timezone },
    workspaces: employmentsOf(records, person).map((employee) => {
      const { id, name, logo } = known(records.workspaces, employee.workspace);
      return { company: { id, name, logo, status: 'active' }, employee: fullRecord(person, employee) };
    }),
    storageSettings: { type: 's3', endpoint: url, ...storage },
    shifts: [{ ...me.shift, pivot: { shift_id: me.shift.id } }],
    otherSettings: tracking,
    pusherConfig: REALTIME_APP,
    chatSettings: CHAT_SETTINGS,
  };
}

function changePassword({ person, body }: EmployeeContext): void {
  const given = texts(body, 'current_password', 'password', 'password_confirmation');
  if (given.current_password !== person.password)
    throw invalid({ current_password: ['The current password is incorrect.'] });
  // Throws if the new password breaks a rule, so the assignment below is reached only with an
  // accepted one.
  checkNewPassword(given.password, given.password_confirmation);
  person.password = given.password;
}

export const profile: Endpoints<EmployeeContext> = {
  'GET /profile': ({ records, person, me, url }) => ({
    success: true,
    data: profileOf(records, person, me, url),
  }),

  'PUT /profile': (context) => {
    const { records, person, me, body, emit } = context;
    // Only fields present in the body are touched, even if their value is null. The password comes
    // first, so a wrong current password is refused before any other field has changed.
    if ('password' in body) changePassword(context);
    if ('name' in body) person.name = texts(body, 'name').name;
    if ('profile_tagline' in body) person.tagline = `${body.profile_tagline ?? ''}`;
    if ('timezone' in body) person.timezone = texts(body, 'timezone').timezone;
    // Null and an empty text both remove the picture, which is stored as null; the tagline above
    // becomes an empty text instead.
    if ('profile_image' in body) person.picture = `${body.profile_image ?? ''}` || null;
    // Each company gets its own event with the employee id used there, because the same person has
    // a different id in each employment.
    for (const { id, workspace } of employmentsOf(records, person))
      emit(`private-company_${workspace}`, 'employee_profile_updated', {
        employee_id: id,
        employee: {
          id,
          name: person.name,
          profile_image: person.picture,
          profile_tagline: person.tagline,
        },
      });
    return { success: true, data: { id: me.id, name: person.name, profile_image: person.picture } };
  },
};
