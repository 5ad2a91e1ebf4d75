/** The planner takes the event's id from here once its events are loaded. */
const PENDING_EVENT = 'planner_pending_open_event_id';

/** Opens the planner on one event. */
export function openPlannerEvent(navigate: (to: string) => void, eventId: number): void {
  sessionStorage.setItem(PENDING_EVENT, String(eventId));
  navigate('/planner');
}
