import type { AttendanceOverviewStats } from '../state/records';

/** One of the four parts that a month's attendance is divided into. */
export interface Share {
  label: string;
  color: string;
  /** Such as "84%". */
  text: string;
  value: number;
}

/** The colours also tell the parts apart in the ring, where they have no words. */
const PARTS = [
  { label: 'Present', color: '#12715B', field: 'present_percentage' },
  { label: 'Break', color: '#3281F2', field: 'break_percentage' },
  { label: 'Late', color: '#0F282F', field: 'late_percentage' },
  { label: 'Absent', color: '#E6E6E6', field: 'absent_percentage' },
] as const;

export const sharesOf = (stats: AttendanceOverviewStats): Share[] =>
  PARTS.map(({ label, color, field }) => {
    const text = `${stats[field] || 0}%`;
    return { label, color, text, value: Number.parseFloat(text) || 0 };
  });

/** A share with its place in the ring, in degrees clockwise from the top. */
export interface RingPart extends Share {
  from: number;
  length: number;
}

/**
 * Divides a ring among the shares, with a gap between them. None gets less than `least` degrees, the size of a dot; the
 * others make room for it.
 */
export function ringOf(shares: Share[], gap: number, least: number): RingPart[] {
  // A part of nothing would still take its gap.
  const shown = shares.filter(({ value }) => value > 0);
  const room = 360 - gap * shown.length;
  const sum = (parts: Share[]) => parts.reduce((total, { value }) => total + value, 0);
  const dots = shown.filter(({ value }) => (value / sum(shown)) * room < least);
  const perUnit = (room - least * dots.length) / sum(shown.filter((share) => !dots.includes(share)));
  let at = gap / 2;
  return shown.map((share) => {
    const length = dots.includes(share) ? least : share.value * perUnit;
    const from = at;
    at += length + gap;
    return { ...share, from, length };
  });
}
