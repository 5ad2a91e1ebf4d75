import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';

interface TabPanelProps {
  label: string;
  children: ReactNode;
}

/** Lies over the messages, which stay as they are below it. */
export const TabPanel = ({ label, children }: TabPanelProps) => (
  <section aria-label={label} className="absolute inset-0 z-panel flex flex-col bg-surface">
    {children}
  </section>
);

/** What scrolls in it, in the columns of the messages. */
export const TabPage = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={cn('scroll-y min-h-0 flex-1 pt-5 pr-6 pb-8 pl-8 max-xl:pr-2 max-xl:pl-4', className)}>
    {children}
  </div>
);

interface NothingThereProps {
  icon: ReactNode;
  title: string;
  text: ReactNode;
}

/** What will stand in a panel. */
export const NothingThere = ({ icon, title, text }: NothingThereProps) => (
  <div className="grid min-h-0 flex-1 place-content-center justify-items-center p-8 text-center">
    <span className="grid size-20 place-items-center rounded-full bg-ground text-mute">{icon}</span>
    <h3 className="mt-4 text-lg font-semibold">{title}</h3>
    <p className="mt-1 max-w-72 text-sm text-balance text-quiet">{text}</p>
  </div>
);
