import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';

/** What stands between messages keeps to their columns, also where they stand beside something else. */
export const COLUMN = 'pr-6 pl-8 max-xl:pr-2 max-xl:pl-4 @max-[520px]:pr-3 @max-[520px]:pl-5';

/** Words in the middle of a line across the list. */
const Line = ({ className, children }: { className: string; children: ReactNode }) => (
  <div
    className={cn(
      COLUMN,
      // Whoever copies the messages around it means them alone.
      'flex items-center text-xs select-none font-medium before:h-px before:flex-1 after:h-px after:flex-1',
      className,
    )}
  >
    {children}
  </div>
);

export const NewMessagesLine = () => (
  <Line className="gap-3 py-2 text-brand before:bg-brand-line after:bg-brand-line">New Messages</Line>
);
