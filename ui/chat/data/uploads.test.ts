/*
 * Checks which category a MIME type falls into, and whether a file is let through. A verdict is
 * judged by the returned value together with the toasts, so an accepted file must show none and a
 * refused one exactly the one that is given.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { uploadCategoryOf, validateFile } from './uploads';

/**
 * Hoisted, since vi.mock is moved above the imports and its factory needs this function.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../../core/toast', async (original) => ({
  ...(await original<object>()),
  toast: { error: toastError },
}));

const MIB = 1_048_576;
const file = (type: string, size: number) => ({ type, size }) as File;

beforeEach(() => {
  toastError.mockReset();
  vi.spyOn(console, 'log').mockReturnValue();
});

test.each([
  ['image/PNG', 'IMAGE'],
  ['image/svg+xml', 'FILE'],
  ['video/quicktime', 'VIDEO'],
  ['audio/mp4', 'VOICE'],
  ['application/pdf', 'PDF'],
  ['', 'FILE'],
])('%j counts as %s', (type, category) => {
  expect(uploadCategoryOf({ type })).toBe(category);
});

// A PDF of exactly 20 MiB passes; 1024 bytes more are refused, though both sizes read 20.00 MB in
// the text.
test.each([
  [file('application/pdf', 20 * MIB), {}, undefined],
  [
    file('application/pdf', 20 * MIB + 1024),
    {},
    ['File size exceeds limit', 'Maximum allowed size is 20.00 MB. Your file is 20.00 MB.'],
  ],
  [file('application/pdf', 21 * MIB), { category: 'FILE' as const }, undefined],
  [file('', 0), {}, ['Invalid file', 'The selected file is empty or corrupted.']],
  [
    file('image/gif', 1),
    { allowedTypes: ['image/png', 'image/webp'] },
    ['Invalid file type', 'This file type is not allowed. Allowed types: image/png, image/webp'],
  ],
])('%o by %o: %o', (given, rules, refusal) => {
  expect(validateFile(given, rules)).toBe(!refusal);
  expect(toastError.mock.calls).toEqual(refusal ? [refusal] : []);
});
