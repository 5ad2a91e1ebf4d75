/*
 * Leads through a list of page elements, one card at a time. The list is taken once from
 * `findStops`, an index picks the current stop, and a layout effect gives that stop's element the
 * CSS anchor name. The bright frame and the card both take their position from that name, so a
 * change of the index moves the two together. Skip, Done and a close of the dialog all end in
 * `onEnd`.
 */
import { Dialog as Kit } from 'radix-ui';
import { useLayoutEffect, useRef, useState } from 'react';
import { Button } from '../../core/controls';
import { useLayer } from '../../core/window/layers';
import { findStops } from './steps';

const ANCHOR = '--walkthrough';

/** Points at one thing after the other, and dims the rest of the window. */
export function WalkthroughOverlay({ onEnd }: { onEnd(): void }) {
  // React calls `findStops` itself for the first render, so the stops and their count hold still
  // while the tour is open.
  const [stops] = useState(findStops);
  const [at, setAt] = useState(0);
  const next = useRef<HTMLButtonElement>(null);
  const stop = stops[at];
  const target = stop?.target;
  const isLast = at === stops.length - 1;
  useLayer(true, onEnd);

  // Runs before the browser paints, so the card does not appear without its anchor. On a change of
  // stop the cleanup takes the name off the old element before the new one gets it, which leaves a
  // single element to point at.
  useLayoutEffect(() => {
    if (!target) return;
    target.scrollIntoView({ block: 'nearest' });
    target.style.setProperty('anchor-name', ANCHOR);
    return () => {
      target.style.removeProperty('anchor-name');
    };
  }, [target]);

  if (!stop) return null;
  return (
    <Kit.Root open onOpenChange={onEnd}>
      <Kit.Portal>
        <div
          className="fixed z-dialog rounded-lg shadow-[0_0_0_200vmax_rgb(0_0_0/0.5)]"
          style={{ positionAnchor: ANCHOR, inset: 'calc(anchor(inside) - 6px)' }}
        />
        <Kit.Content
          className="fixed z-dialog m-4 w-80 animate-rise rounded-xl bg-surface p-5 shadow-lg outline-none"
          style={{
            positionAnchor: ANCHOR,
            positionArea: stop.side ?? 'bottom',
            positionTryFallbacks: 'flip-block',
          }}
          // The first to be focused would be the way out.
          onOpenAutoFocus={(event) => {
            event.preventDefault();
            next.current?.focus();
          }}
          onPointerDownOutside={(event) => event.preventDefault()}
        >
          <div aria-live="polite">
            <Kit.Title className="text-base font-semibold">{stop.title}</Kit.Title>
            <Kit.Description className="mt-1 text-sm text-quiet">{stop.text}</Kit.Description>
          </div>
          <div className="mt-4 flex items-center gap-2">
            <span className="flex-1 text-xs text-faint">
              {at + 1} of {stops.length}
            </span>
            {at > 0 && (
              <Button variant="quiet" size="sm" onClick={() => setAt(at - 1)}>
                Back
              </Button>
            )}
            {!isLast && (
              <Button variant="quiet" size="sm" onClick={onEnd}>
                Skip
              </Button>
            )}
            <Button ref={next} size="sm" onClick={isLast ? onEnd : () => setAt(at + 1)}>
              {isLast ? 'Done' : 'Next'}
            </Button>
          </div>
        </Kit.Content>
      </Kit.Portal>
    </Kit.Root>
  );
}
