/** A day and a time of it in the display zone, each the empty text when there is none. */
export interface DayAndTime {
  day: string;
  /** "17:00". */
  clock: string;
}

/** Of "2026-03-12T17:00". */
export function dayAndTimeIn(text: string): DayAndTime {
  const [day = '', clock = ''] = text.split('T');
  return { day, clock };
}

/** The way back. A time without a day says nothing; without a time a start is the beginning of its day, an end the end. */
export const startText = ({ day, clock }: DayAndTime): string => day && `${day}T${clock || '00:00'}`;
export const endText = ({ day, clock }: DayAndTime): string => day && `${day}T${clock || '23:59'}`;
