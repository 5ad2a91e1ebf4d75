import { expect, it } from 'vitest';
import { countUnsentWork, holdOwnWork } from './own-work';
import { sessionStore } from './session';
import type { SessionEmployee, Workspace } from './types';

it('takes from whoever signs out what is theirs at each of their companies, and nothing of others', () => {
  const at = (id: number, employee: number) => ({ company: { id }, employee: { id: employee } }) as Workspace;
  const employee = { id: 101, company_id: 12 } as SessionEmployee;
  sessionStore.setState({ employee, workspaces: [at(12, 101), at(31, 205)] });
  const own = [
    'rivive_unsent_draft_12_101_dm_103',
    'rivive_unsent_invoice_31_205',
    'rivive_unsent_message_temp-1',
    'rivive.gpt.chats.v1:12:101',
    'rivive.gpt.mode',
  ];
  const others = [
    'rivive_unsent_draft_12_103_dm_101',
    'rivive_unsent_summary_31_101',
    'rivive_unsent_message_temp-2',
    'rivive.gpt.chat.v1:12:103:c1',
  ];
  for (const key of [...own, ...others]) localStorage.setItem(key, '{}');
  localStorage.setItem('rivive_unsent_message_temp-1', '{ "companyId": 12, "employeeId": 101 }');
  localStorage.setItem('rivive_unsent_message_temp-2', '{ "companyId": 12, "employeeId": 103 }');
  expect(countUnsentWork()).toBe(3);
  holdOwnWork()();
  expect(Object.keys(localStorage).sort()).toEqual(others.sort());
});
