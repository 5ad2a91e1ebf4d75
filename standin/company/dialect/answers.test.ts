/*
 * Tries each rule of the dialect on real answers of a test company. A sample names the request
 * whose plain answer contains what the rule is about; the helpers fetch that answer, pass it
 * through a `Dialect` with a single form switched on, and return both versions. The tests then ask
 * whether the rules name existing requests, whether each form changes the answer, whether no rule
 * lacks a sample, and whether some values stand where their form puts them. All of them share one
 * server, so what a request writes is still there for the next.
 */
import { expect, test } from 'vitest';
import { forEmployees, forPersons, open } from '../api';
import type { EmployeeContext } from '../server/endpoints';
import { INES, testCompany } from '../testing';
import { chats } from './chats';
import { days } from './days';
import { done, refusals } from './deeds';
import { Dialect } from './index';
import { messages } from './messages';
import { people } from './people';
import type { Rules, Said } from './rules';
import { tasks } from './tasks';

const server = testCompany();
/**
 * A later spread replaces an earlier rule of the same name, so names must be unique across the
 * modules. `refusals` are left out here and only have their routes checked.
 */
const rules: Rules = { ...chats, ...people, ...tasks, ...days, ...messages, ...done };

/** Where each thing is said, with a request whose plain answer says it. */
const samples: Record<string, [path: string, body?: object]> = {
  'first page of messages': ['/chat/messages/108'],
  'older page of messages': ['/chat/group/messages/501?page=2&per_page=5'],
  'messages between dates': ['/chat/search-messages?receiver_id=103'],
  'sent message': ['/chat/send', { receiver_id: 103, message: 'Tea?' }],
  'sent reply': ['/chat/threads', { message_id: 2265, reply_message: 'Yes.' }],
  'thread of a message': ['/chat/messages/2036/thread'],
  'people of a thread': ['/chat/messages/2036/thread'],
  'last reply of a thread': ['/chat/messages/2036/thread'],
  'pages of shared files': ['/chat/dm/103/images'],
  'kind of a shared file': ['/chat/groups/507/images'],
  'who shared a file': ['/chat/groups/507/images'],
  'words found': ['/chat/search?query=the'],
  'chat of a found message': ['/chat/search?chat_type=dm'],

  'answer to a sign-in': ['/login', { email: INES, password: 'kessock-weir', platform: 'web' }],
  'workspaces of the profile': ['/profile'],
  'names of colleagues': ['/company-employees'],
  colleagues: ['/company-employees'],
  'members of a channel': ['/chat/get-users-by-group/501'],
  'admins of a channel': ['/chat/get-users-by-group/501'],
  'members of the chat of a task': ['/tasks/901/chat'],

  'members of a task': ['/tasks/board'],
  'chat of a task': ['/tasks/board'],
  'status of a task': ['/tasks/board'],
  'id of a task': ['/tasks/901'],
  'age of a task': ['/tasks/board'],
  'numbers of the board': ['/tasks/board'],
  'project of its tasks': ['/projects/41/tasks'],
  'list of projects': ['/get-projects'],

  'people of an event': ['/calendar/events'],
  'list of the people of an event': ['/calendar/events'],
  'host of a meeting': ['/calendar/events'],
  'created event': ['/calendar/events', { title: 'Tea', start_time: '2030-03-13 15:00:00' }],
  'created meeting': ['/meetings', { title: 'Tea', scheduled_at: '2030-03-13T15:00:00Z', duration: 30 }],
  'state of the work day': ['/current-summary'],
  'chats of the assistant': ['/ai/conversations'],
  'messages of the assistant': ['/ai/conversations/mine/messages'],

  'sender of a message': ['/chat/messages/103'],
  'sender of a reply': ['/chat/threads/3017/replies'],
  reactions: ['/chat/group/messages/507'],
  'who reacted': ['/chat/group/messages/507'],
  'people mentioned': ['/chat/group/messages/501'],
  'files of a message': ['/chat/group/messages/505'],
  'text beside files': ['/chat/messages/103'],
  'files of a reply': ['/chat/threads/3016/replies'],
  'origin of a forwarded message': ['/chat/group/messages/505'],
  'people in the thread of a message': ['/chat/group/messages/501'],
  'time of a message': ['/chat/messages/103'],

  'deed that was done': ['/tasks/901/status', { status: 'done' }],
};

/**
 * Tells whether a route such as `GET /chat/messages/:id` covers a request. The query is cut off
 * and each `:name` stands for one path segment, so that route takes `/chat/messages/103` but not
 * `/chat/messages/2036/thread`.
 */
const fits = (route: string, method: string, path: string) =>
  new RegExp(`^${method} ${route.split(' ')[1]?.replace(/:\w+/g, '[^/]+')}$`).test(
    `${method} ${path.split('?')[0]}`,
  ) && route.startsWith(`${method} `);

/**
 * Fetches the unchanged answer for a rule. A sample with a body is sent as POST, one without as
 * GET. If no route of the rule fits, it throws, which shows that the sample asks for the wrong
 * thing instead of letting a test pass by accident.
 */
async function plainAnswer(name: string): Promise<{ route: string; plain: object }> {
  const [path, body] = samples[name] ?? [''];
  const method = body ? 'POST' : 'GET';
  const route = rules[name]?.in.find((one) => fits(one, method, path));
  if (!route) throw new Error(`${name} is not said by ${method} ${path}`);
  return { route, plain: await server.controls.as<object>(INES, method, path, body) };
}

/**
 * The handler given to `speak` returns the answer already fetched, so the request runs once and
 * both versions come from the same data. It does not use its context, hence the empty object. A
 * `Response` is read as text to make it comparable.
 */
async function spoken(name: string, form: string): Promise<Said> {
  const { route, plain } = await plainAnswer(name);
  const answer = await new Dialect({ forms: { [name]: form } }).speak(
    route,
    () => plain,
  )({} as EmployeeContext);
  return { plain, answer: answer instanceof Response ? await answer.text() : answer };
}

test('the rules are about requests that there are', () => {
  const known = Object.keys({ ...open, ...forPersons, ...forEmployees });
  // The refusals join in here, so their routes are checked as well.
  const named = Object.values({ ...rules, ...refusals }).flatMap((rule) => rule.in);
  // Only entries with a space are requests, a method and a path; others are passed over. Comparing
  // with an empty list makes a failure print the unknown routes.
  expect(named.filter((route) => / /.test(route) && !known.includes(route))).toEqual([]);
});

/**
 * One pair for each form of each rule, so that every form becomes a test of its own.
 */
const forms = Object.entries(rules).flatMap(([name, rule]) =>
  Object.keys(rule.forms).map((form) => [name, form] as const),
);

// Forms of rules without a sample are skipped here; the test of completeness below reports such
// rules if they concern answers.
test.each(forms.filter(([name]) => name in samples))('%s: %s', async (name, form) => {
  // The sample reads the conversation `mine`, which has to be created first. This happens again
  // for each form of the rule.
  if (name === 'messages of the assistant')
    await server.controls.as(INES, 'POST', '/ai/conversations', { client_id: 'mine' });
  const { plain, answer } = await spoken(name, form);
  // `toEqual` ignores properties that are undefined, so a form that merely sets a field to
  // undefined would fail here.
  expect(answer).not.toEqual(plain);
});

// Fails in both directions: for a rule about requests that has no sample, and for a sample whose
// rule is gone or renamed. Both lists are sorted because their order means nothing.
test('every rule for answers is tried', () => {
  const isOfAnswers = ([, rule]: [string, Rules[string]]) => rule.in.some((route) => / /.test(route));
  expect(Object.keys(samples).sort()).toEqual(
    Object.entries(rules)
      .filter(isOfAnswers)
      .map(([name]) => name)
      .sort(),
  );
});

// Each row gives a rule, one of its forms and a path into the answer, where numbers are positions
// in a list: `data.0.message` is the message of the first entry under `data`.
test.each([
  ['first page of messages', 'data.data', 'data.data.0.message'],
  ['first page of messages', 'data.data', 'data.pagination.last_page'],
  ['first page of messages', 'data.messages', 'data.messages.0.message'],
  ['first page of messages', 'data', 'data.0.message'],
  ['older page of messages', 'data.timeline', 'data.timeline.0.message'],
  ['sent message', 'data.data', 'data.data.id'],
  ['sent message', 'data.message', 'data.message.id'],
  ['thread of a message', 'thread beside data', 'thread.id'],
  ['workspaces of the profile', 'without company', 'data.workspaces.0.workspace_id'],
  ['colleagues', 'plain list', '0.name'],
  ['names of colleagues', 'first_name and last_name', 'data.0.last_name'],
  ['people of an event', 'employee', 'data.0.participants.0.employee.id'],
])('%s as %s stands at %s', async (name, form, place) => {
  const { plain, answer } = await spoken(name, form);
  expect(answer).toHaveProperty(place);
  // The place must be missing from the plain answer, or finding it would not prove that the form
  // put it there.
  expect(plain).not.toHaveProperty(place);
});
