/*
 * Describes to the model the tools for projects, their members and labels. The arguments that
 * several tools share are constants, so that creating and updating a project tell the model the
 * same limits. Updating wraps some of them to admit null as well. Tools that change a project also
 * ask for its current name, which the approval card shows.
 */
import { integer, integers, oneOf, orNull, text, texts, tool, yesOrNo } from './schema';

/**
 * For the status of a project itself. The task filter of get_project_tasks has different words,
 * such as "pending" and "completed", so this list cannot stand in for it.
 */
const STATUSES = ['todo', 'in_progress', 'done', 'canceled'];
/**
 * update_project wraps this with orNull, which gives low, moderate, high and null. The wrapping
 * copies the list, so create_project still offers three values without null.
 */
const PRIORITIES = ['low', 'moderate', 'high'];
/**
 * The order matters because names and ids are paired by position: member_ids [4, 9] needs the name
 * of 4 first. This text serves both members and labels.
 */
const NAMES = 'Their names, same order, for the approval card.';
/**
 * Identifies the project in the tools that change it. project_name is the name it has now, never
 * the one it should get; update_project takes that as new_name. Reading tools use project_id
 * alone, since they show no card.
 */
const PROJECT = {
  project_id: integer('From get_my_projects.'),
  project_name: text('Current name, for the approval card.'),
};
/**
 * The rule is told in words only, as Argument has no field for a length or a pattern. A value that
 * breaks it still fits the schema.
 */
const KEY = text('2–10 letters/numbers, starting with a letter.');
/**
 * Plain when a project is created, nullable when it is updated: there, leaving it out means no
 * change, so null is needed to ask for no summary.
 */
const SUMMARY = text('One line, max 255 characters.');
/**
 * As with the summary, the limit is only told and not enforced by the schema, and only the update
 * admits null.
 */
const DESCRIPTION = text('Markdown project brief, max 10,000 characters.');
/**
 * A day without a time, unlike the start of a task, which may carry hours and minutes.
 */
const START = text('YYYY-MM-DD');
/**
 * Sent as end_date. The description calls it the target date, the word that the tool texts use for
 * it.
 */
const TARGET = text('Target date, YYYY-MM-DD');

/**
 * In update_project, absent, null and empty differ. A field left out stays as it is, null is a
 * value of its own, and label_ids [] clears the labels. Labels are replaced as a whole: for a
 * project with labels 3 and 7, sending [7] drops 3. Members are not edited there but through the
 * add and remove tools, which take several people and one person respectively. archive_project
 * works in both directions, and leaving archive out means true.
 */
export const PROJECT_TOOLS = {
  get_my_projects: tool(
    "Projects with key, status, priority, lead, target date, task count, summary and whether the user leads, created or is a member of each. Gives the user's own projects (member, creator or lead); with scope company, every project of the company.",
    {},
    { scope: oneOf(['mine', 'company'], 'Default mine.') },
  ),
  get_project_details: tool(
    'One project: key, status, priority, lead, dates, labels, members (and who created and leads it), whether the user can edit it, how many tasks are done, in progress and to do, and its full Markdown description. Use it to sum up or preview a project.',
    { project_id: PROJECT.project_id },
  ),
  get_project_tasks: tool(
    'Every task of a project, whoever it is assigned to, with its ID (a project key and a number, such as PRJ-12), status, priority, due date, assignees and labels.',
    { project_id: PROJECT.project_id },
    {
      assignee: oneOf(['me', 'unassigned', 'others']),
      status: oneOf(['pending', 'in_progress', 'completed', 'cancelled']),
      search: text('Title or task ID like PRJ-12.'),
    },
  ),
  list_labels: tool(
    "The company's labels (name, colour, label id) and the colours to choose from for new ones. Labels apply to tasks and projects.",
  ),
  create_project: tool(
    'Creates a project. Only the name is required; the key (with which its task IDs begin, such as ENG) is made when left out. With members, only they, the user, the creator and the lead see its tasks; without any, it is open to the whole company. Look people up with find_people and labels with list_labels first. The user approves first.',
    { project_name: text() },
    {
      key: KEY,
      summary: SUMMARY,
      description: DESCRIPTION,
      status: oneOf(STATUSES),
      priority: oneOf(PRIORITIES, 'Only if the user said it.'),
      lead_id: integer(),
      lead_name: text('For the approval card.'),
      member_ids: integers(),
      member_names: texts(NAMES),
      label_ids: integers(),
      label_names: texts(NAMES),
      start_date: START,
      end_date: TARGET,
    },
  ),
  update_project: tool(
    "Edits a project's name (new_name), key, summary, Markdown description, status, priority, lead, labels (it replaces them all) and start and target dates. Only send what changes. The user approves first.",
    PROJECT,
    {
      new_name: text(),
      key: KEY,
      summary: orNull(SUMMARY),
      description: orNull(DESCRIPTION),
      status: oneOf(STATUSES),
      priority: orNull(oneOf(PRIORITIES)),
      lead_id: orNull(integer()),
      lead_name: text('For the approval card.'),
      label_ids: integers('Replaces all labels; [] clears them.'),
      label_names: texts(NAMES),
      start_date: orNull(START),
      end_date: orNull(TARGET),
    },
  ),
  add_project_members: tool(
    'Adds people to a project; they see and can edit all its tasks. The user approves first.',
    { ...PROJECT, member_ids: integers(), member_names: texts(NAMES) },
  ),
  remove_project_member: tool(
    "Removes one person from a project. The creator and the lead can't be removed; tasks already assigned to them stay. The user approves first.",
    { ...PROJECT, employee_id: integer() },
    { person_name: text('For the approval card.') },
  ),
  archive_project: tool(
    'Archives a project (archive true) or brings it back (archive false); nothing is deleted. The user approves first.',
    PROJECT,
    { archive: yesOrNo('Default true.') },
  ),
  create_label: tool(
    'Creates a company label for tasks and projects. Check list_labels first — reuse an existing label instead of making a duplicate. The user approves first.',
    {
      name: text('Max 50 characters.'),
      color: text('A hex colour such as #8B5CF6, best one of those that list_labels offers.'),
    },
  ),
};
