/*
 * Lays out a page's content beside the attendance overview, which turns into a drawer when the
 * layout says that lists cover the content. One flag, set by the button and cleared by the
 * backdrop or the window layer, says whether the drawer is asked for. The content has an error
 * boundary of its own, so the overview and the header stay when it fails.
 */
import { Menu, X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { ScreenErrorBoundary } from '../core/boundaries';
import { cn, IconButton, Skeleton } from '../core/controls';
import { useLayout } from '../core/theme/use-layout';
import { useLayer } from '../core/window/layers';
import { useAttendance } from './state/use-attendance';
import { AttendanceOverview } from './work-time/AttendanceOverview';
import { Running } from './work-time/Running';

/**
 * Shared by the drawer and its button, so that both slide at the same pace. Visibility is part of
 * the transition, or the closing drawer would vanish before it has slid out.
 */
const SLIDES = 'z-drawer transition-[translate,visibility] duration-slow';

function Status() {
  const { currentSummary, loaded } = useAttendance();
  // Before the first load a missing summary says nothing yet; without this line the fallback below
  // would claim that nobody has checked in.
  if (!loaded) return <Skeleton className="h-5 w-44" />;
  return (
    <div className="flex items-center">
      <Running status={currentSummary?.current_status ?? 'Not Checked In'} />
    </div>
  );
}

/** A screen with the attendance at its left. In a narrow window the attendance slides in over the content. */
export function AttendanceScreen({ children }: { children: ReactNode }) {
  const { listsCover } = useLayout();
  const [isAskedFor, setAskedFor] = useState(false);
  // Derived from both, so a widened window has no open drawer, while the flag keeps its value for
  // when the window narrows again.
  const isOpen = listsCover && isAskedFor;
  const close = () => setAskedFor(false);
  useLayer(isOpen, close);

  return (
    <div className="relative flex h-full">
      {isOpen && (
        <div
          className="fixed inset-0 z-drawer bg-black/50 transition-opacity duration-slow starting:opacity-0"
          onClick={close}
          aria-hidden
        />
      )}
      <AttendanceOverview
        className={cn(
          listsCover && [SLIDES, 'absolute inset-y-0 left-0'],
          listsCover && !isOpen && 'invisible -translate-x-full',
        )}
      />
      <div className="flex min-w-0 flex-1 flex-col">
        {listsCover && (
          <div className="flex h-head shrink-0 items-center gap-2 px-2">
            <IconButton
              label={isOpen ? 'Hide attendance' : 'Show attendance'}
              className={cn(SLIDES, 'bg-surface hover:bg-hover', isOpen && 'translate-x-panel')}
              onClick={() => setAskedFor(!isOpen)}
            >
              {isOpen ? <X /> : <Menu />}
            </IconButton>
            <Status />
          </div>
        )}
        {/* Whatever happens in there, the employee can still check in and out. */}
        <ScreenErrorBoundary>{children}</ScreenErrorBoundary>
      </div>
    </div>
  );
}
