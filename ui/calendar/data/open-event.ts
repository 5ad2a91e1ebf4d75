import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { fire } from '../../core/events';

declare module '../../core/events' {
  interface WindowEvents {
    /** Has the planner open an event, where it is on the screen already. */
    'planner:open-event': { eventId: number };
  }
}

/** The planner takes the event's id from here once it has the event. */
const PENDING = 'planner_pending_open_event_id';

export const pendingEvent = {
  get: (): number => Number(sessionStorage.getItem(PENDING)) || 0,
  set: (id: number): void => sessionStorage.setItem(PENDING, String(id)),
  clear: (): void => sessionStorage.removeItem(PENDING),
};

forgetOnWorkspaceChange(pendingEvent.clear);

/** Opens the planner on one event. */
export function openPlannerEvent(navigate: (to: string) => void, eventId: number): void {
  pendingEvent.set(eventId);
  navigate('/planner');
  fire('planner:open-event', { eventId });
}
