import { Tooltip } from '../../core/controls';
import { ringOf, type Share } from './shares';

const SIZE = 180;
const WIDTH = 13.5;
const RADIUS = 69.75;
const GAP = 8;
/** The round ends of a part, which its stroke has besides its length. */
const ENDS = (WIDTH / RADIUS) * (180 / Math.PI);

/** The shares as a ring, from the top clockwise. The least of them is still a dot. */
export function AttendanceDonut({ shares }: { shares: Share[] }) {
  return (
    <svg
      className="size-full"
      viewBox={`${-SIZE / 2} ${-SIZE / 2} ${SIZE} ${SIZE}`}
      fill="none"
      strokeLinecap="round"
      role="img"
      aria-label={shares.map(({ label, text }) => `${label} ${text}`).join(', ')}
    >
      <circle r={RADIUS} stroke="#F0F0F0" strokeWidth={WIDTH} />
      {ringOf(shares, GAP, ENDS).map(({ label, text, color, from, length }) => {
        const stroke = {
          r: RADIUS,
          pathLength: 360,
          strokeDasharray: `${length - ENDS} 360`,
          transform: `rotate(${from + ENDS / 2 - 90})`,
        };
        return (
          <Tooltip key={label} text={`${label}: ${text}`}>
            <g className="cursor-pointer">
              <circle {...stroke} stroke="#fff" strokeWidth={WIDTH + 2} />
              <circle {...stroke} stroke={color} strokeWidth={WIDTH} />
            </g>
          </Tooltip>
        );
      })}
    </svg>
  );
}
