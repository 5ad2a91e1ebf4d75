import { Suspense, useLayoutEffect, useRef } from 'react';
import { Outlet, useLocation } from 'react-router';
import { ScreenErrorBoundary } from '../core/boundaries';
import { cn } from '../core/controls';
import { useOnlineStatus } from '../core/network';
import { useGoOn } from '../core/window/go-on';
import { ActivityProvider } from '../shell/activity/ActivityProvider';
import { Sidebar, screenName } from '../shell/Sidebar';
import { TopBar } from '../shell/TopBar';

/**
 * Top bar and navigation on the ground, the work on one white sheet. All of it stays while the screens change. A screen
 * draws what lies on the sheet: what is taller scrolls there, and one with panes of its own takes the height (`h-full`).
 */
export function Frame() {
  const sheet = useRef<HTMLElement>(null);
  const { pathname, search } = useLocation();
  useGoOn(pathname + search);
  const isOnline = useOnlineStatus();
  // biome-ignore lint/correctness/useExhaustiveDependencies: every screen begins at its top
  useLayoutEffect(() => {
    sheet.current?.scrollTo(0, 0);
    // What led here went with the former screen, or led to another one from which this is the way back: the keyboard goes on
    // in the work, not at the top of the window, and Enter does not lead away again.
    if (document.activeElement?.matches('body, [aria-label=Main] a:not([aria-current])'))
      sheet.current?.focus();
  }, [pathname]);
  return (
    <ActivityProvider>
      <div
        className={cn(
          'grid h-dvh grid-cols-[var(--spacing-rail)_minmax(0,1fr)] grid-rows-[var(--spacing-bar)_minmax(0,1fr)] overflow-hidden bg-ground',
          // The notice of a lost network lies on the top of the window, for as long as that takes.
          !isOnline && 'pt-9',
        )}
      >
        <TopBar />
        <Sidebar />
        <main
          ref={sheet}
          tabIndex={-1}
          // Said to anyone who comes here with the keyboard.
          aria-label={screenName(pathname)}
          className="scroll-bare col-start-2 row-start-2 min-w-0 border-t border-l border-line bg-surface outline-none"
        >
          <ScreenErrorBoundary>
            {/* Whatever a screen has to wait for, the frame stays. */}
            <Suspense>
              <Outlet />
            </Suspense>
          </ScreenErrorBoundary>
        </main>
        <SheetCorner />
      </div>
    </ActivityProvider>
  );
}

/**
 * The sheet's round corner lies on top of it. A scrolled area with a corner of its own has to be cut out of every picture,
 * which takes fifty times as long where there is no graphics card.
 */
const SheetCorner = () => (
  <span className="pointer-events-none z-sticky col-start-2 row-start-2 size-2 bg-[radial-gradient(circle_at_100%_100%,transparent_6.75px,var(--color-line)_7.25px_7.75px,var(--color-ground)_8.25px)]" />
);
