/*
 * Checks the upload limits read from the stored chat settings: complete ones replace defaults,
 * while missing, incomplete or unreadable ones leave all of them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { DEFAULT_FILE_SIZE_LIMITS, getFileSizeLimits } from './config';

const MIB = 1_048_576;

afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

const given = (image: number, video: number, file: number, more: object = {}) =>
  JSON.stringify({
    image_size_limit_mb: image,
    video_size_limit_mb: video,
    file_size_limit_mb: file,
    ...more,
  });

// An image limit of 2.5 becomes 2.5 × 1,048,576 = 2,621,440 bytes. A zero counts as absent and
// discards the whole set, so the 50 given for video is not used either.
it.each([
  ['none', null, {}],
  [
    'those of the sign-in',
    given(2.5, 50, 20, { voice_size_limit_mb: 4 }),
    { MAX_IMAGE: 2_621_440, MAX_VIDEO: 50 * MIB, MAX_FILE: 20 * MIB, MAX_VOICE: 4 * MIB },
  ],
  ['an incomplete set', given(0, 50, 20), {}],
  ['a damaged one', '{"image', {}],
  ['an empty one', 'null', {}],
])('the upload limits with %s', (_, stored, own) => {
  vi.spyOn(console, 'error').mockReturnValue();
  // The text 'null' is stored and parses to null, so reading its fields throws and the defaults
  // come back.
  if (stored !== null) localStorage.setItem('chat_settings', stored);
  expect(getFileSizeLimits()).toEqual({ ...DEFAULT_FILE_SIZE_LIMITS, ...own });
});
