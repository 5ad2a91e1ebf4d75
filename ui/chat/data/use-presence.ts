/*
 * Keeps one shared map of who is present in the company and reports the employee's own presence to
 * the server. The map is fed by the presence channel, window events, a snapshot at the start and a
 * poll every minute; each source goes through `change`. `usePresenceOfWindow` starts and ends that
 * work, and `usePresence` only reads the result, so the statuses stay as they are unless the
 * former runs somewhere in the window.
 */
import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import type { Id } from '../../../bridge';
import { workspaceStore } from '../../core/data/workspace';
import { desktop } from '../../core/desktop';
import { listen } from '../../core/events';
import { PUSHER_CHANNELS, useChannel } from '../../core/realtime';
import { PresenceAPI } from '../../core/request/presence';
import { useAuthContext } from '../../core/session';
import { nowIso } from '../../core/time';
import {
  active,
  joined,
  left,
  listed,
  type Member,
  type PresenceRow,
  type PresenceStatus,
  type Presences,
  withPresence,
} from './state/presence';

declare module '../../core/events' {
  interface WindowEvents {
    /** A colleague does something in a chat. */
    'presence:activity': { userId: Id; userName?: string; userAvatar?: string };
  }
}

const POLL_MS = 60_000;

/** All who ask share what is known. */
const presenceStore = workspaceStore(() => ({ known: new Map() as Presences }));

/**
 * `next` gets the map as it is at that moment, so updates that follow one another build on each
 * other instead of overwriting.
 */
const change = (next: (known: Presences) => Presences): void =>
  presenceStore.setState(({ known }) => ({ known: next(known) }));

/**
 * Loads the list and merges it into the map, with `canEnd` passed on to `listed` to judge rows.
 * Failures end here with a warning and leave the map alone, which is why callers can drop the
 * promise.
 */
async function takeList(canEnd: Parameters<typeof listed>[2], request = PresenceAPI.getPresence) {
  try {
    const { data } = await request();
    change((known) => listed(known, data as PresenceRow[], canEnd));
  } catch (error) {
    console.warn('[PRESENCE] The list could not be loaded:', error);
  }
}

const takeSnapshot = () => takeList((_, { status }) => status !== 'online');

const HEARD = {
  'pusher:subscription_succeeded'({ members = {} }: { members?: Record<string, Member['info']> }) {
    // All members are folded into one store update, so readers are told once and not once per
    // member.
    change((known) => Object.entries(members).reduce((now, [id, info]) => joined(now, { id, info }), known));
    void takeSnapshot();
  },
  'pusher:member_added': (member: Member) => change((known) => joined(known, member, 'online')),
  'pusher:member_removed': (member: Member) => change((known) => left(known, member, nowIso())),
};

/** Follows the colleagues, and tells the server of the employee, until the returned operation ends it. */
function followPresence(me: number): () => void {
  let isLocked = false;
  // Unlike the snapshot, the poll's test rejects the employee's own row and rows without a
  // `last_seen_at`.
  const poll = () =>
    takeList(
      ({ employee_id, last_seen_at }) => employee_id !== me && Boolean(last_seen_at),
      PresenceAPI.getPresenceFresh,
    );
  void takeSnapshot();
  void PresenceAPI.goOnline();
  const timer = setInterval(poll, POLL_MS);
  const events = desktop()?.events;
  const ends = [
    () => clearInterval(timer),
    listen('presence:activity', ({ userId, userName, userAvatar }) =>
      change((known) => active(known, Number(userId), userName, userAvatar)),
    ),
    listen('pusher:employee_presence_updated', ({ employee_id, presence_status, last_seen_at }) => {
      const status = presence_status as PresenceStatus;
      change((known) =>
        withPresence(known, Number(employee_id), { status, lastSeen: last_seen_at ?? nowIso() }),
      );
      // Updates about colleagues stop here; what follows answers only the employee's own mark.
      if (Number(employee_id) !== me) return;
      PresenceAPI.noteMark(status);
      // Another window was closed or locked. The employee is here for as long as one of theirs is.
      const isHere = !isLocked && (status === 'offline' || document.hasFocus());
      // With the screen unlocked, an `offline` mark is answered even when this window lacks focus,
      // but any other mark than `online` only when it has focus. While the screen is locked
      // nothing is answered.
      if (status !== 'online' && isHere) void PresenceAPI.goOnline();
    }),
    listen('pusher:resumed', () => {
      void poll();
      if (!isLocked) void PresenceAPI.goOnline();
    }),
    events?.on('tracking:screenLock', () => {
      // Without this flag, the update that tells of the employee being away could be answered with
      // `goOnline` by a window that still has focus.
      isLocked = true;
      void PresenceAPI.goAway();
    }),
    events?.on('tracking:screenUnlock', () => {
      isLocked = false;
      void PresenceAPI.goOnline();
    }),
  ];
  window.addEventListener('pagehide', PresenceAPI.sendOfflineBeacon);
  return () => {
    window.removeEventListener('pagehide', PresenceAPI.sendOfflineBeacon);
    // Outside the desktop app the two screen listeners are undefined, hence the optional call.
    for (const end of ends) end?.();
  };
}

/** Follows the colleagues, and says that the employee is here. Each window does so once; see `PresenceRunner`. */
export function usePresenceOfWindow(): void {
  const { employee } = useAuthContext();
  const { id: me, company_id: company } = employee ?? {};
  useChannel(me && company ? PUSHER_CHANNELS.companyPresence(company) : null, HEARD);
  // Another employee or company ends the old timer and listeners before new ones start.
  useEffect(() => (me && company ? followPresence(me) : undefined), [me, company]);
}

/** Who of the company is here. */
export function usePresence() {
  const onlineUsers = useStore(presenceStore, ({ known }) => known);
  return useMemo(() => {
    // Keys are numbers, so '7' and 7 find the same entry. Someone not in the map counts as
    // offline.
    const getUserStatus = (id: Id): PresenceStatus => onlineUsers.get(Number(id))?.status ?? 'offline';
    return { onlineUsers, getUserStatus, isUserOnline: (id: Id) => getUserStatus(id) === 'online' };
  }, [onlineUsers]);
}
