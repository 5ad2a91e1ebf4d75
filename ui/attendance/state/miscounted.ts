import type { Miscounted } from '../../../bridge';
import { formatTimeOfDay } from '../../core/time';
import { toast } from '../../core/toast';

/** Tells the employee which hours the company counted wrongly while there was no connection. The notice stays until it is closed. */
export function tellMiscounted(spans: Miscounted[]): void {
  for (const { from, to, isBreak } of spans) {
    const [what, counted] = isBreak ? ['Break', 'work'] : ['Work', 'a break'];
    toast.warning(
      `${what} ${formatTimeOfDay(from)} – ${formatTimeOfDay(to)} counts as ${counted}`,
      'There was no connection. You can mention it in your daily summary.',
      { duration: Number.POSITIVE_INFINITY },
    );
  }
}
