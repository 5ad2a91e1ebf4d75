/** The assistant's own tools read this company. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { INES, type Visit, visitCompany } from './testing';

let visit: Visit;
let run: (tool: string, input?: object) => Promise<string>;

beforeAll(async () => {
  visit = await visitCompany();
  const { data } = await visit.post('/workspace/switch', { workspace_id: 12 }, visit.token);
  localStorage.setItem('authToken', data.token);
  localStorage.setItem('current_workspace', JSON.stringify({ company: { id: 12 }, employee: { id: 101 } }));
  const { runAssistantTool } = await import('../../../../ui/assistant/tools/dispatch');
  run = async (tool, input = {}) => (await runAssistantTool(tool, { ...input })).text;
});
afterAll(() => visit.company.stop());

test('what the assistant reads of a chat stays unread', async () => {
  type Contacts = { data: Record<'contacts' | 'groups', { id: number; unread_count: number }[]> };
  const unread = async () => {
    const { data } = await visit.controls.as<Contacts>(INES, 'GET', '/chat/contacts');
    return [...data.contacts, ...data.groups].map(({ id, unread_count }) => [id, unread_count]);
  };
  const before = await unread();
  expect(before.some(([, count]) => count)).toBe(true);
  await run('catch_up');
  for (const [id] of before) {
    await run('read_chat', { person_id: id }).catch(() => {});
    await run('read_chat', { channel_id: id, limit: 50 }).catch(() => {});
  }
  expect(await unread()).toEqual(before);
});
