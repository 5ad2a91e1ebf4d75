import { attempt } from '../../core/request';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard } from '../../core/toast';
import { endBreak } from './actions';
import { attendance } from './attendance';

/**
 * Tells of a break that nobody has taken by a press, on whichever screen the employee goes on working: the time would be missing
 * from their day. The notice stays until the break ends.
 */
export function tellAutomaticBreak(): void {
  const { dismiss } = raiseToast({
    ...DEFAULT_TOAST_OPTIONS,
    duration: Number.POSITIVE_INFINITY,
    description: (
      <ToastCard
        type="warning"
        title="You are on a break"
        description="It began by itself. Your work counts again once you are back."
        actionLabel="Back to work"
        onAction={() => void attempt('End break failed', endBreak())}
      />
    ),
  });
  const end = attendance.subscribe(({ currentSummary }) => {
    if (currentSummary?.current_status === 'On Break') return;
    end();
    dismiss();
  });
}
