import { useState } from 'react';
import { cn } from './cn';

/** Side in rem and period of the pulse in seconds. */
const DOT_SPINNERS = { sm: [1.4, 0.8], md: [2.8, 0.9], lg: [4.2, 1] } as const;

/** Eight dots in a ring that fills its square, in the colour of the text around it. `period` is a CSS time. */
export function Dots({ className, period = '1s' }: { className?: string; period?: string }) {
  return (
    <span className={cn('relative shrink-0', className)} role="img" aria-label="Working">
      {[0, 1, 2, 3, 4, 5, 6, 7].map((n) => (
        <span key={n} className="absolute inset-0" style={{ rotate: `${n * 45}deg` }}>
          <span
            className="absolute top-0 left-2/5 size-1/5 animate-dot rounded-full bg-current"
            style={{
              animationDuration: `calc(${period} * 1.111)`,
              animationDelay: n === 0 ? undefined : `calc(${period} * ${(n - 8) / 8})`,
            }}
          />
        </span>
      ))}
    </span>
  );
}

/** The usual sign of waiting where nothing is known of the shape of what comes. */
export function DotSpinner({
  size = 'md',
  className,
}: {
  size?: keyof typeof DOT_SPINNERS;
  className?: string;
}) {
  const [id] = useState(() => Math.random().toString(36).slice(2, 11).padEnd(9, '0'));
  const name = `dot-spinner-${size}-${id}`;
  const [side, period] = DOT_SPINNERS[size];
  return (
    <span className={cn('flex items-center justify-center text-brand', name, className)}>
      <style>{`.${name} { --side: ${side}rem; --period: ${period}s }`}</style>
      <Dots className="size-(--side) drop-shadow-[0_0_3px_rgb(18_113_91/0.25)]" period="var(--period)" />
    </span>
  );
}

const SQUARE_SPINNERS = {
  brand: ['#0F5A4A', '#12715B', '#E8F5F1'],
  white: ['rgb(255 255 255 / 0.7)', '#FFFFFF', 'rgb(255 255 255 / 0.3)'],
} as const;

/** An eight-pointed star that turns; for the buttons of dialogs while they work. */
export function SquareSpinner({
  size = 16,
  color = 'brand',
  className,
}: {
  size?: number;
  color?: keyof typeof SQUARE_SPINNERS;
  className?: string;
}) {
  const [under, over, middle] = SQUARE_SPINNERS[color];
  const circle = Math.round(0.67 * size);
  return (
    <span
      className={cn(
        'relative inline-grid shrink-0 animate-[spin_1s_ease-in-out_infinite] place-items-center',
        className,
      )}
      style={{ width: size, height: size }}
      role="img"
      aria-label="Working"
    >
      <span className="absolute inset-0" style={{ backgroundColor: under }} />
      <span className="absolute inset-0 rotate-45" style={{ backgroundColor: over }} />
      <span
        className="relative rounded-full"
        style={{ width: circle, height: circle, backgroundColor: middle }}
      />
    </span>
  );
}
