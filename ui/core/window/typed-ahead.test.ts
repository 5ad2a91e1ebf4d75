import { fireEvent } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { holdTyping, takeTyped } from './typed-ahead';

const type = (...keys: string[]) => keys.map((key) => fireEvent.keyDown(document.body, { key }));

beforeEach(holdTyping);

test('what is typed on the way waits for its field, and reaches no other', () => {
  // An event that was used answers false.
  expect(type('H', 'x', 'Backspace', 'i', 'Tab')).toEqual([false, false, false, false, true]);
  expect(takeTyped()).toBe('Hi');
  expect(type('!')).toEqual([true]);
  expect(takeTyped()).toBe('');
});

test('shortcuts go on, and a press elsewhere ends the waiting', () => {
  expect(fireEvent.keyDown(document.body, { key: 'f', ctrlKey: true })).toBe(true);
  type('H');
  fireEvent.pointerDown(document.body);
  expect(takeTyped()).toBe('');
});
