import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Recording, secondsWithin } from './Recording';

const TICK_MS = 200;

/**
 * Records a voice note. What is running when its user leaves goes to `onLeave`, or is lost; the microphone is let go in
 * either case. A recording that reaches `mostBytes` goes no further, and keeps what was said.
 */
export function useRecorder(
  onLeave?: (file: File, seconds: number) => void,
  mostBytes = Number.POSITIVE_INFINITY,
) {
  const recording = useRef<Recording>(null);
  const [phase, setPhase] = useState<'idle' | 'recording' | 'paused' | 'full'>('idle');
  const [seconds, setSeconds] = useState(0);

  useEffect(() => {
    if (phase !== 'recording') return;
    const longest = secondsWithin(mostBytes);
    const timer = setInterval(() => {
      const length = recording.current?.seconds ?? 0;
      setSeconds(length);
      if (length < longest) return;
      recording.current?.pause();
      setPhase('full');
    }, TICK_MS);
    return () => clearInterval(timer);
  }, [phase, mostBytes]);

  /** Ends the recording, if there is one, and answers what it holds. */
  async function stop(): Promise<{ file: File; seconds: number } | null> {
    const ended = recording.current;
    recording.current = null;
    setPhase('idle');
    setSeconds(0);
    if (!ended) return null;
    const length = ended.seconds;
    return { file: await ended.stop(), seconds: length };
  }

  const isGone = useRef(false);
  const leave = useEffectEvent(async () => {
    const left = await stop();
    if (left) onLeave?.(left.file, left.seconds);
  });
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
      void leave();
    };
  }, []);

  return {
    phase,
    seconds,
    /** Fails with the browser's reason when there is no microphone to be had. */
    async start(): Promise<void> {
      const started = await Recording.start();
      if (isGone.current) return void started.stop();
      recording.current = started;
      setPhase('recording');
    },
    toggle(): void {
      if (phase === 'full') return;
      if (phase === 'recording') recording.current?.pause();
      else recording.current?.resume();
      setPhase(phase === 'recording' ? 'paused' : 'recording');
    },
    stop,
  };
}
