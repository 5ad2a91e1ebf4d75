import { ChevronDown } from 'lucide-react';
import { type ReactNode, useId, useState } from 'react';
import { cn } from './cn';

interface DisclosureProps {
  label: ReactNode;
  /** Whether it is open for as long as the employee has neither opened nor closed it. */
  open?: boolean;
  /** Told when the employee opens or closes it. */
  onToggle?(open: boolean): void;
  /** For the button. */
  className?: string;
  children: ReactNode;
}

/** A heading that opens and closes what stands below it. */
export function Disclosure({ label, open = false, onToggle, className, children }: DisclosureProps) {
  const id = useId();
  const [chosen, setChosen] = useState<boolean>();
  const isOpen = chosen ?? open;
  return (
    <>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => {
          setChosen(!isOpen);
          onToggle?.(!isOpen);
        }}
        className={cn(
          'group ring-inside flex h-8 w-full items-center gap-1.5 rounded-md px-2 text-left text-xs font-medium text-faint transition-colors hover:text-ink',
          className,
        )}
      >
        <ChevronDown className="size-3 -rotate-90 transition-transform duration-slow group-aria-expanded:rotate-0" />
        {label}
      </button>
      <div
        id={id}
        inert={!isOpen}
        className={cn(
          'grid overflow-hidden transition-[grid-template-rows] duration-slow',
          isOpen ? 'grid-rows-[1fr]' : 'grid-rows-[0fr]',
        )}
      >
        <div className="min-h-0">{children}</div>
      </div>
    </>
  );
}
