/*
 * Lets two real stays find each other in one process, over a fake connection, an empty microphone
 * and a channel that delays each word. The fake connections never touch: each opens by the
 * descriptions it is given, so the outcome rests on signals reaching the right attempt in time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { joinDirectly } from './direct-voice';
import type { CallLine, VoiceEvents } from './voice';

/** Is connected once an offer has its answer. */
class Connection {
  connectionState = 'new';
  localDescription?: object;
  onicecandidate = (_: object) => {};
  onconnectionstatechange = () => {};
  #isAnswer = false;
  async setRemoteDescription({ type }: { type: string }) {
    this.#isAnswer = type === 'offer';
    if (!this.#isAnswer) this.#open();
  }
  async setLocalDescription() {
    const type = this.#isAnswer ? 'answer' : 'offer';
    this.localDescription = { toJSON: () => ({ type }) };
    // A null candidate means that all are found; `#connect` waits for it before it sends the
    // description.
    this.onicecandidate({ candidate: null });
    if (this.#isAnswer) this.#open();
  }
  #open() {
    this.connectionState = 'connected';
    this.onconnectionstatechange();
  }
  close() {
    this.connectionState = 'closed';
  }
  getStats = async () => new Map();
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('RTCPeerConnection', Connection);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [] }) } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([0, 1000, 2500])('two pages find each other where every word takes %d ms', async (delay) => {
  const ears = new Map<number, (message: never) => void>();
  const heard = vi.fn();
  const events = { onRemoteAudio: heard, onRemoteMuted() {}, onVolumeLevels() {}, onRemoteLeft() {} };
  const stays = [1, 2].map((uid) => {
    const line: CallLine = {
      say(_, message) {
        for (const [other, hear] of ears) if (other !== uid) setTimeout(() => hear(message as never), delay);
      },
      hear(_, hear, opened) {
        ears.set(uid, hear);
        opened();
        return () => ears.delete(uid);
      },
    };
    const grant = { app_id: '', channel: '', token: '', uid };
    return joinDirectly(grant, events as unknown as VoiceEvents, () => false, line);
  });
  // At 2500 ms an answer is back after 5000 ms, but the first offer may take only 4000 ms, so its
  // answer no longer matches the attempt and is dropped. The second offer may take 8000 ms and
  // succeeds.
  await vi.advanceTimersByTimeAsync(18_000);
  // Both pages share `heard`; the number 2 can come only from page 1, which offers.
  expect(heard.mock.calls.map(([uid]) => uid)).toContain(2);
  for (const stay of stays) await (await stay).leave();
});
