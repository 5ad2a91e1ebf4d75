import { Tooltip as Kit } from 'radix-ui';
import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { TOOLTIP } from './floating';

/** What a tooltip says, with the key that does the same. */
export function TooltipText({ text, keys }: { text: ReactNode; keys?: string }) {
  return (
    <>
      {text}
      {keys && <kbd className="rounded-sm bg-white/16 px-1 font-sans text-2xs leading-4">{keys}</kbd>}
    </>
  );
}

interface TooltipProps {
  text: ReactNode;
  keys?: string;
  side?: ComponentProps<typeof Kit.Content>['side'];
  /** What it explains. A plain text needs none of this: every `title` is shown in the same way, see `Titles`. */
  children: ReactElement;
}

export function Tooltip({ text, keys, side = 'top', children }: TooltipProps) {
  return (
    <Kit.Provider delayDuration={400} disableHoverableContent>
      <Kit.Root>
        {/* An empty title keeps the browser from showing its own as well. */}
        <Kit.Trigger asChild title="">
          {children}
        </Kit.Trigger>
        <Kit.Portal>
          <Kit.Content side={side} sideOffset={6} collisionPadding={8} className={`z-tooltip ${TOOLTIP}`}>
            <TooltipText text={text} keys={keys} />
          </Kit.Content>
        </Kit.Portal>
      </Kit.Root>
    </Kit.Provider>
  );
}
