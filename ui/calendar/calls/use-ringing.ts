import { useEffect, useEffectEvent } from 'react';
import { desktop } from '../../core/desktop';
import { notificationService } from '../../core/notifications';
import type { CallState } from './call';

const ignore = () => {};

function stopRinging(): void {
  desktop()?.app.flashFrame(false).catch(ignore);
  desktop()?.app.closeRingWindow().catch(ignore);
}

interface Answers {
  acceptCall(): void;
  declineCall(): void;
}

/** While a call comes in it rings in a window of its own, in a notice of the system and on the taskbar. */
export function useRinging({ phase, callId, peerName, peerImage, isGroup }: CallState, answers: Answers) {
  const ringing = phase === 'incoming' ? callId : undefined;

  // Of the page that stood here before it was loaded again.
  useEffect(stopRinging, []);

  useEffect(() => {
    if (!ringing) return;
    const request = { callId: ringing, callerName: peerName, callerImage: peerImage, isGroup };
    desktop()?.app.showRingWindow(request).catch(ignore);
  }, [ringing, peerName, peerImage, isGroup]);

  const choose = useEffectEvent((action: string, id: unknown) => {
    // A window that was closed a moment ago may still speak of the call before.
    if (!ringing || (id && Number(id) !== ringing)) return;
    if (action === 'accept') answers.acceptCall();
    else answers.declineCall();
  });
  useEffect(() => desktop()?.app.onRingAction(({ action, callId }) => choose(action, callId)), []);

  const announce = useEffectEvent((id: number) =>
    notificationService.show({
      title: isGroup ? 'Incoming group call' : 'Incoming call',
      body: peerName || 'Someone is calling you',
      icon: peerImage,
      tag: `rivive-call-${id}`,
      osOnly: true,
      onClick: () => void desktop()?.app.flashFrame(false).catch(ignore),
    }),
  );
  useEffect(() => {
    if (!ringing) return;
    let takeBack = ignore;
    try {
      takeBack = announce(ringing);
    } catch (error) {
      console.error('[CALL] Could not show incoming-call notification:', String(error));
    }
    desktop()?.app.flashFrame(true).catch(ignore);
    return () => {
      takeBack();
      stopRinging();
    };
  }, [ringing]);
}
