import type { EventChannels } from '../../../bridge';
import { offDesktopEvent, onDesktopEvent } from '../desktop';

const UPDATE_EVENTS = [
  'update-checking',
  'update-available',
  'update-not-available',
  'update-downloading',
  'update-downloaded',
  'update-error',
  'update-successful',
] as const;

/** What the updater of the desktop process tells the window in front. */
export type UpdateReport = {
  [E in (typeof UPDATE_EVENTS)[number]]: { type: E; payload: EventChannels[E] };
}[(typeof UPDATE_EVENTS)[number]];

/** Listens to the updater and returns the operation that stops listening. */
export function onUpdateReport(take: (report: UpdateReport) => void): () => void {
  const ends = UPDATE_EVENTS.map((type) => {
    const heard = (_event: object, payload: unknown) => take({ type, payload } as UpdateReport);
    onDesktopEvent(type, heard);
    return () => offDesktopEvent(type, heard);
  });
  return () => {
    for (const end of ends) end();
  };
}
