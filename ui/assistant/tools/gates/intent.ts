/** Whether the employee's own words ask for what the model is about to do. */
import { isForeign } from '../../core/language';
import { forbiddenIn, requestsIn } from '../../core/requests-in';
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

/**
 * Spliced into the lists of send_task_message and send_chat_message, so a change here widens or
 * narrows both. It has to stay a bare list with bars between its phrases: a bar at either end
 * would add an empty entry to those lists.
 */
const SAY_IN = 'say in|say to|say on';
/**
 * Allows for whoever is named in between: in "let Hana know" the middle part takes " Hana ". The
 * dot stops at a line break, so both words must be on one line, and the boundaries keep out
 * "outlet" and "knowledge". Two tools share this object, which works because it has no g flag:
 * with one, test() would remember where it stopped and could miss the next match.
 */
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

/** Other words for the same. */
const MORE_WORDS: Partial<Record<ActionTool, readonly RegExp[]>> = {
  create_task: says(
    'note down|jot down|write down|on my list|on the board',
    '',
    /\b(?:log|file|raise|open|report)\b.*\b(?:bug|issue|problem|request)\b/i,
  ),
  update_task: says(
    'move|delay|shift|make it|make this|make that',
    'reschedul|reword|rewrit',
    /\b(?:put|give|make)\b.*\b(?:on|to|in|high|low|medium|moderate|urgent)\b/i,
  ),
  set_task_status: says('start|take on|working on', '', /\b(?:set|put)\b.*\b(?:to|on|in)\b/i),
  send_task_message: says('inform|comment|thank', 'congratulat'),
  delete_task: says('erase|scrap', '', /\bthrow\b.*\b(?:away|out)\b/i),
  add_project_members: says('', '', /\bgive\b.*\baccess\b/i),
  start_break: says('take five|coffee', '', /\btake (?:a )?(?:short |quick )?(?:rest|pause)\b/i),
  check_in: says('begin my day|begin my shift|begin work|at my desk'),
  check_out: says('go home|call it a day|finish work|stop work|finish my day|end work'),
  send_chat_message: says(
    'inform|email|say hi|say hello|say thanks|write back',
    'congratulat|apologi[sz]e',
    /\bthank (?!you\b)/i,
    /\b(?:wish|drop) (?!me\b)\w+ an? /i,
  ),
  create_meeting: says(
    'find a time|find time|meeting with',
    'reschedul',
    /\b(?:block|put)\b.*\b(?:calendar|hour|minutes)\b/i,
    /^\W*(?:let's )?meet \w+/i,
  ),
  rsvp_meeting: says("say yes|say no|be there|i'll come|i will come"),
  cancel_meeting: says('', 'reschedul'),
  set_reminder: says('wake me|alarm|reminder'),
  cancel_reminder: says('drop|no longer need'),
  forward_message: says(
    'pass it on|pass this on|pass that on',
    '',
    /\b(?:share|pass|show)\b.*\b(?:to|with)\b/i,
  ),
};

/**
 * Matches a refusal that names no action, such as "don't do it now": after the opening, only words
 * from this small list may follow, each after one space, up to the end. "don't delete the report"
 * does not match, because "delete" is not in the list. Such a refusal is left to the patterns of
 * the tool, so that it blocks only the tools it speaks of. Adding a verb to the list would make a
 * refusal of one action block agreement to the others.
 */
const ALL_OF_IT =
  /^(?:don'?t|do not|never|no need to)(?: (?:do|it|that|this|so|yet|now|please|anything))*\s*$/i;

/**
 * Whether the employee asks for what a tool does, or agrees to it. `message` is what they wrote, nothing that was read. Tools
 * that change nothing need no words. In a language that these lists do not speak, any request counts: there as well nothing
 * happens until the employee has approved it.
 */
export function userAskedFor(tool: string, message: string): boolean {
  // Asks for an own key because a plain lookup would also find inherited names: "constructor"
  // would yield a function, and spreading that below throws. The check also makes the two casts on
  // the next line hold.
  if (!Object.hasOwn(ACTION_INTENT_PATTERNS, tool)) return true;
  // The second list is partial: update_project, for one, has no entry there, and spreading
  // undefined would throw. A match in either list counts the same.
  const patterns = [...ACTION_INTENT_PATTERNS[tool as ActionTool], ...(MORE_WORDS[tool as ActionTool] ?? [])];
  // One matching pattern is enough. The same test serves for what is requested and, further down,
  // for what is forbidden, so a word added to a tool's lists makes both its requests and its
  // refusals easier to recognise.
  const names = (text: string) => patterns.some((pattern) => pattern.test(text));
  // The patterns, the check of the language and the agreement all read this text. The message as
  // it was written goes only to forbiddenIn.
  const requests = requestsIn(message);
  // Comes before any look at refusals: once a request names the action, a refusal elsewhere in the
  // message does not take it back. "Delete it" ends here for delete_task through the beginning
  // "delet", with no word of agreement needed.
  if (names(requests) || isForeign(requests)) return true;
  // "Okay, don't" agrees to nothing.
  const isForbidden = forbiddenIn(message).some((text) => names(text) || ALL_OF_IT.test(text));
  // Agreement names no action, so it would do for whichever tool is called, and a refusal has to
  // be weighed against it. Say the message is "Yes, but don't delete it" and forbiddenIn gives
  // "don't delete it": delete_task finds "delet" in that and gets false, while create_task finds
  // none of its words there and still gets true from "Yes". For " Go ahead." nothing is forbidden,
  // and the pattern skips the leading space.
  return CONFIRMATION_PATTERN.test(requests) && !isForbidden;
}
