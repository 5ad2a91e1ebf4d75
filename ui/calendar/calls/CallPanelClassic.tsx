/*
 * Draws a call as a card whose buttons follow the phase: decline and accept while it comes in,
 * hang up afterwards, and mute once it is active. A group with a roster appears as a grid of small
 * faces, any other call as one picture. The card keeps no state and reports presses through its
 * callbacks. CallManager spreads its whole call state into it, of which it takes the fields named
 * in its props.
 */
import { Mic, MicOff, Phone, PhoneOff } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from '../../core/controls';
import { type CallRosterEntry, type CallState, callStatusText } from './call';
import { CallBeside, CallPicture } from './pieces';

interface CallPanelClassicProps
  extends Pick<CallState, 'phase' | 'peerName' | 'peerImage' | 'muted' | 'elapsedSeconds'> {
  /**
   * These three may be left out; the defaults then make it a call with one person, with nobody
   * marked as speaking.
   */
  isGroup?: boolean;
  roster?: CallRosterEntry[];
  speakingIds?: number[];
  onAccept(): void;
  onDecline(): void;
  onHangUp(): void;
  onToggleMute(): void;
}

/**
 * Here one label serves as both tooltip and accessible name, since the buttons hold nothing but an
 * icon.
 */
const RoundButton = ({ label, className, ...rest }: ComponentProps<'button'> & { label: string }) => (
  <button
    type="button"
    title={label}
    aria-label={label}
    className={cn(
      'grid size-10 place-items-center rounded-full transition-colors [&>svg]:size-4.5',
      className,
    )}
    {...rest}
  />
);

const RED = 'bg-danger-ink text-white hover:bg-danger-pressed';

/**
 * There is room for one word under the picture, so ' Ann Marie Lee ' is trimmed, split at white
 * space and shown as 'Ann'. The full name stays in the tooltip.
 */
function Face({ name, image, status, isSpeaking }: CallRosterEntry & { isSpeaking: boolean }) {
  // Ringing is the one status that shows, as a faded picture and a note in the tooltip; people
  // with any other status look alike.
  const isRinging = status === 'ringing';
  return (
    <span className="w-13 text-center" title={isRinging ? `${name} (ringing…)` : name}>
      <CallPicture
        name={name}
        image={image}
        size={36}
        className={cn(
          'mx-auto w-9',
          isRinging && 'opacity-50',
          isSpeaking && 'outline-2 outline-offset-2 outline-brand',
        )}
      />
      <span className="mt-1.5 block truncate text-xs text-quiet">{name.trim().split(/\s+/)[0]}</span>
    </span>
  );
}

/** The call as a small card in the corner, for those who have chosen that. */
export function CallPanelClassic({
  phase,
  peerName,
  peerImage,
  muted,
  elapsedSeconds,
  isGroup = false,
  roster = [],
  speakingIds = [],
  onAccept,
  onDecline,
  onHangUp,
  onToggleMute,
}: CallPanelClassicProps) {
  // Below this line the phase is one of a call, so the status text and the buttons need no case
  // for idle.
  if (phase === 'idle') return null;
  // Picks both the dialog's accessible name and the pair of buttons, so that the two agree.
  const isIncoming = phase === 'incoming';
  return (
    <CallBeside
      role="dialog"
      aria-label={isIncoming ? 'Incoming call' : 'Ongoing call'}
      className={cn('rounded-xl p-5 text-center shadow-lg', isGroup ? 'w-85' : 'w-60')}
    >
      {isGroup && roster.length > 0 ? (
        <div className="scroll-bare flex max-h-50 flex-wrap justify-center gap-x-1.5 gap-y-3 p-1">
          {roster.map((entry) => (
            <Face key={entry.employeeId} {...entry} isSpeaking={speakingIds.includes(entry.employeeId)} />
          ))}
        </div>
      ) : (
        <CallPicture name={peerName} image={peerImage} isGroup={isGroup} size={64} className="mx-auto w-16" />
      )}
      <h2 className="mt-3 truncate text-base font-semibold">{peerName || 'Unknown'}</h2>
      <p className="text-sm text-quiet tabular-nums">{callStatusText(phase, elapsedSeconds)}</p>
      <div className="mt-4 flex justify-center gap-3">
        {isIncoming ? (
          <>
            <RoundButton label="Decline call" onClick={onDecline} className={RED}>
              <PhoneOff />
            </RoundButton>
            <RoundButton
              label="Accept call"
              onClick={onAccept}
              className="bg-brand text-white hover:bg-brand-pressed"
            >
              <Phone />
            </RoundButton>
          </>
        ) : (
          <>
            {phase === 'active' && (
              <RoundButton
                label={muted ? 'Unmute microphone' : 'Mute microphone'}
                onClick={onToggleMute}
                className={muted ? 'bg-ink text-white' : 'bg-ground text-quiet hover:bg-track hover:text-ink'}
              >
                {muted ? <MicOff /> : <Mic />}
              </RoundButton>
            )}
            <RoundButton label="End call" onClick={onHangUp} className={RED}>
              <PhoneOff />
            </RoundButton>
          </>
        )}
      </div>
    </CallBeside>
  );
}
