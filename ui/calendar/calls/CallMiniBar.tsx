/*
 * Draws a running call as a small bar: picture, name and duration, with buttons to mute, expand
 * and hang up. It holds no state; CallManager shows it while an active call is minimized, and each
 * press goes back through a callback.
 */
import { Maximize2, Mic, MicOff, PhoneOff } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from '../../core/controls';
import { formatCallDuration } from './call';
import { CallBeside, CallPicture } from './pieces';

interface CallMiniBarProps {
  /**
   * CallManager passes the group's name here when a group call has one.
   */
  peerName: string;
  peerImage?: string;
  muted: boolean;
  elapsedSeconds: number;
  isGroup: boolean;
  /**
   * True when anyone at all is heard; the bar outlines the one picture and does not tell who it
   * is.
   */
  speaking: boolean;
  onExpand(): void;
  onToggleMute(): void;
  onHangUp(): void;
}

/**
 * The label is for screen readers and the title for the tooltip, so the two may differ. Children
 * and handlers arrive through rest, while className is taken out to be merged with the round shape
 * instead of replacing it.
 */
const RoundButton = ({ label, className, ...rest }: ComponentProps<'button'> & { label: string }) => (
  <button
    type="button"
    aria-label={label}
    className={cn(
      'grid size-8 shrink-0 place-items-center rounded-full transition-colors [&>svg]:size-4',
      className,
    )}
    {...rest}
  />
);

const QUIET = 'text-quiet hover:bg-black/5 hover:text-ink';

/** A call that goes on while the employee works. */
export function CallMiniBar({
  peerName,
  peerImage,
  muted,
  elapsedSeconds,
  isGroup,
  speaking,
  onExpand,
  onToggleMute,
  onHangUp,
}: CallMiniBarProps) {
  // A status region is announced on each change by default. The duration changes all the time, so
  // aria-live is off to keep it from being read out again and again. The picture with the name and
  // the expand button both call onExpand.
  return (
    <CallBeside
      role="status"
      aria-live="off"
      data-call-beside=""
      aria-label={`Call with ${peerName} in progress`}
      className="flex h-12 items-center gap-0.5 rounded-full pr-2 pl-1.5 shadow-md"
    >
      <button
        type="button"
        title="Open call"
        aria-label="Open call panel"
        onClick={onExpand}
        className="mr-1.5 flex items-center gap-2.5 rounded-full pr-2 text-left"
      >
        <CallPicture
          name={peerName}
          image={peerImage}
          isGroup={isGroup}
          size={36}
          className={cn(speaking && 'outline-2 outline-offset-1 outline-brand')}
        />
        <span className="max-w-40">
          <span className="block truncate text-sm leading-4.5 font-medium">{peerName}</span>
          <span className="block text-xs text-faint tabular-nums">{formatCallDuration(elapsedSeconds)}</span>
        </span>
      </button>
      <RoundButton
        label={muted ? 'Unmute microphone' : 'Mute microphone'}
        title={muted ? 'Unmute' : 'Mute'}
        onClick={onToggleMute}
        className={muted ? 'bg-black/6 text-ink' : QUIET}
      >
        {muted ? <MicOff /> : <Mic />}
      </RoundButton>
      <RoundButton label="Expand call panel" title="Expand" onClick={onExpand} className={QUIET}>
        <Maximize2 />
      </RoundButton>
      <RoundButton
        label="End call"
        title="End call"
        onClick={onHangUp}
        className="ml-1.5 bg-danger-ink text-white hover:bg-danger-pressed"
      >
        <PhoneOff />
      </RoundButton>
    </CallBeside>
  );
}
