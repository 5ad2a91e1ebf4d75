/*
 * Checks in a table which new threads `concerns` counts as the employee's, with the columns event,
 * sender of the parent message as known on the page, and answer.
 */
import { expect, test } from 'vitest';
import type { ThreadEvent } from '../../data/records/payloads';
import { INES, OWEN } from '../../data/state/fixtures';
import { concerns } from './self-opening';

const OTHER = 999;

// The sender named by the event goes before the one from the page: in the third row `OTHER` beats
// `INES`. For the assistant neither matters, just who asked.
test.each<[string, ThreadEvent, number | undefined, boolean]>([
  ['a colleague answers the employee', { created_by: OWEN, parent_message_sender_id: INES }, undefined, true],
  ['the event does not say whom', { creator: { id: OWEN, name: 'Owen' } }, INES, true],
  ['a colleague answers somebody else', { created_by: OWEN, parent_message_sender_id: OTHER }, INES, false],
  ['the employee has begun it', { created_by: INES }, INES, false],
  ['the assistant works for the employee', { creator: { id: -1 }, created_by: INES }, OTHER, true],
  [
    'the assistant works for somebody else',
    { creator: { name: 'Rivive Tasks AI' }, user_id: OWEN },
    INES,
    false,
  ],
])('a thread concerns the employee or not: %s', (_, event, parentSender, expected) => {
  expect(concerns(event, INES, parentSender)).toBe(expected);
});
