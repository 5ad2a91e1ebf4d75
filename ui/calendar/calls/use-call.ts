/*
 * Keeps one call engine for the life of the component and feeds it from outside: the session, the
 * other tabs, page events and the realtime channels. Events go into the engine, its store changes,
 * and the new state decides which channel is subscribed and whether this tab holds the lock that
 * keeps others from ringing. The engine speaks through the line, which looks up the current call's
 * channel at each use and so outlives a reconnect.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { listen } from '../../core/events';
import { getCachedGroupName } from '../../core/people';
import { PUSHER_CHANNELS, useChannel, usePusher } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { CallEngine } from './engine';
import { ChannelLine } from './line';
import { holdCall, isCallHeld, shareDeclined } from './other-tabs';
import type { CallAnswered, CallEnded, CallInitiated } from './records';

/** The one call of this window, joined to the signed-in employee and to the realtime connection. */
export function useCall(showsEnd: boolean) {
  const { employee, token } = useAuthContext();
  const { getChannel } = usePusher();
  const [line] = useState(() => new ChannelLine());
  const [engine] = useState(() => new CallEngine(line));
  const state = useStore(engine.state);
  const employeeId = employee?.id;

  useEffect(() => {
    engine.self = { employeeId, token };
    engine.showsEnd = showsEnd;
  }, [engine, employeeId, token, showsEnd]);

  // Another employee, or none: the call was not theirs.
  // biome-ignore lint/correctness/useExhaustiveDependencies: ends with the employee
  useEffect(() => () => engine.abandon(), [engine, employeeId]);

  useEffect(() => {
    const { tell, close } = shareDeclined((id) => engine.declined(id));
    engine.tellDeclined = tell;
    return close;
  }, [engine]);

  useEffect(() => listen('pusher:resumed', () => void engine.lookAgain()), [engine]);

  useEffect(() => {
    line.channelNow = () => {
      const { callId } = engine.state.getState();
      return callId ? getChannel(PUSHER_CHANNELS.call(callId)) : null;
    };
  }, [line, engine, getChannel]);

  useEffect(() => {
    const leave = () => engine.leavePage();
    window.addEventListener('pagehide', leave);
    return () => window.removeEventListener('pagehide', leave);
  }, [engine]);

  // 'incoming' is left out: a call that merely rings must not hold the lock, or the other tabs
  // would not ring. Going from 'outgoing' to 'active' leaves the value true, so the lock is held
  // without a gap.
  const isTakingPart = ['outgoing', 'connecting', 'active'].includes(state.phase);
  useEffect(() => (isTakingPart ? holdCall() : undefined), [isTakingPart]);

  async function ring(event: CallInitiated): Promise<void> {
    // What comes during a call of this tab may be that of the person who is called.
    if (!isTakingPart && (await isCallHeld())) return;
    await engine.ring(event, event.group_name ?? getCachedGroupName(event.chat_group_id));
  }

  const common = {
    'call.answered': (event: CallAnswered) => engine.answered(event),
    'call.ended': (event: CallEnded) => engine.ended(event),
  };
  useChannel(employeeId ? PUSHER_CHANNELS.userControl(employeeId) : null, {
    ...common,
    'call.initiated': (event: CallInitiated) => void ring(event),
  });
  // Joined only while taking part; a call that still rings hears of its answer or end over the
  // employee's own channel above. Each successful subscription, also after a reconnect, opens the
  // line again for its listeners.
  useChannel(isTakingPart && state.callId ? PUSHER_CHANNELS.call(state.callId) : null, {
    ...common,
    'pusher:subscription_succeeded': line.open,
    'client-voice': (message: object) => line.take('client-voice', message),
    'client-in-call': (message: object) => line.take('client-in-call', message),
  });
  return { engine, state };
}
