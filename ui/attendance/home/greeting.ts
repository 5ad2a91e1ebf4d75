import { getActiveTimezone, getZonedDateParts } from '../../core/time';
import moon from './signs/moon.svg';
import sun from './signs/sun.svg';
import wave from './signs/wave.svg';

export interface Greeting {
  text: string;
  /** The sign in words that can be copied, and its picture. */
  sign: string;
  picture: string;
}

export function currentHourInZone(zone: string, now = Date.now()): number {
  try {
    return getZonedDateParts(now, zone).hour;
  } catch {
    return new Date(now).getHours();
  }
}

export function greetingAt(hour: number): Greeting {
  if (hour < 5) return { text: 'Working late', sign: '🌙', picture: moon };
  if (hour < 12) return { text: 'Good morning', sign: '☀️', picture: sun };
  if (hour < 17) return { text: 'Good afternoon', sign: '👋', picture: wave };
  return { text: 'Good evening', sign: '🌙', picture: moon };
}

/** By the employee's own clocks, on every screen. */
export const greetingNow = (now = Date.now()): Greeting =>
  greetingAt(currentHourInZone(getActiveTimezone(), now));

/** Empty for a name that begins with a blank or full stop. */
export const firstName = (name = ''): string => name.split(/[\s.]/, 1)[0] ?? '';
