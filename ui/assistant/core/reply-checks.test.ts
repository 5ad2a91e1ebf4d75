/*
 * Pins down how messages of the employee and replies of the model are judged, by sample sentences
 * instead of by the patterns themselves. The first table gives each check texts that it must
 * accept and near misses that it must refuse. The other two compare whole results: the actions
 * found in a message, and a reply after its JSON objects are taken out. Nothing is mocked, so the
 * samples also run through the sentence filter in requests-in, and a change there can fail tests
 * here.
 */
import { describe, expect, test } from 'vitest';
import {
  ACTION_REQUEST_PATTERN,
  APPROVAL_ASK_PATTERN,
  asksOnlyForText,
  CLAIMS_DONE_PATTERN,
  DOCUMENT_REQUEST_PATTERN,
  findRequestedActions,
  hasToolArgumentsText,
  looksLikeInternalNotes,
  stripJsonObjects,
  WORK_DATA_PATTERN,
} from './reply-checks';
import { normalizeQuotes } from './words';

const matches = (pattern: RegExp) => (text: string) => pattern.test(normalizeQuotes(text));

// Many refused texts sit just past a limit. "Export\nthe file" fails because the gap between verb
// and document may not cross a line break. The 200 repeats of "a " fill exactly the 400 characters
// that looksLikeInternalNotes reads, so "id 42" falls outside. A fence that is never closed still
// counts as code to the end, which hides the task_id in it.
describe.each<[string, (text: string) => boolean, yes: string[], no: string[]]>([
  [
    'a question about the own work',
    matches(WORK_DATA_PATTERN),
    ['Wrap up my day', "What's on my plate?", 'Reimbursement of taxi fares?', 'my meetings', 'Sick leave?'],
    ['Good morning!', 'Who wrote Dune?', 'The daylight saving time', 'On leave of absence, in general'],
  ],
  [
    'a wish for a document',
    matches(DOCUMENT_REQUEST_PATTERN),
    ['Export this as a PDF', 'put it in Word', 'Save the notes as notes.md', 'Turn that into a word doc'],
    ['Make it short. The file is old', 'Read the document', 'Export\nthe file', 'Prepare a doctor visit'],
  ],
  [
    'a wish for an action',
    matches(ACTION_REQUEST_PATTERN),
    ['Check me out', 'turn these into tasks', 'DM Hana'],
    ['How are you?', 'What is a postcard?', 'Who is on holiday?'],
  ],
  [
    'a question that the card asks',
    matches(APPROVAL_ASK_PATTERN),
    ['Shall I send it?', 'OK to send?', 'Here is the drafted message:', 'Please approve'],
    ['It was disapproved', 'You have three tasks.'],
  ],
  [
    'a text to use elsewhere',
    asksOnlyForText,
    ['Write a note to my manager that the report is done', 'Rephrase this update'],
    ['Write and send a message to Hana', 'Tell Hana that I am late'],
  ],
  [
    'a claim that something is done',
    matches(CLAIMS_DONE_PATTERN),
    [
      'Done!',
      'Done',
      'done — Hana knows',
      'I’ve sent it',
      'I have just created the task',
      'Sure. I messaged Hana',
      'Well,\n  Task was created',
      'I checked you in',
      "I DM'd him",
    ],
    ['Done tasks: none', 'I can send it', 'Hana has sent it', 'The tasks I created are old'],
  ],
  [
    'thinking aloud',
    looksLikeInternalNotes,
    [
      'We need to call get_my_tasks',
      ' Let’s check the calendar',
      'Okay, the user wants a list',
      'First, we should look',
      'The task id 42 is overdue',
      'Calling find_people now',
    ],
    [
      'We need more time for this',
      'Let’s celebrate!',
      'First, the good news',
      '```\n// The function call for id 42\n```',
      `${'a '.repeat(200)}id 42`,
    ],
  ],
  [
    'arguments of a tool in the text',
    hasToolArgumentsText,
    ['{"title": "Call"}', 'So: { "due" : 1 }', '{ to: 5, "task_id": 7 }'],
    ['```json\n{"task_id": 7}\n```', '```\n{"task_id": 7}', 'A set {a, b}', '{"Not a key": 1}'],
  ],
])('%s', (_, test_, yes, no) => {
  // Each sample is a test of its own, so a failure names the sentence. The underscore in test_
  // keeps the check from shadowing vitest's test, which is called here.
  test.each(yes)('is: %s', (text) => expect(test_(text)).toBe(true));
  test.each(no)('is not: %s', (text) => expect(test_(text)).toBe(false));
});

// The expected names stand in the order of REQUESTED_ACTIONS, not of the message, because the list
// is filtered in place. "Post an update in the task chat" matches two patterns and so yields two
// actions. In "Tell Hana that: Dear Hana, it is done" the letter is cut from "Dear" on, and "Tell
// Hana that:" still matches.
test.each<[string, string[]]>([
  ['Remind me at 5', ['set the reminder']],
  ['Tell Hana that I’ll be late', ['send the message they asked for']],
  ['Post an update in the task chat', ['send the message they asked for', 'post in the task chat']],
  ['Add a new task and set up the project', ['create the task', 'create the project']],
  ['Turn these into tasks', ['create the task']],
  ['Book a 1:1 with Ali', ['schedule the meeting']],
  ['Let me know what my hours are. Tell me that too', []],
  ['Send it. A message came', []],
  ['Now a speech of two minutes; mention the river', []],
  ['Mention Hana in the general channel', ['send the message they asked for']],
  ['Mention @Hana there', ['send the message they asked for']],
  ['Open my tasks', []],
  ['Did anybody mention the launch? What message did Ali send, and who did create the task?', []],
  ['Did Ali reply to it? If not, send him a message', ['send the message they asked for']],
  ['I did it. Tell Hana that', ['send the message they asked for']],
  ['Make this shorter:\n\nDear exhibitors,\nPlease tell your visitors that parking is free.', []],
  ['Tell Hana that: Dear Hana, it is done', ['send the message they asked for']],
])('"%s" asks for: %j', (message, what) => {
  expect(findRequestedActions(message).map((action) => action.what)).toEqual(what);
});

// Blanks on both sides of an object stay, hence the two in "Sure.  Ready."; only the ends of the
// whole reply are trimmed. In the second sample the brace and the escaped quote lie inside a
// string and don't close the object. In the third the depth never returns to 0, so everything from
// the brace on goes.
test.each([
  ['Sure. {"task_id": 7, "by": {"name": "Ali"}} Ready.', 'Sure.  Ready.'],
  ['{"message": "A } and a \\" stay"}All set', 'All set'],
  ['Here it is: {"title": "Call', 'Here it is:'],
  ['The answer is `{"status": "done"}`.', 'The answer is `{"status": "done"}`.'],
  ['{"a": 1}```json\n{"task_id": 7}\n``` {"b": 2}', '```json\n{"task_id": 7}\n```'],
])('objects leave a reply, code stays: %s', (reply, cleaned) => {
  expect(stripJsonObjects(reply)).toBe(cleaned);
});
