import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { transcribeAudio } from '../../../chat';
import { useRecorder } from '../../../core/media';
import { useLiveDictation } from './use-live-dictation';

const MAX_RECORDING_SECONDS = 180;
const COUNTDOWN_SECONDS = 30;
/** Less than this holds no word. */
const MIN_CLIP_BYTES = 1000;
const MIN_CLIP_MS = 500;

const FAILURES: Record<string, string> = {
  NotAllowedError: 'Microphone access was blocked. Enable it in your system settings to use voice.',
  SecurityError: 'Microphone access was blocked. Enable it in your system settings to use voice.',
  NotReadableError: 'Your microphone is in use by another app.',
  TrackStartError: 'Your microphone is in use by another app.',
  NotFoundError: 'No microphone found.',
  DevicesNotFoundError: 'No microphone found.',
};
const LIMIT_REACHED = 'Recording reached the 3-minute limit — transcribing what was captured.';

/** Speaks in the place of typing. What is said goes to `onText`: at once where the browser understands it, else recorded. */
export function useDictation(onText: (text: string) => void) {
  const { phase, seconds, start, stop } = useRecorder();
  const [state, setState] = useState<'idle' | 'waiting' | 'recording' | 'transcribing'>('idle');
  const [error, setError] = useState('');
  /** What was said while the line was bad. Nobody says three minutes again word by word. */
  const [left, setLeft] = useState<File>();
  const startedAt = useRef(0);
  /** Counts the recordings: one that was discarded while the microphone was awaited must not begin. */
  const attempt = useRef(0);

  const live = useLiveDictation({ onFinal: onText, onError: setError });

  async function record(): Promise<void> {
    if (live.isSupported) {
      setError('');
      return live.start();
    }
    const own = ++attempt.current;
    setError('');
    setLeft(undefined);
    setState('waiting');
    try {
      await start();
    } catch (reason) {
      if (own !== attempt.current) return;
      setState('idle');
      setError(FAILURES[(reason as Error).name] ?? "Couldn't start recording.");
      return;
    }
    if (own !== attempt.current) return void stop();
    startedAt.current = Date.now();
    setState('recording');
  }

  async function discard(): Promise<void> {
    if (live.isListening) return live.end(false);
    attempt.current++;
    setState('idle');
    await stop();
  }

  async function transcribe(file: File): Promise<void> {
    setState('transcribing');
    setLeft(undefined);
    try {
      const { transcript = '' } = await transcribeAudio(file, { language: 'en', fileName: file.name });
      setError(transcript.trim() ? '' : "I couldn't hear anything in that recording. Try again.");
      onText(transcript);
    } catch {
      setError("Couldn't transcribe that recording. Please try again or type your message.");
      setLeft(file);
    }
    setState('idle');
  }

  async function finish(note = ''): Promise<void> {
    if (live.isListening) return live.end(true);
    const length = Date.now() - startedAt.current;
    setError(note);
    setState('transcribing');
    const recorded = await stop();
    if (recorded && recorded.file.size >= MIN_CLIP_BYTES && length >= MIN_CLIP_MS)
      await transcribe(recorded.file);
    else setState('idle');
  }

  const isOver = phase === 'recording' && seconds >= MAX_RECORDING_SECONDS;
  const endAtLimit = useEffectEvent(() => finish(LIMIT_REACHED));
  useEffect(() => {
    if (isOver) void endAtLimit();
  }, [isOver]);

  const rest = Math.max(0, MAX_RECORDING_SECONDS - seconds);
  return {
    state: live.isListening ? ('dictating' as const) : state,
    /** What was said and may still be understood otherwise. */
    interimText: live.interimText,
    seconds,
    /** Only shortly before the end. */
    secondsLeft: rest <= COUNTDOWN_SECONDS ? rest : undefined,
    error,
    /** Transcribes the last recording again, where that has failed. */
    retry: left && (() => transcribe(left)),
    record,
    discard,
    finish,
  };
}
