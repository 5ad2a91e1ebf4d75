/** Times of day as people choose them, "7:15pm" for "19:15". */

export function toTimeLabel(clock: string): string {
  if (!clock) return '';
  const [hour = '0', minute = '00'] = clock.split(':');
  return `${Number(hour) % 12 || 12}:${minute}${Number(hour) < 12 ? 'am' : 'pm'}`;
}

export function timeLabelTo24h(label: string): string {
  const [, hour, minute, half] = /^(\d{1,2}):(\d\d)(am|pm)$/i.exec(label) ?? [];
  if (!half) return '00:00';
  const hours = (Number(hour) % 12) + (half.toLowerCase() === 'pm' ? 12 : 0);
  return `${String(hours).padStart(2, '0')}:${minute}`;
}

/** The quarters of a day, from "12:00am". */
export const quarterHourTimes = Array.from({ length: 96 }, (_, quarter) =>
  toTimeLabel(`${Math.floor(quarter / 4)}:${String((quarter % 4) * 15).padStart(2, '0')}`),
);

const MORNING = quarterHourTimes.indexOf('7:00am');
/** From the morning on: whoever writes "2:30" means no time of the night. */
export const timesOfDay = [...quarterHourTimes.slice(MORNING), ...quarterHourTimes.slice(0, MORNING)];

/** The forms in which people write a time: "14:00", "2:00pm", "2pm", and both with a blank. */
export function timeForms(label: string): string {
  const forms = [label, label.replace(':00', '')];
  const apart = forms.map((form) => form.replace(/(?=.m$)/, ' '));
  return [timeLabelTo24h(label), ...forms, ...apart].join(', ');
}

/**
 * What is typed, as `timeForms` has it: also a time with a point, or with nothing, as "9.30" and "930". One that is an hour so
 * far is no beginning of another: "2" means 2:00pm before "20:00".
 */
export const spellTime = (typed: string): string =>
  typed.replace(/^(\d\d?)\./, '$1:').replace(/^([1-9]|\d\d)$|^\d\d?(?=\d\d(?!\d))/, '$&:');
