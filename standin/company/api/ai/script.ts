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

type Rule = [request: RegExp, steps: ((match: RegExpMatchArray) => ScriptedCall[])[]];

/** For each request the tools that are called, step by step. */
const RULES: readonly Rule[] = [
  [
    /\badd a task to (?<title>.+?)(?: tomorrow)?(?: and tell (?<name>\w+))?[.!]?$/i,
    [
      ({ groups = {} }) => [call('find_people', { query: groups.name ?? '' })],
      ({ groups = {} }) => [call('create_task', { title: groups.title })],
    ],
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
  const outputs = input.slice(asked).filter(({ type }) => type === 'function_call_output');
  const steps = input.slice(asked).filter((item, index, all) => {
    return item.type === 'function_call' && all[index - 1]?.type !== 'function_call';
  }).length;
  for (const [pattern, calls] of hasTools ? RULES : []) {
    const match = pattern.exec(request);
    const next = match && calls[steps];
    if (next) return { calls: next(match) };
    if (match) break;
  }
  for (const [pattern, answer] of hasTools ? [] : ERRANDS) {
    const words = pattern.exec(request)?.[1];
    if (words) return { text: answer(words) };
  }
  if (outputs.length === 0) return { text: `You said: ${request.slice(0, 200)}` };
  return { text: outputs.map(({ output = '' }) => withoutIds(output)).join('\n\n') };
}
