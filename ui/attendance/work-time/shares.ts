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
