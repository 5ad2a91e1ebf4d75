import { arc, type PieArcDatum, pie } from 'd3-shape';
import { Tooltip } from '../../core/controls';
import type { Share } from './shares';

const RADIUS = 90;
const INNER = RADIUS * 0.7;
const OUTER = RADIUS * 0.85;
const GAP = (8 * Math.PI) / 180;

const layOut = pie<Share>()
  .sort(null)
  .padAngle(GAP)
  .value(({ value }) => value);

const slice = arc<PieArcDatum<Share>>()
  .innerRadius(INNER)
  .outerRadius(OUTER)
  .cornerRadius(12)
  // Measured in the middle of the ring.
  .padRadius((INNER + OUTER) / 2);

/** The shares as a ring, from the top clockwise. */
export function AttendanceDonut({ shares }: { shares: Share[] }) {
  // A part of nothing would still take its gap.
  const slices = layOut(shares.filter(({ value }) => value > 0));
  return (
    <svg
      className="size-full"
      viewBox={`${-RADIUS} ${-RADIUS} ${2 * RADIUS} ${2 * RADIUS}`}
      role="img"
      aria-label={shares.map(({ label, text }) => `${label} ${text}`).join(', ')}
    >
      <circle r={(INNER + OUTER) / 2} fill="none" stroke="#F0F0F0" strokeWidth={OUTER - INNER} />
      {slices.map((part) => (
        <Tooltip key={part.data.label} text={`${part.data.label}: ${part.data.text}`}>
          <path
            d={slice(part) ?? undefined}
            fill={part.data.color}
            stroke="#fff"
            className="cursor-pointer"
          />
        </Tooltip>
      ))}
    </svg>
  );
}
