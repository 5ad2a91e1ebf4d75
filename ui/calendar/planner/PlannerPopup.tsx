import type { ComponentProps } from 'react';
import { cn, PopoverContent, PopoverPointer } from '../../core/controls';

interface PlannerPopupProps extends ComponentProps<typeof PopoverContent> {
  /** The content brings its own padding. */
  raw?: boolean;
}

/** The speech bubble in which the planner opens its choosers, above the control that asks for one. */
export function PlannerPopup({ raw = false, className, children, ...rest }: PlannerPopupProps) {
  return (
    <PopoverContent
      side="top"
      sideOffset={0}
      {...rest}
      className={cn('overflow-visible rounded-sm p-[15px]', raw && 'p-0', className)}
    >
      {children}
      <PopoverPointer />
    </PopoverContent>
  );
}
