/** A model that says what its script has for it: it understands a few requests, and whatever a test prepares. */

export interface ScriptedCall {
  name: string;
  /** A text is sent as it is, readable or not. */
  arguments: object | string;
}

/** The model's answer to one request. */
export interface ScriptedAnswer {
  text?: string;
  reasoning?: string;
  calls?: ScriptedCall[];
  /** Refuses with this status, message and code. */
  status?: number;
  message?: string;
  code?: string;
  /** Milliseconds between two pieces of the text. */
  pace?: number;
}

interface InputItem {
  type?: string;
  role?: string;
  content?: string | { text?: string }[];
  output?: string;
}

const textOf = ({ content = '' }: InputItem): string =>
  typeof content === 'string' ? content : content.map(({ text = '' }) => text).join('\n');

const call = (name: string, input: object = {}): ScriptedCall => ({ name, arguments: input });

/** What the model calls next, by the request and all that it has read. */
type Step = (match: RegExpMatchArray, read: string) => ScriptedCall[];
type Rule = [request: RegExp, steps: Step[]];

const addTask: Step = ({ groups = {} }, read) => {
  const { title, day = '', name } = groups;
  const end_time = day ? /\btomorrow = ([\d-]+)/.exec(read)?.[1] : undefined;
  const person = name && /\[employee id (\d+)\]/.exec(read)?.[1];
  const message = `I have a new task${day}: ${title}.`;
  return [
    call('create_task', { title, end_time }),
    ...(person ? [call('send_chat_message', { person_id: Number(person), message })] : []),
  ];
};

/** For each request the tools that are called, step by step. */
const RULES: readonly Rule[] = [
  [
    /\badd a task to (?<title>.+?)(?<day> tomorrow)?(?: and tell (?<name>\w+))?[.!]?$/i,
    [({ groups = {} }) => [call('find_people', { query: groups.name ?? '' })], addTask],
  ],
  [/\b(?:tasks?|to-?dos?|plan)\b/i, [() => [call('get_my_tasks')]]],
  [/\b(?:meeting|calendar)s?\b/i, [() => [call('get_my_calendar')]]],
  [/\b(?:hours|worked|attendance)\b/i, [() => [call('get_my_attendance')]]],
  [/\bwho is (?<name>\w+)/i, [({ groups = {} }) => [call('find_people', { query: groups.name })]]],
];

const withoutIds = (text: string) => text.replace(/ *\[[^\]]*\bid [^\]]*\]/g, '');

/** What the assistant asks for behind the screen: a title for a chat, and a better wording of a reply. */
const ERRANDS: readonly [request: RegExp, answer: (words: string) => string][] = [
  [/^User: (.+?)\n\nAssistant: /s, (question) => question.split(/\s+/).slice(0, 5).join(' ')],
  [/\nDraft reply[^\n]*\n(.*)$/s, withoutIds],
];

/** What the model makes of a conversation when nothing is prepared. */
export function improvise(input: readonly InputItem[], hasTools: boolean): ScriptedAnswer {
  const asked = input.findLastIndex(({ role }) => role === 'user');
  const request = textOf(input[asked] ?? {});
  const called = input.findLastIndex(({ type }) => type === 'function_call');
  // What it only looked up on the way there tells nobody anything.
  const outputs = input.slice(Math.max(asked, called)).filter(({ type }) => type === 'function_call_output');
  const steps = input.slice(asked).filter((item, index, all) => {
    return item.type === 'function_call' && all[index - 1]?.type !== 'function_call';
  }).length;
  for (const [pattern, calls] of hasTools ? RULES : []) {
    const match = pattern.exec(request);
    const next = match && calls[steps];
    const read = input.map((item) => item.output ?? textOf(item)).join('\n');
    if (next) return { calls: next(match, read) };
    if (match) break;
  }
  for (const [pattern, answer] of hasTools ? [] : ERRANDS) {
    const words = pattern.exec(request)?.[1];
    if (words) return { text: answer(words) };
  }
  if (outputs.length === 0) return { text: `You said: ${request.slice(0, 200)}` };
  return { text: outputs.map(({ output = '' }) => withoutIds(output)).join('\n\n') };
}
