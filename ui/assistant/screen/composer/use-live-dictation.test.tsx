/*
 * Drives `useLiveDictation` with a fake recognition class, whose handlers the tests call as a
 * browser would. `listen` mounts the hook, starts it and hands back the instance it made. The
 * tests cover results and restarts, the fallback when the service can't be reached, and the
 * message for a blocked microphone.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useLiveDictation } from './use-live-dictation';

class Recognition {
  /**
   * Collects the instances, as the hook makes its own and doesn't hand them out.
   */
  static made: Recognition[] = [];
  onresult?: (event: object) => void;
  onerror?: (event: object) => void;
  onend?: () => void;
  start = vi.fn();
  stop = vi.fn();
  abort = vi.fn();
  constructor() {
    Recognition.made.push(this);
  }
  say(text: string, isFinal: boolean): void {
    // A result is a list of alternatives that also carries `isFinal`, so the flag is put on the
    // array itself.
    this.onresult?.({ resultIndex: 0, results: [Object.assign([{ transcript: text }], { isFinal })] });
  }
}
const onFinal = vi.fn();
const onError = vi.fn();

beforeEach(() => vi.stubGlobal('webkitSpeechRecognition', Recognition));
afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  // Emptied so that `made[0]` in `listen` belongs to the current test.
  Recognition.made = [];
});

function listen() {
  const { result } = renderHook(() => useLiveDictation({ onFinal, onError }));
  act(() => result.current.start());
  return { result, recognition: Recognition.made[0] as Recognition };
}

test('it writes what is certain, shows what is not, and goes on after a pause', () => {
  const { result, recognition } = listen();
  act(() => recognition.say('call the har', false));
  expect(result.current.interimText).toBe('call the har');
  act(() => recognition.say('call the harbour', true));
  expect(onFinal).toHaveBeenCalledWith('call the harbour');
  act(() => recognition.onend?.());
  // Once at the beginning and once after the pause.
  expect(recognition.start).toHaveBeenCalledTimes(2);
  act(() => result.current.end(true));
  // This end was asked for, so the count of starts must stay at two.
  act(() => recognition.onend?.());
  expect([recognition.start.mock.calls.length, result.current.isListening]).toEqual([2, false]);
});

test('where its service cannot be reached the next press records', () => {
  const { result, recognition } = listen();
  // Comes before any result, which is what makes the hook give up live recognition.
  act(() => recognition.onerror?.({ error: 'network' }));
  expect([result.current.isSupported, result.current.isListening]).toEqual([false, false]);
  expect(onError).not.toHaveBeenCalled();
});

test('a blocked microphone is told', () => {
  const { recognition } = listen();
  act(() => recognition.onerror?.({ error: 'not-allowed' }));
  expect(onError).toHaveBeenCalledWith(expect.stringContaining('Microphone access was blocked'));
});
