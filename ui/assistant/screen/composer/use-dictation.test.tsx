/*
 * Runs the recorded path of `useDictation` with a mocked recorder and transcription service. The
 * first transcription fails; `retry` must send the same file again, pass on its words once, and
 * then clear both the error and itself.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useDictation } from './use-dictation';

/**
 * 1000 bytes are just enough: a smaller clip would not be transcribed.
 */
const recording = new File(['x'.repeat(1000)], 'voice.webm');
const transcribeAudio = vi.hoisted(() => vi.fn());
vi.mock('../../../chat', () => ({ transcribeAudio }));
vi.mock('../../../core/media', () => ({
  useRecorder: () => ({
    phase: 'idle',
    seconds: 4,
    start: async () => {},
    stop: async () => ({ file: recording }),
  }),
}));

test('what was said while the line was bad can be transcribed again', async () => {
  const onText = vi.fn();
  const { result } = renderHook(() => useDictation(onText));
  transcribeAudio
    .mockRejectedValueOnce(new Error('Offline'))
    .mockResolvedValue({ transcript: 'Stone 41 is gone.' });
  await act(result.current.record);
  // Moves the clock on by four seconds after the start, as a clip under 500 ms would be dropped.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 4000);
  await act(() => result.current.finish());
  expect(result.current.error).toContain("Couldn't transcribe");
  await act(async () => result.current.retry?.());
  expect(transcribeAudio).toHaveBeenLastCalledWith(recording, expect.anything());
  expect(onText.mock.calls).toEqual([['Stone 41 is gone.']]);
  expect([result.current.error, result.current.retry]).toEqual(['', undefined]);
});
