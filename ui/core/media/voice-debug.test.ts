import { expect, test } from 'vitest';
import { voiceVerdict } from './voice-debug';

test.each([
  [1200, 0, 'CAPTURE HEALTHY'],
  [1199, 0.009, 'SILENT INPUT'],
  [1199, 0.01, 'NEAR-EMPTY CLIP'],
  [1199, undefined, 'NEAR-EMPTY CLIP'],
])('%s bytes a second with a peak of %s are told as %s', (bytes, peak, verdict) => {
  expect(voiceVerdict(bytes, peak)).toContain(verdict);
});
