import type { ReactNode } from 'react';
import { ErrorBoundary } from '../../../core/boundaries/ErrorBoundary';
import { SidePanel } from './SidePanel';
import { TabPanel } from './TabPanel';

interface PanelErrorBoundaryProps {
  /** What is open there: another one is shown anew. */
  of: unknown;
  title: string;
  text?: string;
  /** Of a panel that stands beside the chat. One that lies over it is left by the tabs. */
  onClose?(): void;
  children: ReactNode;
}

/** Stands around one panel of a chat: when that fails, it says so there, and the messages stay. */
export function PanelErrorBoundary({ of, title, text, onClose, children }: PanelErrorBoundaryProps) {
  const words = (
    <p role="alert" className="m-auto text-base text-quiet">
      {text ?? 'This panel could not be shown'}
    </p>
  );
  const fallback = onClose ? (
    <SidePanel title={title} onClose={onClose}>
      {words}
    </SidePanel>
  ) : (
    <TabPanel label={title}>{words}</TabPanel>
  );
  return (
    <ErrorBoundary resetOn={of} drawFallback={() => fallback}>
      {children}
    </ErrorBoundary>
  );
}
