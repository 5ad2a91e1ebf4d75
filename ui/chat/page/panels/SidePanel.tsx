import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { cn, IconButton } from '../../../core/controls';

interface SidePanelProps {
  title: string;
  onClose(): void;
  /** Lies over another panel that stands there. */
  overlay?: boolean;
  children: ReactNode;
}

/** Stands beside the chat. In a narrow window it slides over it. */
export function SidePanel({ title, onClose, overlay = false, children }: SidePanelProps) {
  return (
    <aside
      aria-label={title}
      className={cn(
        'absolute inset-0 z-panel flex flex-col bg-surface max-[1359px]:transition-transform max-[1359px]:duration-slow max-[1359px]:starting:translate-x-full min-[1360px]:w-panel-wide min-[1360px]:border-l min-[1360px]:border-line',
        overlay ? 'min-[1360px]:left-auto' : 'min-[1360px]:static min-[1360px]:shrink-0',
      )}
    >
      <header className="flex h-head shrink-0 items-center justify-between border-b border-line pr-3 pl-5">
        <h2 className="text-base font-semibold">{title}</h2>
        <IconButton label="Close" onClick={onClose}>
          <X className="size-4.5" />
        </IconButton>
      </header>
      {children}
    </aside>
  );
}
