import type { Miscounted } from '../../../bridge';
import { formatTimeOfDay } from '../../core/time';
import { toast } from '../../core/toast';

/** Tells the employee which hours the company counted wrongly while there was no connection. The notice stays until it is closed. */
export function tellMiscounted(spans: Miscounted[]): void {
  for (const { from, to, isBreak, hasLeft } of spans) {
    const [what, counted] = isBreak ? [hasLeft ? 'Time off' : 'Break', 'work'] : ['Work', 'a break'];
    toast.warning(
      `${what} ${formatTimeOfDay(from)} – ${formatTimeOfDay(to)} counts as ${counted}`,
      hasLeft
        ? 'There was no connection when you checked out.'
        : 'There was no connection. You can mention it in your daily summary.',
      { duration: Number.POSITIVE_INFINITY },
    );
  }
}
