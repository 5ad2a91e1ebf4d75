/*
 * Runs tools through the dispatcher with fetch replaced, so that no request leaves the test. The
 * replacement notes down each request and gives them all the same answer. The tests cover the
 * split between reading and changing tools, the lookup by name, what an update sends and how a
 * document is made.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { actionTools } from './act';
import { ACTION_TOOLS, ASSISTANT_TOOLS } from './catalogue';
import { runAssistantTool } from './dispatch';
import { readTools } from './read';

/**
 * Holds [method, path] for a request without a body and [method, path, body] for one with it, in
 * the order they were made.
 */
const sent: unknown[] = [];

beforeEach(() => {
  localStorage.setItem('authToken', '1|first');
  // Emptied in place, since the stub and the tests share this one array.
  sent.length = 0;
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    // Cuts off the host and a trailing "?_=" parameter, so that the expected paths stay the same
    // from run to run. The address has to contain "/employee" for this to work.
    const path = address.slice(address.indexOf('/employee')).replace(/\?_=.*/, '');
    // Bodies are parsed as JSON, so a request with any other kind of body would throw here.
    sent.push(body ? [method, path, JSON.parse(String(body))] : [method, path]);
    // Reads and writes alike get an object with id 3, which fits the project that the update test
    // works on.
    return Response.json({ data: { id: 3 } });
  });
});

test('nothing that changes something runs as a tool that only looks', () => {
  // Holds in both directions: an action that nothing can run fails, and so does a runner that is
  // not listed as an action.
  expect(new Set(Object.keys(actionTools))).toEqual(ACTION_TOOLS);
  // Catches a name that is in both groups and could therefore run without approval.
  expect(Object.keys(readTools).filter((name) => ACTION_TOOLS.has(name))).toEqual([]);
});

test('every tool that the model is told of can run', async () => {
  // The signal has already ended, so a tool that is found rejects with that very reason, even with
  // empty arguments. A tool that is missing would reject with the "Unknown tool" error instead.
  for (const { name } of ASSISTANT_TOOLS)
    await expect(runAssistantTool(name, {}, AbortSignal.abort('ended'))).rejects.toBe('ended');
});

test('a project keeps its name unless a new one is given, and ids go out as numbers', async () => {
  // The ids are strings on purpose, to show that they are turned into numbers. lead_name is for
  // the card only and must not appear in what is sent.
  const args = { project_id: '3', project_name: 'Launch', lead_name: 'Hana', lead_id: '4', label_ids: ['7'] };
  await runAssistantTool('update_project', args);
  await runAssistantTool('update_project', { ...args, new_name: 'Landing' });
  const changes = { lead_id: 4, label_ids: [7] };
  // Only PUT requests are compared, so others that the tool may make do not matter. The first body
  // has no project_name, because the current name is not a change; the second has the new one.
  expect(sent.filter((request) => (request as string[])[0] === 'PUT')).toEqual([
    ['PUT', '/employee/projects/3', changes],
    ['PUT', '/employee/projects/3', { project_name: 'Landing', ...changes }],
  ]);
});

// Every plain object inherits "constructor", so a lookup that does not check for own keys would
// find something under that name.
test.each(['drop_everything', 'constructor'])('there is no tool %s', async (name) => {
  await expect(runAssistantTool(name, {})).rejects.toThrow(`Unknown tool: ${name}`);
});

test('a document is made of what the model wrote, as Word unless another format is named', async () => {
  // The leading and trailing spaces are there to be trimmed. The mark "#", "Plan" and ten times
  // "word" make the 12 words of the summary.
  const content_markdown = ` # Plan\n\n${'word '.repeat(10)}`;
  const { document, summary } = await runAssistantTool('create_document', {
    title: ' ',
    format: 'PDF',
    content_markdown,
  });
  // A blank title becomes "Document". The formats are lower case, so "PDF" matches none of them
  // and the default docx applies.
  expect(document).toEqual({ title: 'Document', format: 'docx', markdown: content_markdown.trim() });
  expect(summary).toBe('Document · 12 words');
  // 19 characters count as empty even though there is text, while the 57 that remain of the
  // content above after trimming are enough.
  const empty = runAssistantTool('create_document', { title: 'A', content_markdown: 'x'.repeat(19) });
  await expect(empty).rejects.toThrow('The document is empty');
});
