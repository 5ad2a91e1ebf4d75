import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../../core/events';
import { imageCache } from '../../../../core/images';
import { transcribe } from '../../item/transcribe';
import { VoiceNotePlayer } from './VoiceNotePlayer';
import { barsOf, clockOf } from './waveform';

const NOTE = 'https://files.test/note.webm';
const SETTINGS = { type: 'do', key: 'key', secret: 'water', bucket: 'files', region: 'fra1', endpoint: '' };
const fetched = vi.fn<() => Promise<Response>>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  imageCache.setStorageSettings(SETTINGS);
  for (const level of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  fire('workspace:changed');
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  fetched.mockReset();
});

const player = () => document.querySelector('audio');

test('a note that is played before it is there plays once it is, also after a first failure', async () => {
  fetched.mockResolvedValueOnce(new Response('', { status: 403 }));
  fetched.mockImplementation(async () => new Response('sound'));
  render(<VoiceNotePlayer audioUrl={NOTE} durationSeconds={65} />);
  expect(screen.getByText('00:00/01:05')).toBeTruthy();
  expect(fetched).not.toHaveBeenCalled();
  fireEvent.click(screen.getByLabelText('Play'));
  await vi.waitFor(() => expect(player()?.autoplay).toBe(true));
  expect(fetched).toHaveBeenCalledTimes(2);

  fireEvent.play(player() as HTMLAudioElement);
  fireEvent.click(screen.getByLabelText('Speed'));
  expect(player()?.playbackRate).toBe(1.5);
  fireEvent.change(screen.getByLabelText('Position'), { target: { value: '32' } });
  expect(screen.getByText('00:32/01:05')).toBeTruthy();
  // What was heard needs no second request to be written down.
  expect(await transcribe(NOTE)).toBe('Transcription requires the desktop app.');
  expect(fetched).toHaveBeenCalledTimes(2);
});

test('a note that fails twice can be tried again', async () => {
  fetched.mockImplementation(async () => new Response('', { status: 403 }));
  render(<VoiceNotePlayer audioUrl={NOTE} />);
  for (const requests of [2, 4]) {
    fireEvent.click(screen.getByLabelText('Play'));
    await vi.waitFor(() => expect(screen.getByLabelText<HTMLButtonElement>('Play').disabled).toBe(false));
    await act(async () => {});
    expect(fetched).toHaveBeenCalledTimes(requests);
  }
  expect(await transcribe(NOTE)).toBe('Could not load audio. Try playing the voice note first.');
});

test('the bars show how loud a recording is, the loudest part at full height', () => {
  const samples = Float32Array.from({ length: 3000 }, (_, at) => (at < 100 ? -0.5 : at < 200 ? 0.25 : 0));
  expect(barsOf(samples).slice(0, 3)).toEqual([20, 11, 2]);
  expect(barsOf(new Float32Array(7))).toEqual(Array(30).fill(2));
  expect([clockOf(65.9), clockOf(Number.POSITIVE_INFINITY), clockOf(6000)]).toEqual([
    '01:05',
    '00:00',
    '100:00',
  ]);
});
