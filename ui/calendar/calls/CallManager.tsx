import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { confirmDialog } from '../../core/controls';
import { desktop } from '../../core/desktop';
import { listen } from '../../core/events';
import { onDemand } from '../../core/on-demand';
import { useAuthContext } from '../../core/session';
import { afterComposing } from '../../core/window/after-typing';
import { askBeforeLeavingWorkspace } from '../../core/window/leaving';
import { holdTyping } from '../../core/window/typed-ahead';
import { requestStartCall, START_CALL_EVENT, tellCallPhase } from './in-call';
import { getCallUiChoice } from './screens';
import { useCall } from './use-call';
import { useRinging } from './use-ringing';

const CallScreen = onDemand(async () => (await import('./CallScreen')).CallScreen, { ahead: true });
const CallMiniBar = onDemand(async () => (await import('./CallMiniBar')).CallMiniBar, { ahead: true });
const CallPanelClassic = onDemand(async () => (await import('./CallPanelClassic')).CallPanelClassic);
const IncomingCallDialog = onDemand(async () => (await import('./IncomingCallDialog')).IncomingCallDialog, {
  ahead: true,
});

/** Calls, in the one window that has them: listens for them, starts them and shows them. */
export function CallManager() {
  const [choice] = useState(getCallUiChoice);
  const { engine, state } = useCall(choice === 'modern');
  const { employee, cachedProfileImageUrl } = useAuthContext();
  const [isMinimized, setMinimized] = useState(false);
  const { phase, peerName, peerImage, isGroup, groupName, roster, speakingIds } = state;

  const actions = {
    onAccept: () => void engine.acceptCall(),
    onDecline: () => engine.declineCall(),
    onHangUp: () => engine.hangUp(),
    onToggleMute: () => engine.toggleMute(),
    onDismissEnded: () => engine.dismissEnded(),
  };
  useRinging(state, engine);

  const isInCall = phase !== 'idle' && phase !== 'ended';
  useEffect(() => tellCallPhase(phase), [phase]);
  useEffect(() => () => tellCallPhase('idle'), []);

  useEffect(() => {
    if (!isInCall) return;
    return askBeforeLeavingWorkspace(() =>
      confirmDialog({
        title: 'Hang up and switch?',
        text: 'Your call belongs to this workspace and ends with the switch.',
        action: 'Hang up',
        danger: true,
      }),
    );
  }, [isInCall]);

  const start = useEffectEvent((request: Parameters<typeof engine.startCall>[0]) => {
    // The engine has said why.
    if (request?.calleeIds) engine.startCall(request).catch(() => {});
  });
  useEffect(() => listen(START_CALL_EVENT, (request) => start(request)), []);

  // Anyone who presses a notice wants to see what it leads to, and the call lies over it.
  const giveWay = useEffectEvent(() => {
    if (phase === 'active') setMinimized(true);
    if (phase === 'ended') engine.dismissEnded();
  });
  const { key } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is about the way to another place
  useEffect(() => void giveWay(), [key]);
  useEffect(() => listen('chat:deep-link', () => giveWay()), []);

  const isIdle = phase === 'idle';
  const [isShown, setShown] = useState(false);
  if (isIdle && isShown) setShown(false);
  // One that has ended before it could show would only cover the next words.
  useLayoutEffect(() => (isInCall ? afterComposing(() => setShown(true)) : undefined), [isInCall]);

  const isCovering = choice === 'modern' && isShown && !(phase === 'active' && isMinimized);
  // Nobody expects a call over the text that they are writing. Each screen of it holds the keys anew: a press on the one before
  // has let them go.
  useEffect(() => (isCovering ? holdTyping(phase === 'ended') : undefined), [isCovering, phase]);

  if (phase !== 'active' && isMinimized) setMinimized(false);

  if (!isShown) return null;
  const name = (isGroup && groupName) || peerName;
  if (choice === 'classic') return <CallPanelClassic {...state} {...actions} />;
  if (phase === 'incoming' && !desktop())
    return (
      <IncomingCallDialog
        callerName={peerName}
        callerImage={peerImage}
        isGroup={isGroup}
        groupName={groupName}
        {...actions}
      />
    );
  if (phase === 'active' && isMinimized)
    return (
      <CallMiniBar
        {...state}
        {...actions}
        peerName={name}
        speaking={speakingIds.length > 0}
        onExpand={() => setMinimized(false)}
      />
    );

  function callAgain(): void {
    engine.dismissEnded();
    requestStartCall({ calleeIds: roster.map(({ employeeId }) => employeeId), peerName: name, peerImage });
  }
  return (
    <CallScreen
      {...state}
      {...actions}
      selfName={employee?.name}
      selfImage={cachedProfileImageUrl}
      onMinimize={() => setMinimized(true)}
      onRetry={roster.length > 0 ? callAgain : undefined}
    />
  );
}
