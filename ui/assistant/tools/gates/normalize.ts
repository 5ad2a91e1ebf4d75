import { isForeign } from '../../core/language';
import type { ToolInput } from '../../core/types';
import { words } from '../../core/words';
import { toTaskStatusKey } from '../values';
import { isEmpty, textOf } from './arguments';
import { CONFIRMATION_PATTERN } from './intent';

export const PRIORITY_WORDS = words(
  'priority|urgent|asap|critical|high|low|moderate|medium|important|blocker',
);

/**
 * Models like to make up how urgent something is. Anyone who answers "yes" agrees to the priority that was proposed; "please"
 * begins many a request.
 */
const speaksOfPriority = (message: string): boolean =>
  PRIORITY_WORDS.test(message) ||
  isForeign(message) ||
  (CONFIRMATION_PATTERN.test(message) && !/^\s*please\b/i.test(message));

const PROJECT_PRIORITIES = ['low', 'moderate', 'high'];
/** What people call them. Of a task that is there already nothing is more than high. */
const PRIORITY_NAMES: Record<string, string> = { medium: 'moderate', urgent: 'high' };
const PRIORITIES: Record<string, readonly string[]> = {
  create_task: [...PROJECT_PRIORITIES, 'urgent'],
  update_task: PROJECT_PRIORITIES,
  create_project: PROJECT_PRIORITIES,
  update_project: PROJECT_PRIORITIES,
};

/** Null takes it away from a project. */
function readPriority(tool: string, args: ToolInput): void {
  const known = PRIORITIES[tool] ?? [];
  const given = textOf(args.priority).toLowerCase();
  const priority = known.includes(given) ? given : PRIORITY_NAMES[given];
  if (priority) args.priority = priority;
  else if (args.priority !== null || !tool.endsWith('project')) delete args.priority;
}

function dropEmpty(args: ToolInput, ...names: string[]): void {
  for (const name of names) if (isEmpty(args[name])) delete args[name];
}

/** A status that is none is dropped. */
function readStatus(args: ToolInput): void {
  const status = toTaskStatusKey(args.status);
  if (status) args.status = status;
  else delete args.status;
}

/** The card shows lists of ids only, so nothing else may take their place. */
function keepLists(args: ToolInput): void {
  for (const name of Object.keys(args))
    if (name.endsWith('_ids') && !Array.isArray(args[name])) delete args[name];
}

/** Brings what the model wrote loosely into form, in the same object. Card and executor take it from there. */
export function normalizeToolArgs(tool: string, args: ToolInput, message: string): void {
  keepLists(args);
  readPriority(tool, args);
  if (tool === 'create_task' || tool === 'update_task') {
    if (!speaksOfPriority(message)) delete args.priority;
    dropEmpty(args, 'title', 'description', 'start_time', 'end_time');
  }
  // Zero is no project.
  if (tool === 'create_task' && Number(args.project_id ?? 0) === 0) delete args.project_id;
  if (tool === 'set_task_status' || tool === 'create_task') readStatus(args);
  if (tool !== 'create_project' && tool !== 'update_project') return;

  for (const name of ['summary', 'description', 'start_date', 'end_date', 'icon', 'icon_color'])
    if (args[name] === '') delete args[name];
  dropEmpty(args, 'key');
  readStatus(args);
  if (typeof args.key === 'string') args.key = args.key.toUpperCase();
}
