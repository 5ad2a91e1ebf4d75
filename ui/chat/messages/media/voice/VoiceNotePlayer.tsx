import { type ReactNode, useEffect, useRef, useState } from 'react';
import { cn, Dots } from '../../../../core/controls';
import { PlayGlyph } from '../video/VideoFrame';
import { useRecording } from './use-recording';
import { clockOf, UNHEARD } from './waveform';

const RATES = [1, 1.5, 2];
/** The end is seen for so long before the note stands at its beginning again. */
const END_SHOWN = 100;

/** The note that is heard; another one takes its turn. */
let heard: HTMLAudioElement | undefined;

function hearAlone(audio: HTMLAudioElement): void {
  if (heard !== audio) heard?.pause();
  heard = audio;
}

interface VoiceNotePlayerProps {
  /** Key or address. */
  audioUrl: string;
  /** Loads it before somebody wants to hear it. */
  autoLoad?: boolean;
  /** What the message says; the recording itself knows better. */
  durationSeconds?: number;
}

/** A voice note with its waveform, in which one can go to any place. */
export function VoiceNotePlayer(props: VoiceNotePlayerProps) {
  // A note that was just sent gets another address once it is stored.
  return <Player key={props.audioUrl} {...props} />;
}

function Player({ audioUrl, autoLoad = false, durationSeconds = 0 }: VoiceNotePlayerProps) {
  const { recording, isLoading, load } = useRecording(audioUrl, autoLoad);
  const audio = useRef<HTMLAudioElement>(null);
  /** Pressed before there was anything to hear, it plays as soon as there is. */
  const [isAwaited, setAwaited] = useState(false);
  const [isPlaying, setPlaying] = useState(false);
  const [hasEnded, setEnded] = useState(false);
  const [rate, setRate] = useState(1);
  const [time, setTime] = useState(0);
  const [duration, setDuration] = useState(durationSeconds > 0 ? durationSeconds : 0);

  useEffect(() => {
    if (audio.current && recording) audio.current.playbackRate = rate;
  }, [recording, rate]);

  useEffect(() => {
    if (!isPlaying) return;
    let frame = requestAnimationFrame(function follow() {
      setTime(audio.current?.currentTime ?? 0);
      frame = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(frame);
  }, [isPlaying]);

  useEffect(() => {
    if (!hasEnded) return;
    const timer = setTimeout(() => {
      setEnded(false);
      setTime(0);
    }, END_SHOWN);
    return () => clearTimeout(timer);
  }, [hasEnded]);

  function press(): void {
    const element = audio.current;
    if (!element) {
      setAwaited(true);
      load();
    } else if (isPlaying) element.pause();
    else element.play().catch((error) => console.warn('[VoiceNote] Failed to play:', error));
  }
  function seek(to: number): void {
    setTime(to);
    if (audio.current) audio.current.currentTime = to;
  }

  const share = duration > 0 ? Math.min(time / duration, 1) : 0;
  return (
    <div className="mt-1.5 flex h-14 w-77.75 max-w-full items-center gap-2.5 rounded-lg border border-line pr-1 pl-2">
      {recording && (
        // biome-ignore lint/a11y/useMediaCaption: the message offers a transcript
        <audio
          ref={audio}
          src={recording.url}
          autoPlay={isAwaited}
          onPlay={({ currentTarget }) => {
            hearAlone(currentTarget);
            setPlaying(true);
          }}
          onPause={() => setPlaying(false)}
          onEnded={() => {
            setPlaying(false);
            setTime(duration);
            setEnded(true);
          }}
          onLoadedMetadata={({ currentTarget: { duration: own } }) => {
            if (Number.isFinite(own) && own > 0) setDuration(own);
          }}
        />
      )}
      <button
        type="button"
        aria-label={isPlaying ? 'Pause' : 'Play'}
        disabled={isLoading}
        onClick={press}
        className="grid size-8 shrink-0 place-items-center rounded-full bg-ground text-ink transition-colors hover:bg-selected"
      >
        {isLoading ? (
          <Dots className="size-4" />
        ) : isPlaying ? (
          <PauseGlyph />
        ) : (
          <PlayGlyph className="ml-px size-3.5" />
        )}
      </button>
      <div className="w-50 min-w-0 shrink">
        <Waveform bars={recording?.bars ?? UNHEARD} share={share} isHeard={recording !== null}>
          {recording && (
            <input
              type="range"
              aria-label="Position"
              min={0}
              max={duration}
              step={0.1}
              value={time}
              disabled={duration === 0}
              onChange={({ target }) => seek(target.valueAsNumber)}
              className="absolute inset-0 size-full cursor-pointer appearance-none opacity-0 [&::-webkit-slider-thumb]:h-5 [&::-webkit-slider-thumb]:w-px [&::-webkit-slider-thumb]:appearance-none"
            />
          )}
        </Waveform>
        <span className="block text-2xs text-faint tabular-nums">
          {clockOf(time)}/{clockOf(duration)}
        </span>
      </div>
      {recording && (
        <button
          type="button"
          aria-label="Speed"
          onClick={() => setRate(RATES[(RATES.indexOf(rate) + 1) % RATES.length] ?? 1)}
          className="h-7 w-10 shrink-0 rounded-md text-xs font-medium text-quiet transition-colors hover:bg-black/5 hover:text-ink"
        >
          {rate}x
        </button>
      )}
    </div>
  );
}

interface WaveformProps {
  bars: readonly number[];
  /** From 0 to 1. */
  share: number;
  isHeard: boolean;
  children: ReactNode;
}

function Waveform({ bars, share, isHeard, children }: WaveformProps) {
  const played = isHeard ? Math.floor(share * bars.length) : 0;
  return (
    <div className="relative flex h-5 items-center justify-between has-focus-visible:outline-2 has-focus-visible:outline-offset-2">
      {bars.map((height, bar) => (
        <i
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
          key={bar}
          className={cn('w-1 rounded-full', bar < played ? 'bg-brand' : 'bg-ink/20')}
          style={{ height }}
        />
      ))}
      {isHeard && (
        <b
          className="absolute top-1 size-3 -translate-x-1/2 rounded-full border-2 border-surface bg-brand shadow-sm"
          style={{ left: `${share * 100}%` }}
        />
      )}
      {children}
    </div>
  );
}

const PauseGlyph = () => (
  <svg viewBox="0 0 24 24" fill="currentColor" aria-hidden="true" className="size-3.5">
    <rect x="5" y="4" width="5" height="16" rx="1.5" />
    <rect x="14" y="4" width="5" height="16" rx="1.5" />
  </svg>
);
