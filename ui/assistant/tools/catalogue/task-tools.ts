/*
 * Describes to the model the tools for tasks, their chats, timers and trash. The model first gets
 * ids from the reading tools, then passes them to the ones that change something, along with
 * titles and names for the approval card. Shared constants keep the arguments that identify a task
 * alike across these tools. The texts carry rules that a schema cannot, such as who may be
 * assigned.
 */
import { integer, integers, oneOf, orNull, text, texts, tool, upTo } from './schema';

/**
 * The values a task can be given. They are spelled with an underscore, unlike the board's
 * "inProgress". The filter of get_my_tasks has its own list, because "open" and "all" are choices
 * for looking and not statuses.
 */
const STATUSES = ['todo', 'in_progress', 'done', 'canceled'];
/**
 * Put into longer texts as well, so end_time reads "Due date. YYYY-MM-DD or YYYY-MM-DD HH:MM". The
 * schema itself only asks for a string.
 */
const DATE_FORM = 'YYYY-MM-DD or YYYY-MM-DD HH:MM';
/**
 * Stands apart from TASK because restore_task needs the title too, but identifies the task by its
 * trash id.
 */
const TITLE = text('The title of the task, for the approval card.');
/**
 * Both are required: the id says which task is meant, the title lets the employee recognise it on
 * the card. update_task spells the pair out itself, since it also takes a new title and has to
 * call this one the current title.
 */
const TASK = { task_id: integer(), task_title: TITLE };

/**
 * Some differences between these tools are easy to lose in an edit. In update_task, project_id
 * left out keeps the task where it is, while null makes it personal, so the two must not be
 * merged. add_member_ids adds to the assignees, but label_ids replaces: on a task with labels 3
 * and 7, [7] leaves only 7. get_task_activity writes its argument out by hand, because no helper
 * makes one that is either a number or an ID such as PRJ-12. Actions must keep the phrase "The
 * user approves", in this case, for the catalogue test.
 */
export const TASK_TOOLS = {
  get_my_tasks: tool(
    "The tasks assigned to the user, each with its project, priority, due date and whether it is overdue, the time tracked on it and whether its timer runs. Use it for anything about the user's tasks, workload, deadlines or priorities.",
    {},
    {
      status: oneOf(
        ['open', 'in_progress', 'todo', 'done', 'all'],
        '"open", the default, means in progress and to do; "done" is for finished work, "all" for everything.',
      ),
      project: text('Only tasks whose project name contains this.'),
    },
  ),
  get_task_details: tool(
    "One task: title, project, status, priority, dates, description, who is assigned, the user's tracked time and how active its chat is. Use it to sum up a task or to see who works on it.",
    { task_id: integer('From get_my_tasks or list_task_chats.') },
  ),
  get_task_activity: tool(
    "A task's change history: who created it, edited it, changed its status, assigned people or changed labels, and when.",
    { task_id: { type: ['integer', 'string'], description: 'Task id or its ID like PRJ-12.' } },
  ),
  list_trash: tool('Tasks deleted in the last 30 days that the user can restore, with their trash ids.'),
  list_task_chats: tool(
    'The task chats that the user is in, the most recent first, with the last message of each.',
  ),
  read_task_chat: tool(
    "The latest messages of a task's chat, oldest first, with sender, time and message ids. Use it to sum up a discussion, or to find a message to edit or react to.",
    { task_id: integer() },
    { limit: upTo(100, 'How many recent messages. Default 30.') },
  ),
  create_task: tool(
    'Creates a task in a project (its id comes from get_my_projects) or, without project_id, a personal task that only the user can see and that nobody else can be assigned to. Look assignees up with find_people and labels with list_labels first. The user approves before it runs.',
    { title: text() },
    {
      project_id: integer('Omit for a personal task.'),
      project_name: text('Shown to the user on the approval card.'),
      description: text(),
      start_time: text(DATE_FORM),
      end_time: text(`Due date. ${DATE_FORM}`),
      priority: oneOf(['low', 'moderate', 'high', 'urgent']),
      member_ids: integers('Employee ids of the assignees; only members of the project.'),
      assignee_names: texts('Their names, for the approval card.'),
      label_ids: integers('Up to 10 label ids from list_labels.'),
      label_names: texts('Their names, same order, for the approval card.'),
      status: oneOf(STATUSES, "Default todo. in_progress also starts the user's timer if checked in."),
    },
  ),
  update_task: tool(
    'Edits the title, description (Markdown, at most 10,000 characters), dates or priority of a task, adds assignees, replaces its labels, moves it to another project or makes it personal (only its creator can). Anyone who can see the task can edit it. The user approves before it runs.',
    { task_id: integer(), task_title: text('Current title, for the approval card.') },
    {
      title: text(),
      description: text(),
      start_time: text(DATE_FORM),
      end_time: text(`Due date. ${DATE_FORM}`),
      priority: oneOf(['low', 'moderate', 'high']),
      add_member_ids: integers(),
      add_assignee_names: texts('Their names, same order, for the approval card.'),
      label_ids: integers('Replaces all labels; [] clears them.'),
      label_names: texts('Their names, same order, for the approval card.'),
      project_id: orNull(integer('Move to this project, or null to make it personal.')),
      to_project_name: text('Target project name, for the card.'),
    },
  ),
  set_task_status: tool(
    'Sets the one status that everyone on the task shares. In progress also starts or resumes the timer when the user is assigned to the task and checked in. The user approves before it runs.',
    { ...TASK, status: oneOf(STATUSES) },
  ),
  send_task_message: tool(
    "Posts a message in a task's chat as the user, written in the user's voice. The user approves the exact text before it is sent.",
    { ...TASK, message: text() },
  ),
  edit_task_message: tool(
    "Edits one of the user's own messages in a task chat (message id from read_task_chat). The user approves first.",
    { ...TASK, message_id: integer(), message: text('The whole new text.') },
  ),
  react_to_task_message: tool(
    'Adds an emoji reaction to a message of a task chat (message id from read_task_chat). The user approves first.',
    {
      ...TASK,
      message_id: integer(),
      message_preview: text('A few words of the message, for the approval card.'),
      emoji: text('A single Unicode emoji, e.g. 👍'),
    },
  ),
  task_timer: tool(
    "Starts, pauses, resumes or completes the time tracker on one of the user's tasks; complete also marks the task done. The user approves first.",
    { ...TASK, action: oneOf(['start', 'pause', 'resume', 'complete']) },
  ),
  delete_task: tool(
    'Deletes a task: it goes to the trash for 30 days and can be restored from there. The user approves first.',
    TASK,
  ),
  restore_task: tool(
    'Restores a deleted task from the trash with its ID, labels, assignees, time and chat (trash id from list_trash). The user approves first.',
    { trash_id: integer(), task_title: TITLE },
  ),
  remove_task_assignee: tool(
    'Takes one person off a task; never its creator. The user approves first.',
    {
      ...TASK,
      employee_id: integer(),
    },
    { person_name: text('For the approval card.') },
  ),
};
