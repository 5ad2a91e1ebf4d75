import type { ComponentProps } from 'react';
import { cn } from '../../../core/controls';

interface PanelFrameProps extends ComponentProps<'aside'> {
  /** Takes the place of the chat. */
  fullScreen?: boolean;
  /** Lies over another panel that stands there. */
  overlay?: boolean;
}

const BESIDE = [
  'max-[1359px]:transition-transform max-[1359px]:duration-slow max-[1359px]:starting:translate-x-full',
  'min-[1360px]:w-panel-wide min-[1360px]:border-l min-[1360px]:border-line',
];

/** What stands beside a chat. In a narrow window it slides over it. */
export const PanelFrame = ({ fullScreen, overlay, className, ...rest }: PanelFrameProps) => (
  <aside
    {...rest}
    className={cn(
      'absolute inset-0 z-panel flex flex-col bg-surface',
      !fullScreen && BESIDE,
      !fullScreen && (overlay ? 'min-[1360px]:left-auto' : 'min-[1360px]:relative min-[1360px]:shrink-0'),
      className,
    )}
  />
);
