/*
 * Shows a running recording with its length and lets the employee pause it, drop it, add it to the
 * message or send it. Recording begins in an effect when the bar mounts; a start that fails ends
 * in a toast and onClose. The buttons that end a recording share finish, which stops the recorder,
 * closes the bar and only then hands over the file. The phase from useNoteRecorder decides the
 * wording, the colour of the dot and whether pausing is possible.
 */
import { Pause, Play, Trash2 } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { Button, cn, IconButton } from '../../../core/controls';
import { toast } from '../../../core/toast';
import { formatDuration } from '../../data/records/times';
import { SendButton } from './ComposerTools';
import { useNoteRecorder } from './use-note-recorder';

/** What the employee is told when the microphone cannot be had, by the browser's name for the reason. */
function tellWhy({ name, message }: Error): void {
  // The second name in each pair is the one older browsers used in place of the standard name. An
  // error with neither name nor message reads "Unknown: Could not access microphone."
  if (name === 'NotAllowedError' || name === 'PermissionDeniedError')
    toast.error(
      'Microphone blocked',
      'Click the 🔒 icon in the address bar → Site settings → Microphone → Allow, then refresh.',
    );
  else if (name === 'NotFoundError' || name === 'DevicesNotFoundError')
    toast.error('No microphone found', 'Please connect a microphone and try again.');
  else if (name === 'NotReadableError' || name === 'TrackStartError')
    toast.error('Microphone in use', 'Your microphone is being used by another app. Close it and try again.');
  else toast.error('Microphone error', `${name || 'Unknown'}: ${message || 'Could not access microphone.'}`);
}

/**
 * canAdd is asked at the click, before finish, so a refusal leaves the recording as it is.
 */
interface RecordingBarProps {
  /** Left out where nothing can be written to the recording. */
  onAdd?(file: File, seconds: number): void;
  onSend(file: File, seconds: number): void;
  /** The employee has gone elsewhere while it was running. */
  onLeave(file: File, seconds: number): void;
  /** Whether it may become a part of the message now. */
  canAdd(): boolean;
  /** There is no recording any more. */
  onClose(): void;
}

/** Records from the moment in which it shows, in the place of the text. */
export function RecordingBar({ onAdd, canAdd, onSend, onLeave, onClose }: RecordingBarProps) {
  const { phase, seconds, start, toggle, stop } = useNoteRecorder(onLeave);
  const isPaused = phase === 'paused';
  const state = {
    idle: 'Waiting for the microphone...',
    recording: 'Recording...',
    paused: 'Paused',
    full: 'Recording limit reached',
  }[phase];

  // An effect event sees the onClose of the latest render without being a dependency, so a new
  // callback from the parent does not start the recorder again.
  const begin = useEffectEvent(() =>
    start().catch((error) => {
      tellWhy(error);
      onClose();
    }),
  );
  // void drops the promise, because React takes what an effect returns for its cleanup function.
  useEffect(() => void begin(), []);

  // Without deliver the recording is thrown away. The cancel button therefore calls it through an
  // arrow function, or the click event would arrive as deliver.
  async function finish(deliver?: (file: File, seconds: number) => void): Promise<void> {
    const recorded = await stop();
    onClose();
    if (!recorded || !deliver) return;
    // A file of 0 bytes is reported instead of delivered; a cancelled one has already returned
    // above, without a message.
    if (recorded.file.size > 0) deliver(recorded.file, recorded.seconds);
    else toast.error('Recording failed', 'No audio was captured. Please try again.');
  }

  return (
    <>
      <div className="flex min-h-13 items-center gap-2.5 px-3.5 text-base xl:text-md">
        <span
          className={cn(
            'grid size-5 place-items-center rounded-full',
            phase === 'recording' ? 'bg-danger-tint' : 'bg-ground',
          )}
        >
          <span
            className={cn(
              'size-2.5 rounded-full',
              phase === 'recording' ? 'animate-skeleton bg-danger' : 'bg-mute',
            )}
          />
        </span>
        <span role="status">{state}</span>
        <time className="text-quiet tabular-nums">{formatDuration(seconds)}</time>
      </div>
      <div className="flex items-center gap-0.5 p-2">
        <IconButton label="Cancel recording" onClick={() => finish()}>
          <Trash2 className="size-4" />
        </IconButton>
        <IconButton label={isPaused ? 'Resume' : 'Pause'} disabled={phase === 'full'} onClick={toggle}>
          {isPaused ? (
            <Play className="size-3.5 fill-current" />
          ) : (
            <Pause className="size-3.5 fill-current" />
          )}
        </IconButton>
        <span className="flex-1" />
        {onAdd && (
          <Button
            variant="quiet"
            aria-label="Add voice note to message"
            title="Add to message (type text, then send)"
            onClick={() => canAdd() && finish(onAdd)}
            className="mr-1.5 px-2.5"
          >
            Add to message
          </Button>
        )}
        <SendButton label="Send recording" onClick={() => finish(onSend)} />
      </div>
    </>
  );
}
