interface ProgressRingProps {
  /** From 0 to 1. */
  value: number;
  /** Pixels. */
  size?: number;
}

/** How much of something is done. The words beside it say the same. */
export function ProgressRing({ value, size = 16 }: ProgressRingProps) {
  const done = Math.min(1, Math.max(0, value || 0));
  const ring = { cx: size / 2, cy: size / 2, r: (size - 3) / 2, stroke: 'currentColor' };
  return (
    <svg className="shrink-0 -rotate-90" width={size} height={size} fill="none" strokeWidth="2" aria-hidden>
      <circle {...ring} className="text-track" />
      <circle
        {...ring}
        pathLength="1"
        strokeLinecap="round"
        strokeDasharray="1 1"
        strokeDashoffset={1 - done}
        className="text-brand [transition:stroke-dashoffset_var(--spring-ring)]"
        // A round end would show at 0 as well.
        opacity={done ? 1 : 0}
      />
    </svg>
  );
}
