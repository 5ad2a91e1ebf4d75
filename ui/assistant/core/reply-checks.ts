/** Tests of what the employee asked for, and of what the model made of it. */
import { CODE } from './prompt/scrub';
import { requestsIn } from './requests-in';
import { normalizeQuotes, words } from './words';

/** Asks for something that only the employee's own work can answer. */
export const WORK_DATA_PATTERN = words(
  [
    'report|summary|summari[sz]e|brief|prep|catch me up|what did i miss|on my plate|wrap up',
    'my (?:tasks?|day|week|month|hours|shift|attendance|schedule|calendar|meetings?|performance|projects?|timesheet|reminders?)',
    'overdue|due (?:today|tomorrow|this week)|how many hours|am i (?:on track|late|behind)|who is working',
    'announcements?|unread|policy|policies|handbook|(?:annual|sick|casual|maternity|paternity) leave',
    'reimburse\\w*|expense claims?|company rules?',
  ].join('|'),
);

export const DOCUMENT_REQUEST_PATTERN =
  /\b(?:make|create|generate|export|build|write|prepare|draft|turn|save|put|give me|download)\b[^.?!\n]{0,60}(?:\b(?:pdf|docx?|word (?:file|doc|document)|in word|markdown|md file|document|file)|\.md)\b/i;

export const ACTION_REQUEST_PATTERN = words(
  [
    'create|add|assign|post|send|reply|react|edit|update|move|mark|rename|change|set',
    'tell them|tell the team|let them know|let the team know|dm|message|remind|forward|pin',
    'start|stop|pause|resume|finish|complete|check (?:me )?in|check (?:me )?out|break|wrap up',
    'turn (?:this|these|it) into|book|schedule|accept|decline|cancel',
  ].join('|'),
);

/** Asks in words for what the approval card asks. Test it on straight quotes. */
export const APPROVAL_ASK_PATTERN = words(
  'approve|approval|confirm|shall i|should i|want me to|would you like me to|proceed|go ahead|ok(?:ay)? to send|good to go|planned (?:post|message)|draft(?:ed)? (?:post|message)',
);

interface RequestedAction {
  /** As the model is told of it. */
  what: string;
  tools: readonly string[];
  pattern: RegExp;
}

export const REQUESTED_ACTIONS: readonly RequestedAction[] = [
  {
    what: 'send the message they asked for',
    tools: ['send_chat_message', 'reply_in_thread'],
    // "Let me know" and "tell me" ask for an answer, and a speech is to mention the weather: neither is a message.
    pattern:
      /\b(?:(?:send|post|drop|write)\b[^.?!]{0,40}\b(?:message|msg|note|update|reply)|(?:message|tell|ping|let)\b(?! me\b)[^.?!]{0,50}\b(?:that|know|saying)|reply (?:to|in)|mention (?:@\w+|[^.?!]{0,50}\b(?:chat|channel|thread|group)))\b/i,
  },
  {
    what: 'post in the task chat',
    tools: ['send_task_message'],
    pattern: /\b(?:send|post|write)\b[^.?!]{0,40}\btask chat\b/i,
  },
  {
    what: 'create the task',
    tools: ['create_task'],
    pattern: words(
      '(?:create|make|add|open|log) (?:(?:an?|the|me a|new|one) )?(?:new )?(?:task|ticket|todo|to-do)s?|turn (?:this|these|it|them) into (?:a )?tasks?',
    ),
  },
  {
    what: 'create the project',
    tools: ['create_project'],
    pattern: words('(?:create|make|add|start|set ?up|open) (?:(?:an?|the|me a|new) )?(?:new )?project'),
  },
  {
    what: 'create the label',
    tools: ['create_label'],
    pattern: words('(?:create|make|add) (?:(?:an?|the) )?(?:new )?label'),
  },
  {
    what: 'schedule the meeting',
    tools: ['create_meeting'],
    pattern: words(
      '(?:schedule|book|set ?up|arrange) (?:(?:an?|the) )?(?:meeting|call|sync|1:1|standup|stand-up)',
    ),
  },
  { what: 'set the reminder', tools: ['set_reminder'], pattern: words('remind me') },
];

export function findRequestedActions(message: string): RequestedAction[] {
  const text = requestsIn(message);
  return REQUESTED_ACTIONS.filter(({ pattern }) => pattern.test(text));
}

/** Wants a text to use elsewhere, perhaps one that is there in other words. */
export const asksForText = (message: string): boolean =>
  words('write|draft|compose|word|reword|rephrase|rewrite|translate|proofread|correct|shorten').test(message);

/** "Sent" and "done" in such a text claim nothing. */
export const asksOnlyForText = (message: string): boolean =>
  asksForText(message) && !words('send|post|drop|share|forward').test(message);

/** Says that something was done. Test it on straight quotes. */
export const CLAIMS_DONE_PATTERN = new RegExp(
  `(?:^|\\.\\s)\\s*(?:${[
    'done\\s*(?:[.!—–,:-]|(?![\\s\\S]))',
    'all set\\b',
    "i(?:'ve| have)?\\s+(?:just )?(?:sent|posted|created|scheduled|booked|declined|accepted|cancell?ed|moved|updated|added|assigned|saved|started|paused|resumed|completed|checked you (?:in|out)|dm'?d|messaged|reacted)\\b",
    '(?:message|task|meeting|summary|reaction|invite|dm)\\s+(?:(?:has been|was) )?(?:sent|posted|created|scheduled|booked|saved|added|updated|declined|accepted|cancell?ed)\\b',
  ].join('|')})`,
  'im',
);

const NOTES_BEGIN = new RegExp(
  `^\\s*(?:${[
    'we have,',
    '(?:we need to (?:call|check|find|use|get|know)|(?:we )?need (?:the|a)|need to)\\b',
    '(?:user said|the user (?:said|wants|asked|is asking)|so the user)\\b',
    "(?:let'?s (?:call|check|find|use)|i need to (?:call|check|find|use)|i should (?:call|check|use))\\b",
    'okay,? (?:so|the user)\\b',
    '(?:first,? (?:i|we) (?:need|should)|now (?:i|we) (?:need|should|call))\\b',
  ].join('|')})`,
  'i',
);
const NOTES_HOLD = words(
  'call(?:ing)? (?:get|find|create|update|send|read|list|search|set|task|check|start|end|save|rsvp|cancel)_\\w+|tool call|function call|ids? \\d+',
);

/** Blocks of code; one that is not closed goes to the end. As a group, so that a split keeps them. */
const FENCED = /(```[\s\S]*?(?:```|$))/;
/** The same, and what stands in a line as code. */
const ANY_CODE = new RegExp(`(${CODE})`);
const isCode = (part: string): boolean => part.startsWith('`');
const OBJECT_START = /\{\s*"[a-z][a-z0-9_]*"\s*:/i;
const TOOL_ARGUMENTS = new RegExp(
  `${OBJECT_START.source}|\\{[^{}]{0,400}"(?:${[
    'channel_id|channel_name|person_id|person_name|task_id|task_title|project_id|project_name',
    'message_id|message_preview|meeting_id|event_id|reminder_id|message|title|summary|date_time',
    'status|query|member_ids|participant_ids|to_person_ids|to_channel_ids|in_minutes',
  ].join('|')})"\\s*:`,
  'i',
);
const isFenced = (part: string) => part.startsWith('```');

/** Whether the model thinks aloud instead of answering. Code may well speak of ids and calls. */
export function looksLikeInternalNotes(reply: string): boolean {
  const prose = reply.split(FENCED).filter((part) => !isFenced(part));
  const beginning = normalizeQuotes(prose.join('')).slice(0, 400);
  return NOTES_BEGIN.test(beginning) || NOTES_HOLD.test(beginning);
}

/** Whether the model wrote down what it should have given to a tool. Anyone who has written the like asks about it. */
export const hasToolArgumentsText = (reply: string, message = ''): boolean =>
  !TOOL_ARGUMENTS.test(message) &&
  reply.split(ANY_CODE).some((part) => !isCode(part) && TOOL_ARGUMENTS.test(part));

/** Where the object ends that begins with the text. Braces in its texts don't count. */
function objectEnd(text: string): number {
  let depth = 0;
  for (const { 0: token, index } of text.matchAll(/"(?:[^"\\]|\\.)*"|[{}]/g)) {
    if (token === '{') depth++;
    else if (token === '}' && --depth === 0) return index + 1;
  }
  return text.length;
}

function withoutObjects(text: string): string {
  let rest = text;
  for (let removed = 0; removed < 6; removed++) {
    const start = rest.search(OBJECT_START);
    if (start < 0) break;
    rest = rest.slice(0, start) + rest.slice(start + objectEnd(rest.slice(start)));
  }
  return rest;
}

export const stripJsonObjects = (reply: string): string =>
  reply
    .split(ANY_CODE)
    .map((part) => (isCode(part) ? part : withoutObjects(part)))
    .join('')
    .trim();
