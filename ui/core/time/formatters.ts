/** Fields of a date and time to write; the zone and the locale are the helpers' own. */
export type FormatOptions = Omit<Intl.DateTimeFormatOptions, 'timeZone'>;

const made = new Map<string, Intl.DateTimeFormat>();

/**
 * Making a formatter costs a hundred times as much as using it, and a list of messages uses thousands. Throws for a
 * zone that the zone database does not know.
 */
export function formatterFor(zone: string, options: FormatOptions = {}, locale = 'en-US') {
  const key = `${locale} ${zone} ${JSON.stringify(options)}`;
  let formatter = made.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(locale, { ...options, timeZone: zone });
    made.set(key, formatter);
  }
  return formatter;
}

export function isKnownZone(zone: unknown): zone is string {
  try {
    return typeof zone === 'string' && Boolean(formatterFor(zone));
  } catch {
    return false;
  }
}
