/*
 * Lists and creates the labels of the employee's workspace. Both routes go through `ofWorkspace`,
 * so labels of other workspaces are neither shown nor counted as taken.
 */
import { labelPalette } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, invalid, texts } from '../../server/endpoints';
import { labelRecords } from './record';

const ofWorkspace = ({ records, me }: EmployeeContext) =>
  records.labels.filter(({ workspace }) => workspace === me.workspace);

export const labels: Endpoints<EmployeeContext> = {
  'GET /task-labels': (context) => ({
    status: true,
    data: {
      labels: labelRecords(
        context.records,
        ofWorkspace(context).map(({ id }) => id),
      ),
      palette: labelPalette,
    },
  }),

  'POST /task-labels': (context) => {
    const { records, me, body } = context;
    const given = texts(body, 'name', 'color');
    // Trimmed first, so outer spaces count neither towards the 50 characters nor in the comparison
    // of names.
    const name = given.name.trim();
    if ([...name].length > 50) throw invalid({ name: ['The name may not be greater than 50 characters.'] });
    if (!/^#[0-9a-f]{6}$/i.test(given.color)) throw invalid({ color: ['The color format is invalid.'] });
    // Case is ignored: with `Urgent` present, `urgent` is refused. All checks come before the id
    // is drawn, so a refusal changes nothing.
    if (ofWorkspace(context).some((label) => label.name.toLowerCase() === name.toLowerCase()))
      throw invalid({ name: ['The name has already been taken.'] });
    const id = ++records.lastId;
    records.labels.push({ id, workspace: me.workspace, name, color: given.color });
    return { status: true, message: 'Label created.', data: { label: { id, name, color: given.color } } };
  },
};
