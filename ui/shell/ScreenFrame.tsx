import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { cn } from '../core/controls';
import { useOnlineStatus } from '../core/network';
import { Sidebar } from './Sidebar';
import { TopBar } from './TopBar';

interface ScreenFrameProps {
  children: ReactNode;
  /** For the white sheet: `scroll-bare` where the whole screen scrolls, `flex` where panes stand side by side. */
  className?: string;
}

/** Every full screen of a signed-in employee: top bar and navigation on the ground, the work on one white sheet. */
export function ScreenFrame({ children, className }: ScreenFrameProps) {
  const sheet = useRef<HTMLElement>(null);
  const isOnline = useOnlineStatus();
  useLayoutEffect(() => {
    // What led here went with the former screen: the keyboard goes on in the work, not at the top of the window.
    if (document.activeElement === document.body) sheet.current?.focus();
  }, []);
  return (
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
        className={cn(
          'min-w-0 overflow-hidden rounded-tl-lg border-t border-l border-line bg-surface outline-none',
          className,
        )}
      >
        {children}
      </main>
    </div>
  );
}
