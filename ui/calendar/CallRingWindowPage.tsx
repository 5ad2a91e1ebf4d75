/*
 * Shows who is calling and passes the answer on to the desktop bridge. The call is described by
 * the query of the current route, and buttons and keys share one pair of callbacks, so both go
 * through the same guard. A failed hand-over is logged and opens the choice again.
 */
import { useState } from 'react';
import type { RingAction } from '../../bridge';
import { desktop } from '../core/desktop';
import { currentRoute } from '../core/window/navigation';
import { AnswerButtons, CallPicture, Ripples, useAnswerKeys } from './calls/pieces';

/**
 * A missing or non-numeric callId becomes 0, and an empty name becomes 'Unknown'.
 * '?callId=7&isGroup=1' gives id 7, 'Unknown', a null picture and a group call; any isGroup other
 * than '1' means a single caller.
 */
function readCall(search: string) {
  const query = new URLSearchParams(search);
  return {
    callId: Number(query.get('callId')) || 0,
    name: query.get('callerName') || 'Unknown',
    picture: query.get('callerImage'),
    isGroup: query.get('isGroup') === '1',
  };
}

/** Hands the employee's choice to the main window, once, unless that fails. */
function useAnswer(callId: number) {
  const [isAnswered, setAnswered] = useState(false);
  async function answer(action: RingAction): Promise<void> {
    // The keys stay bound after an answer, while the disabled state reaches just the buttons, so
    // this check is what stops a later key press.
    if (isAnswered) return;
    setAnswered(true);
    try {
      const sent = await desktop()?.app.ringAction(action, callId);
      // Without a bridge sent is undefined, which counts as a failure too and lands in the catch
      // below.
      if (!sent?.success) throw new Error(sent?.error);
    } catch (error) {
      console.error('[CALL] ring action failed:', error);
      setAnswered(false);
    }
  }
  const choices = { onAccept: () => void answer('accept'), onDecline: () => void answer('decline') };
  useAnswerKeys(choices);
  return { isAnswered, choices };
}

/** All of the small window in which an incoming call rings. It has no frame: its ground moves it. */
export function CallRingWindowPage() {
  const { callId, name, picture, isGroup } = readCall(currentRoute().search);
  const { isAnswered, choices } = useAnswer(callId);
  return (
    <main className="flex h-dvh flex-col items-center overflow-hidden border border-line bg-surface px-8 pt-20 pb-10 text-center [app-region:drag]">
      <div className="relative size-28 shrink-0">
        <Ripples to={1.9} />
        <CallPicture name={name} image={picture} isGroup={isGroup} size={112} className="animate-breathe" />
      </div>
      <h1 className="relative mt-13 line-clamp-3 px-1 text-xl font-semibold wrap-anywhere">{name}</h1>
      <p className="relative mt-1 text-base text-quiet">
        {isGroup ? 'Incoming group call' : 'Incoming audio call'}
      </p>
      <AnswerButtons {...choices} disabled={isAnswered} className="mt-auto [app-region:no-drag]" />
    </main>
  );
}
