import { useLocation } from 'react-router';
import { endBreak, useAttendance } from '../attendance';
import { Button } from '../core/controls';
import { attempt } from '../core/request';

/**
 * A break may begin by itself, and anyone who works on would miss the time in their day. So each screen shows it; Home has
 * the work time itself.
 */
export function BreakSign() {
  const { currentSummary, actionLoading } = useAttendance();
  const { pathname } = useLocation();
  const isShown = currentSummary?.current_status === 'On Break' && pathname !== '/';
  return (
    <div
      role="status"
      className="flex shrink-0 items-center text-sm"
      // Anyone who has come back to a half-written text goes on in it.
      onMouseDown={(event) => event.preventDefault()}
    >
      {isShown && (
        <>
          <span className="mr-2 size-2 rounded-full bg-break" />
          <span className="mr-3 max-lg:sr-only">On break</span>
          <Button
            size="sm"
            variant="outline"
            working={actionLoading}
            className="mr-2 rounded-full"
            onClick={() => attempt('End break failed', endBreak())}
          >
            Back to work
          </Button>
        </>
      )}
    </div>
  );
}
