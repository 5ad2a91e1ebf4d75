import type { ReactNode } from 'react';
import { cn } from '../core/controls';
import { Sidebar } from './Sidebar';
import { TopBar } from './TopBar';

interface ScreenFrameProps {
  children: ReactNode;
  /** For the white sheet: `scroll-bare` where the whole screen scrolls, `flex` where panes stand side by side. */
  className?: string;
}

/** Every full screen of a signed-in employee: top bar and navigation on the ground, the work on one white sheet. */
export function ScreenFrame({ children, className }: ScreenFrameProps) {
  return (
    <div className="grid h-dvh grid-cols-[var(--spacing-rail)_minmax(0,1fr)] grid-rows-[var(--spacing-bar)_minmax(0,1fr)] overflow-hidden bg-ground">
      <TopBar />
      <Sidebar />
      <main
        className={cn(
          'min-w-0 overflow-hidden rounded-tl-lg border-t border-l border-line bg-surface',
          className,
        )}
      >
        {children}
      </main>
    </div>
  );
}
