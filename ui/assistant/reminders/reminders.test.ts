import { expect, test, vi } from 'vitest';
import { local } from '../../core/storage/local';
import { currentScope } from '../core/scope';
import { reminderActionTools } from './tools';

test('nobody relies on a reminder that could not be kept', async () => {
  vi.spyOn(local, 'set').mockReturnValue(false);
  const asked = reminderActionTools.set_reminder(
    { text: 'Call Ana', at: '2026-09-25 10:05' },
    currentScope(),
  );
  await expect(asked).rejects.toThrow('not set');
});
