/*
 * Covers the window with a call and lays it out by phase: a header with duration and controls, the
 * other people in the middle, and the employee's own picture in the corner. CallScreen hands its
 * full props to the parts, and each picks what it needs and decides from the phase what to draw.
 * Nothing here changes the call; presses and the layer's handler go to the callbacks, and the next
 * phase comes back in as props.
 */
import { Mic, MicOff, Minimize2, Phone, PhoneOff, Users } from 'lucide-react';
import { Dialog as Kit } from 'radix-ui';
import { type ComponentProps, type ReactNode, useEffect } from 'react';
import { Button, cn, focusPanel } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { useLayer } from '../../core/window/layers';
import { coverWindow } from '../../core/window/looking';
import { CallParticipantTile, SPEAKING } from './CallParticipantTile';
import { type CallState, callStatusText, countCall, describeCallEnd, formatCallDuration } from './call';
import { AnswerButtons, CallPicture, Ripples } from './pieces';

/**
 * Children are left out of the type because the button builds its own content from icon and label.
 */
interface CallToolbarButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  icon: ReactNode;
  label: string;
  danger?: boolean;
  active?: boolean;
}

/**
 * Further attributes are spread last, so a className passed in would replace the whole style
 * instead of adding to it.
 */
function CallToolbarButton({ icon, label, danger, active, ...rest }: CallToolbarButtonProps) {
  return (
    <button
      type="button"
      title={label}
      className={cn(
        'flex h-13 w-16.5 flex-col items-center justify-center gap-1 rounded-md text-2xs select-none transition-colors [&>svg]:size-5',
        danger ? 'text-danger-ink hover:bg-danger-tint' : 'text-quiet hover:bg-black/4 hover:text-ink',
        active && 'bg-black/6 font-medium text-ink',
      )}
      {...rest}
    >
      {icon}
      <span className="leading-3.5">{label}</span>
    </button>
  );
}

export interface CallScreenProps extends Omit<CallState, 'callId' | 'mutedIds'> {
  selfName?: string;
  selfImage?: string | null;
  onAccept(): void;
  onDecline(): void;
  onHangUp(): void;
  onToggleMute(): void;
  onDismissEnded(): void;
  onMinimize(): void;
  /**
   * CallManager leaves this out when the roster is empty, as there is then nobody to call again.
   */
  onRetry?(): void;
}

/** By the number of the others. */
const tileSize = (others: number) => (others <= 2 ? 168 : others <= 5 ? 132 : 104);

/**
 * A status that is not listed counts as 'joined' where the table is read, so a new kind of absence
 * has to be added here or its tile will say 'In call'. Someone who left gets a tile without a
 * label.
 */
const TILE_STATUSES: Record<string, 'ringing' | 'declined' | 'none'> = {
  ringing: 'ringing',
  rejected: 'declined',
  missed: 'declined',
  left: 'none',
};

function Others({ phase, isGroup, roster, speakingIds, peerName, peerImage }: CallScreenProps) {
  // The more people, the smaller the tiles: 2 others get 168 pixels, 3 to 5 get 132, and 6 or more
  // get 104.
  const size = tileSize(roster.length);
  // An ended group call falls through to the single picture below, as does a group whose roster is
  // still empty.
  if (isGroup && roster.length > 0 && phase !== 'ended')
    return (
      <div className="flex flex-wrap justify-center gap-x-12 gap-y-8">
        {roster.map(({ employeeId, name, image, status }) => (
          <CallParticipantTile
            key={employeeId}
            name={name}
            image={image}
            size={size}
            speaking={speakingIds.includes(employeeId)}
            status={TILE_STATUSES[status] ?? 'joined'}
          />
        ))}
      </div>
    );
  // One person is drawn at 200 pixels, a group at the tile size, which is 168 for an empty roster.
  // The speaking outline is kept for the single person, since one group picture could not tell who
  // is heard.
  return (
    <span className="relative" title={peerName}>
      {(phase === 'outgoing' || phase === 'connecting') && <Ripples to={1.5} />}
      <CallPicture
        name={peerName}
        image={peerImage}
        isGroup={isGroup}
        size={isGroup ? size : 200}
        className={cn(!isGroup && speakingIds.length > 0 && SPEAKING)}
      />
    </span>
  );
}

/**
 * 'Call again' needs two consents: the reason for the end must allow a retry, and the parent must
 * have given onRetry. Close is offered in either case.
 */
function Ending({ endReason, endedDurationSeconds, onRetry, onDismissEnded }: CallScreenProps) {
  const { title, detail, canRetry, tone } = describeCallEnd(endReason, endedDurationSeconds);
  return (
    <>
      <p className={cn('relative mt-1 text-base', tone === 'negative' ? 'text-danger-ink' : 'text-quiet')}>
        {title}
      </p>
      {detail && <p className="text-sm text-faint">{detail}</p>}
      <div className="mt-8 flex gap-2">
        {canRetry && onRetry && (
          <Button size="lg" onClick={onRetry}>
            <Phone />
            Call again
          </Button>
        )}
        <Button size="lg" variant="outline" onClick={onDismissEnded}>
          Close
        </Button>
      </div>
    </>
  );
}

/**
 * The default name feeds the picture alone; the caption says 'You' even when the real name is
 * known.
 */
function Self({ muted, selfName = 'You', selfImage }: CallScreenProps) {
  return (
    <div className="absolute right-6 bottom-6 flex w-30 flex-col items-center gap-2.5 rounded-lg border border-line bg-surface py-4 max-xl:right-4 max-xl:bottom-4">
      <span className="relative">
        <CallPicture name={selfName} image={selfImage} size={56} />
        {muted && (
          <span className="absolute -right-1 -bottom-1 grid size-5.5 place-items-center rounded-full border-2 border-surface bg-danger-ink text-white">
            <MicOff className="size-3" />
          </span>
        )}
      </span>
      <span className="text-xs text-quiet">{muted ? 'You · Muted' : 'You'}</span>
    </div>
  );
}

/**
 * Before and after the active phase dashes stand in place of the duration. Mute and minimize exist
 * while the call is active. Leave is missing for an incoming call, which has its own answer
 * buttons, and for an ended one, which has Close.
 */
function Header(props: CallScreenProps) {
  const { phase, elapsedSeconds, isGroup, muted, onToggleMute, onMinimize, onHangUp } = props;
  const isActive = phase === 'active';
  const { present, all } = countCall(props);
  return (
    <header data-call-bar="" className="flex h-16 shrink-0 items-center px-6 max-xl:px-4">
      {isActive ? (
        <span className="text-base font-semibold tabular-nums">{formatCallDuration(elapsedSeconds)}</span>
      ) : (
        <span className="text-base text-faint">--:--</span>
      )}
      {isGroup && (
        <>
          <span className="mx-4 h-4 w-px bg-line" />
          <span className="flex items-center gap-2 text-sm text-quiet" title="In the call">
            <Users className="size-4" />
            {present} of {all}
          </span>
        </>
      )}
      <span className="flex-1" />
      {isActive && (
        <>
          <CallToolbarButton
            icon={muted ? <MicOff /> : <Mic />}
            label={muted ? 'Unmute' : 'Mic'}
            active={muted}
            onClick={onToggleMute}
          />
          <CallToolbarButton icon={<Minimize2 />} label="Minimize" onClick={onMinimize} />
        </>
      )}
      {phase !== 'incoming' && phase !== 'ended' && (
        <CallToolbarButton icon={<PhoneOff />} label="Leave" danger onClick={onHangUp} />
      )}
    </header>
  );
}

/**
 * Names the dialog for screen readers in two phases; the others fall back to 'Call in progress'
 * where it is read.
 */
const LABELS = { incoming: 'Incoming call', ended: 'Call ended' } as Record<string, string>;

/** A call over the whole window. */
export function CallScreen(props: CallScreenProps) {
  const { phase, isGroup, groupName, peerName, elapsedSeconds, onMinimize, onDismissEnded } = props;
  const isOpen = phase !== 'idle';
  const isOnline = useOnlineStatus();
  // In the remaining phases the handler deliberately has no effect on the call: a ringing or
  // connecting one is neither declined nor hung up by it and needs a press on a button.
  useLayer(isOpen, () => {
    if (phase === 'active') onMinimize();
    if (phase === 'ended') onDismissEnded();
  });
  // Depends on isOpen and not on the phase, so the cover is taken once and held while the call
  // moves from ringing to active to ended. What coverWindow returns serves as the cleanup.
  useEffect(() => (isOpen ? coverWindow() : undefined), [isOpen]);
  // Open is controlled and has no change handler, so the dialog cannot close itself; it goes when
  // the phase does. Radix would point aria-labelledby at the title, which takes precedence over
  // aria-label, so it is cleared to let the phase's label be read.
  return (
    <Kit.Root open={isOpen}>
      <Kit.Portal>
        <Kit.Content
          aria-label={LABELS[phase] ?? 'Call in progress'}
          aria-labelledby={undefined}
          aria-describedby={undefined}
          // Anyone who was typing has not chosen a button.
          onOpenAutoFocus={focusPanel}
          className={cn(
            'fixed inset-0 z-call flex flex-col overflow-hidden bg-ground outline-none',
            // The notice that there is no network lies over the top of the window.
            !isOnline && 'pt-9',
          )}
        >
          <Header {...props} />
          <div className="relative min-h-0 flex-1 border-t border-line bg-surface">
            <div className="scroll-bare grid h-full place-items-center">
              <div className="flex flex-col items-center px-8 pt-8 pb-16 text-center">
                <Others {...props} />
                <Kit.Title className="relative mt-13 max-w-160 truncate text-2xl font-semibold">
                  {(isGroup && groupName) || peerName || 'Unknown'}
                </Kit.Title>
                {phase === 'ended' && <Ending {...props} />}
                {phase !== 'ended' && phase !== 'active' && (
                  <p className="relative mt-1 text-base text-quiet">
                    {callStatusText(phase, elapsedSeconds)}
                  </p>
                )}
                {phase === 'incoming' && (
                  <AnswerButtons onAccept={props.onAccept} onDecline={props.onDecline} className="mt-10" />
                )}
              </div>
            </div>
            {phase !== 'incoming' && phase !== 'ended' && <Self {...props} />}
          </div>
        </Kit.Content>
      </Kit.Portal>
    </Kit.Root>
  );
}
