/*
 * Records a voice note in a popover that hangs on a button given by the caller. Unlike a recorder
 * that starts on mounting, it waits in the idle phase until the middle button is pressed; the same
 * button then pauses and resumes. Deleting and saving both stop the recorder and close the panel,
 * and saving also passes the file on. The popover itself holds no state: the phase and the seconds
 * come from useNoteRecorder inside Recorder.
 */
import { Mic, Square, Trash2 } from 'lucide-react';
import type { CSSProperties, RefObject } from 'react';
import { alertDialog, cn, Popover, PopoverAnchor, PopoverContent } from '../../../core/controls';
import { useNoteRecorder } from './use-note-recorder';

/**
 * Only the middle of the cycle is given, so each circle starts from and returns to its own size
 * and opacity. The two variables are set on the circle's style, which lets one animation serve
 * circles that grow by different amounts.
 */
const PULSE = '@keyframes voice-pulse { 50% { scale: var(--grown); opacity: var(--faded); } }';

/** From the outside in: side, strength of the colour, and what the pulse makes of them. */
const CIRCLES = [
  { side: 120, colour: 'bg-brand/25', grown: 1.1, faded: 0.7, delay: 0.2 },
  { side: 100, colour: 'bg-brand/50', grown: 1.08, faded: 0.9, delay: 0.1 },
  { side: 80, colour: 'bg-brand', grown: 1.05, faded: 0.95, delay: 0 },
];

/** Hours, minutes and seconds, "01:02:05". */
const formatLength = (seconds: number): string =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':');

/**
 * Titles of the middle button by phase, each naming what a press will do. The one for full is also
 * shown as text, since the button is disabled then.
 */
const MIDDLE = {
  idle: 'Start recording',
  recording: 'Pause recording',
  paused: 'Resume recording',
  full: 'Recording limit reached',
};

interface PanelProps {
  onClose(): void;
  onSave(file: File, seconds: number): void;
  onLeave(file: File, seconds: number): void;
}

function Recorder({ onClose, onSave, onLeave }: PanelProps) {
  // The length is shown by formatLength, which rounds each part down: 3725 seconds give 1.03, 2.08
  // and 5, and so "01:02:05".
  const { phase, seconds, start, toggle, stop } = useNoteRecorder(onLeave);

  // A start that fails is answered with a dialog and leaves the panel open, so the employee can
  // allow the microphone and press again.
  async function press(): Promise<void> {
    // Every phase but idle goes to toggle; full does not get here, because the button is disabled
    // in it.
    if (phase !== 'idle') return toggle();
    await start().catch(({ name }: Error) =>
      alertDialog({
        title:
          name === 'NotAllowedError'
            ? 'Microphone access is blocked. Please click the lock icon (🔒) in the address bar → Site settings → Microphone → Allow, then try again.'
            : 'Could not access microphone. Please check your device and try again.',
      }),
    );
  }

  // The recorder is stopped before onClose, as the file comes from stop. If that yields nothing,
  // the panel closes and onSave is not called.
  async function save(): Promise<void> {
    const recorded = await stop();
    onClose();
    if (recorded) onSave(recorded.file, recorded.seconds);
  }

  const button = 'grid place-items-center rounded-full transition-colors disabled:text-mute';
  return (
    <>
      <style>{PULSE}</style>
      <span className="grid place-items-center *:col-start-1 *:row-start-1">
        {CIRCLES.map(({ side, colour, grown, faded, delay }) => (
          <span
            key={side}
            className={cn(
              'rounded-full',
              colour,
              phase === 'recording' && 'animate-[voice-pulse_1.5s_ease-in-out_infinite]',
            )}
            style={
              {
                width: side,
                height: side,
                animationDelay: `${delay}s`,
                '--grown': grown,
                '--faded': faded,
              } as CSSProperties
            }
          />
        ))}
        <Mic className="relative size-12 text-white" />
      </span>
      <time className="text-base font-medium tabular-nums">{formatLength(seconds)}</time>
      {phase === 'full' && (
        <p role="status" className="text-sm text-quiet">
          {MIDDLE.full}
        </p>
      )}
      <div className="flex items-center gap-4">
        <button
          type="button"
          title="Delete recording"
          onClick={() => void stop().then(onClose)}
          className={cn(button, 'size-10 bg-ground text-quiet hover:text-ink')}
        >
          <Trash2 className="size-4.5" />
        </button>
        <button
          type="button"
          title={MIDDLE[phase]}
          disabled={phase === 'full'}
          onClick={press}
          className={cn(
            button,
            'size-12',
            phase === 'recording' ? 'bg-danger text-white' : 'bg-track text-ink',
          )}
        >
          <Mic className="size-5" />
        </button>
        <button
          type="button"
          title="Save and send recording"
          disabled={phase === 'idle'}
          onClick={save}
          className={cn(button, 'size-10 bg-ground text-quiet hover:text-ink')}
        >
          <Square className="size-4 fill-current" />
        </button>
      </div>
    </>
  );
}

interface VoiceRecorderPopoverProps extends PanelProps {
  /** The button above which it stands. */
  triggerRef: RefObject<HTMLElement | null>;
}

/** Records beside the text, which stays in sight. */
export function VoiceRecorderPopover({ triggerRef, ...panel }: VoiceRecorderPopoverProps) {
  // open is constant, so the popover shows for as long as the parent renders it, and a change of
  // state that it reports is taken as a wish to close. The anchor is virtual because the button is
  // rendered elsewhere.
  return (
    <Popover open onOpenChange={panel.onClose}>
      <PopoverAnchor virtualRef={triggerRef as RefObject<HTMLElement>} />
      <PopoverContent
        side="top"
        align="end"
        sideOffset={10}
        aria-label="Voice recorder"
        className="grid h-64.25 w-71.25 content-evenly justify-items-center"
      >
        <Recorder {...panel} />
      </PopoverContent>
    </Popover>
  );
}
