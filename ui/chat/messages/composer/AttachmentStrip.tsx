/*
 * Shows what is attached to a draft as a row of small chips, and words the same attachments for
 * screen readers in a hidden log. The log stays mounted while nothing is attached, so that later
 * entries are additions to a region already there; the visible list comes and goes with its
 * content. Voice notes get a chip with a player, other types a square tile. Removing and retrying
 * go out through callbacks, and the new state comes back in `attachments`. Only whether a
 * recording is playing is kept here.
 */
import { CircleAlert, FileText, Film, type LucideIcon, Mic, Music, Pause, Play, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { cn, Dots } from '../../../core/controls';
import { useImageUrl } from '../../../core/images';
import { formatDuration } from '../../data/records/times';
import type { ComposerAttachment } from './drafts';

/**
 * Attachments beyond this are only counted: ten give eight chips and "+2". The hidden log still
 * names all ten.
 */
const SHOWN = 8;

interface ChipProps {
  attachment: ComposerAttachment;
  onRetry(attachment: ComposerAttachment): void;
}

function RetryButton({ attachment, onRetry, className }: ChipProps & { className?: string }) {
  return (
    <button
      type="button"
      title="Upload failed. Try again"
      aria-label={`Upload ${attachment.name} again`}
      onClick={() => onRetry(attachment)}
      className={cn('grid place-items-center text-danger', className)}
    >
      <CircleAlert className="size-4.5" />
    </button>
  );
}

/**
 * Draws nothing until `useImageUrl` has an address, which leaves the tile empty but at its full
 * size.
 */
function AttachmentThumbnail({ source, isUploading }: { source: string; isUploading: boolean }) {
  const url = useImageUrl(source);
  if (!url) return null;
  return (
    <img src={url} alt="Preview" className={cn('size-full object-cover', isUploading && 'opacity-40')} />
  );
}

/**
 * Pictures and voice notes have no entry: a picture shows itself in the tile, and a voice note has
 * a chip of its own.
 */
const ICONS: Record<string, LucideIcon> = { video: Film, audio: Music, file: FileText };

function FileChip({ attachment, onRetry }: ChipProps) {
  const { type, uploadStatus, previewUrl, keyPath } = attachment;
  // After a failure the whole tile becomes the retry button, in place of the picture or icon.
  if (uploadStatus === 'error')
    return <RetryButton attachment={attachment} onRetry={onRetry} className="size-full" />;
  const isUploading = uploadStatus === 'uploading';
  // The preview comes before the stored `keyPath`, so a picture can be seen while its upload is
  // still running.
  const picture = type === 'image' ? (previewUrl ?? keyPath) : undefined;
  const Icon = ICONS[type];
  return (
    <span className="relative grid size-full place-items-center overflow-hidden rounded-md text-quiet">
      {picture && <AttachmentThumbnail source={picture} isUploading={isUploading} />}
      {isUploading ? <Dots className="absolute size-5 text-brand" /> : Icon && <Icon className="size-4.5" />}
    </span>
  );
}

/** A recording that can be heard before it is sent. */
function VoiceNoteChip({ attachment, onRetry }: ChipProps) {
  const { previewUrl, uploadStatus, durationSeconds } = attachment;
  const audio = useRef<HTMLAudioElement>(null);
  // Set by the events of the audio element and not by the click, so the button is also right when
  // the recording ends by itself.
  const [isPlaying, setPlaying] = useState(false);
  useEffect(() => {
    // Held in a variable because React has already cleared the ref by the time this cleanup runs
    // on unmount; reading `audio.current` there would skip the pause.
    const element = audio.current;
    return () => element?.pause();
  }, []);
  // `play()` returns a promise that rejects when the source cannot be played or a pause interrupts
  // it. Catching that avoids an unhandled rejection and puts the play icon back.
  const toggle = () =>
    isPlaying ? audio.current?.pause() : void audio.current?.play().catch(() => setPlaying(false));
  const Icon = isPlaying ? Pause : Play;
  return (
    <span className="flex h-full items-center gap-2 pr-4 pl-1.5">
      {previewUrl ? (
        <button
          type="button"
          title={isPlaying ? 'Pause' : 'Play voice note'}
          aria-label={isPlaying ? 'Pause voice note' : 'Play voice note'}
          onClick={toggle}
          className="grid size-7 place-items-center rounded-full text-ink transition-colors hover:bg-black/5"
        >
          <Icon className="size-3.5 fill-current" />
        </button>
      ) : (
        <span className="grid size-7 place-items-center text-quiet">
          <Mic className="size-4" />
        </span>
      )}
      <span className={cn(uploadStatus === 'uploading' && 'opacity-40')}>
        <span className="block text-xs font-medium">Voice note</span>
        <span className="block text-2xs text-faint tabular-nums">{formatDuration(durationSeconds)}</span>
      </span>
      {uploadStatus === 'uploading' && <Dots className="size-4 text-brand" />}
      {uploadStatus === 'error' && <RetryButton attachment={attachment} onRetry={onRetry} />}
      {/* biome-ignore lint/a11y/useMediaCaption: nobody has written down what was just said */}
      <audio
        ref={audio}
        src={previewUrl}
        preload="metadata"
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEnded={() => setPlaying(false)}
      />
    </span>
  );
}

interface AttachmentStripProps extends Pick<ChipProps, 'onRetry'> {
  attachments: readonly ComposerAttachment[];
  onRemove(attachment: ComposerAttachment): void;
}

/**
 * Used for the log, the tooltip and the remove button alike, so a recording goes by the same words
 * in all three and its file name stays out of sight.
 */
const nameOf = ({ type, name }: ComposerAttachment) => (type === 'voice' ? 'Voice note' : name);

/**
 * Completes the sentence that `nameOf` begins, as in "permit.pdf could not be uploaded". A new
 * upload status needs its words here.
 */
const STATES = { uploading: 'is uploading', uploaded: 'is attached', error: 'could not be uploaded' };

/** What will be sent with the text. */
export const AttachmentStrip = (props: AttachmentStripProps) => (
  <>
    <div role="log" aria-label="Uploads" className="sr-only">
      {props.attachments.map((attachment) => (
        <p key={attachment.id}>{`${nameOf(attachment)} ${STATES[attachment.uploadStatus]}`}</p>
      ))}
    </div>
    {props.attachments.length > 0 && <Strip {...props} />}
  </>
);

function Strip({ attachments, onRemove, onRetry }: AttachmentStripProps) {
  return (
    <ul aria-label="Attachments" className="flex flex-wrap gap-2.5 px-3.5 pt-1">
      {attachments.slice(0, SHOWN).map((attachment) => {
        // With `id` as the key, a chip keeps its audio element and playing state when one before
        // it is removed.
        const { id, type, uploadStatus } = attachment;
        const Chip = type === 'voice' ? VoiceNoteChip : FileChip;
        return (
          <li
            key={id}
            title={nameOf(attachment)}
            className={cn(
              'relative h-10 rounded-md border',
              type !== 'voice' && 'w-10',
              uploadStatus === 'error' ? 'border-danger-line bg-danger-tint' : 'border-line bg-sunken',
            )}
          >
            <Chip attachment={attachment} onRetry={onRetry} />
            <button
              type="button"
              title="Remove"
              aria-label={`Remove ${nameOf(attachment)}`}
              onClick={() => onRemove(attachment)}
              className="absolute -top-1.5 -right-1.5 grid size-4.5 place-items-center rounded-full border border-edge bg-surface text-quiet transition-colors hover:border-ink hover:text-ink"
            >
              <X className="size-3" />
            </button>
          </li>
        );
      })}
      {attachments.length > SHOWN && (
        <li className="grid size-10 place-items-center rounded-md border border-line text-sm font-medium text-quiet">
          +{attachments.length - SHOWN}
        </li>
      )}
    </ul>
  );
}
