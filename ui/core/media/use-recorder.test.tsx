import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useRecorder } from './use-recorder';

class Recorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
  mimeType = 'audio/mp4';
  constructor(readonly stream: object) {
    super();
  }
  start(): void {
    this.state = 'recording';
  }
  pause(): void {
    this.state = 'paused';
  }
  stop(): void {
    this.state = 'inactive';
    const data = new Blob(['sound']);
    queueMicrotask(() => {
      this.dispatchEvent(Object.assign(new Event('dataavailable'), { data }));
      this.dispatchEvent(new Event('stop'));
    });
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('MediaRecorder', Recorder);
  const stream = { getTracks: () => [], getAudioTracks: () => [] };
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => stream } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a recording goes no further than its largest size, and keeps what was said', async () => {
  const { result } = renderHook(() => useRecorder(undefined, 120_000));
  await act(() => result.current.start());
  const pass = (seconds: number) => act(() => vi.advanceTimersByTime(seconds * 1000));
  pass(8);
  expect(result.current).toMatchObject({ phase: 'recording', seconds: 8 });
  pass(10);
  expect(result.current).toMatchObject({ phase: 'full', seconds: 9 });
  act(() => result.current.toggle());
  expect(result.current.phase).toBe('full');
  const recorded = await act(() => result.current.stop());
  expect(recorded).toMatchObject({ seconds: 9, file: { size: 5 } });
});
