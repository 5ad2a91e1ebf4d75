/** Whether the employee's own words ask for what the model is about to do. */
import { words } from '../../core/words';
import type { ActionTool } from '../catalogue';

/** A message that begins so agrees to what the assistant proposed. */
export const CONFIRMATION_PATTERN =
  /^\s*(?:yes|yeah|yep|yup|ok|okay|sure|do it|go ahead|please|sounds good|confirm\w*|approved?|haan|han|ji|theek|thik|correct|right|perfect|great|fine)\b/i;

/** Whole words and phrases, then words that begin so, then forms that are neither. */
const says = (whole: string, beginnings = '', ...forms: RegExp[]): readonly RegExp[] => [
  ...(whole ? [words(whole)] : []),
  ...(beginnings ? [new RegExp(`\\b(?:${beginnings})`, 'i')] : []),
  ...forms,
];

const SAY_IN = 'say in|say to|say on';
const LET_KNOW = /\blet\b.*\bknow\b/i;

/** One of these must be found in the message. */
export const ACTION_INTENT_PATTERNS: Record<ActionTool, readonly RegExp[]> = {
  create_task: says('task|tasks|todo|to-do|ticket|make|add', 'assign|creat|bana'),
  update_task: says(
    'set|add|due|deadline|push|title',
    'edit|chang|updat|renam|assign|priorit|extend|postpone|descri',
  ),
  set_task_status: says(
    'status|done|in progress|todo|to do|back to',
    'move|mark|complet|finish|clos|reopen|cancel|drop|abandon',
  ),
  task_timer: says(
    'timer|clock|done|working on|khatam|shuru',
    'start|stop|paus|resum|continu|track|finish|complet',
  ),
  send_task_message: says(
    `tell|ask|notify|ping|share|message them|${SAY_IN}`,
    'post|send|reply|respond|remind|bhej',
    LET_KNOW,
    /\bwrite\b.*\b(?:in|to) the chat\b/i,
  ),
  edit_task_message: says('', 'edit|chang|fix|correct|updat|reword|rephras'),
  react_to_task_message: says('emoji|like|thumb|thumbs', 'react', /\p{Extended_Pictographic}/u),
  delete_task: says('get rid|bin', 'delet|remov|trash|discard'),
  restore_task: says('bring back|undo', 'restor|undelet|recover'),
  remove_task_assignee: says('', 'remov|unassign|drop|kick', /\btake\b.*\boff\b/i),
  create_project: says('project|projects|make|add|start|setup|set up|new', 'creat|bana'),
  update_project: says(
    'set|lead|status|target|deadline|due|summary|key|icon|color|colour|move|mark',
    'edit|chang|updat|renam|priorit|descri|label',
  ),
  add_project_members: says('join|bring|put', 'add|invit|includ|member'),
  remove_project_member: says('off the project', 'remov|kick|drop|member', /\btake\b.*\bout\b/i),
  archive_project: says('bring back', 'archiv|unarchiv|restor|close|shelve|reopen'),
  create_label: says('make|add|new', 'label|tag|creat'),
  check_in: says(
    '',
    '',
    /\b(?:check|clock|log|sign)(?:ing)?[ -]?(?:me |us )?in\b/i,
    /\bstart(?:ing)? (?:my |the )?(?:day|shift|work)\b/i,
    /\bi'?m (?:here|in|online)\b/i,
  ),
  start_break: says('break|lunch|prayer|namaz|brb', '', /\bstep(?:ping)? (?:out|away)\b/i),
  end_break: says('back', 'resum|return', /\bend (?:my |the )?break\b/i, /\bbreak (?:is )?over\b/i),
  save_daily_summary: says('report|eod|daily', 'summar|wrap', /\bend of (?:the )?day\b/i),
  check_out: says(
    'leaving|heading out|going home|done for the day|done for today',
    '',
    /\b(?:check|clock|log|sign)(?:ing)?[ -]?(?:me |us )?(?:out|off)\b/i,
    /\bend (?:my|the) day\b/i,
    /\bwrap(?:ping)? up\b/i,
  ),
  send_chat_message: says(
    `tell|ask|notify|ping|share|dm|pm|text|${SAY_IN}`,
    'post|send|reply|respond|remind|announce|bhej',
    /\bmessage (?:him|her|them|everyone|the (?:team|channel|group))\b/i,
    /^\s*(?:(?:please|can you|could you)\s+)?message\b/i,
    /\bmessage [a-z]+ to\b/i,
    /\bmessage\b[^.?!]{1,60}\b(?:that|saying|to say|about)\b/i,
    LET_KNOW,
    /\bwrite\b.*\b(?:in|to)\b/i,
  ),
  create_meeting: says(
    'setup|set up|organise|organize',
    'schedul|book|arrang|invit',
    /\b(?:have|set|put|add|plan) (?:an? )?(?:meeting|call|sync|stand-?up|huddle|1:1)\b/i,
    /\b(?:meet|call|sync|1:1|one-on-one|huddle) with\b/i,
  ),
  rsvp_meeting: says(
    "rsvp|maybe|going|not coming|skip|can'?t make|won'?t make",
    'accept|declin|tentative|attend|join',
  ),
  cancel_meeting: says('call off|scrap|remove|delete', 'cancel'),
  set_reminder: says("alert me|nudge me|ping me|yaad|don'?t let me forget", 'remind'),
  cancel_reminder: says('remove|delete|clear|stop|turn off', 'cancel'),
  pin_chat_message: says('', 'pin'),
  reply_in_thread: says('thread|tell him|tell her|tell them', 'repl|respond|answer'),
  forward_message: says('fwd|share it|share this|share that|send it to|send this to|send that to', 'forward'),
};

/** `message` is what the employee wrote, nothing that was read. Tools that change nothing need no words. */
export function userAskedFor(tool: string, message: string): boolean {
  const patterns = Object.hasOwn(ACTION_INTENT_PATTERNS, tool) && ACTION_INTENT_PATTERNS[tool as ActionTool];
  return !patterns || CONFIRMATION_PATTERN.test(message) || patterns.some((pattern) => pattern.test(message));
}
