/**
 * Writes instants as sortable text, in a named time zone or by this machine's own clock. The zoned
 * way takes its formatter from this map, which holds one for each zone used so far, and ends at
 * the local way whenever the date or the zone cannot be used.
 */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatFor(timeZone: string): Intl.DateTimeFormat {
  const known = formats.get(timeZone);
  if (known) return known;
  const made = new Intl.DateTimeFormat('en-US', {
    timeZone,
    calendar: 'gregory',
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
  });
  // The constructor throws for an unknown zone before this line, so such a zone is not kept and
  // warns again at the next call.
  formats.set(timeZone, made);
  return made;
}

/** The instant as a clock in the shift's time zone shows it, "YYYY-MM-DD HH:MM:SS"; without a known zone, this machine's. */
export function formatWallClock(date: Date | number | string, timeZone?: string | null): string {
  const instant = new Date(date);
  if (Number.isNaN(instant.getTime())) return formatLocal(new Date());
  if (!timeZone) return formatLocal(instant);
  let format: Intl.DateTimeFormat;
  try {
    format = formatFor(timeZone);
  } catch {
    console.warn(`[ShiftTime] Unknown time zone ${timeZone}, writing local time`);
    return formatLocal(instant);
  }
  // Parts are looked up by type, so the order and separators of en-US do not matter.
  const parts = Object.fromEntries(format.formatToParts(instant).map(({ type, value }) => [type, value]));
  return `${parts.year}-${parts.month}-${parts.day} ${parts.hour}:${parts.minute}:${parts.second}`;
}

/** The same as this machine's own clock shows it. */
export function formatLocal(date: Date | number | string): string {
  const instant = new Date(date);
  const two = (value: number) => String(value).padStart(2, '0');
  // Months count from 0: January gives 0 + 1, padded to "01".
  const day = [instant.getFullYear(), two(instant.getMonth() + 1), two(instant.getDate())].join('-');
  const time = [instant.getHours(), instant.getMinutes(), instant.getSeconds()].map(two).join(':');
  return `${day} ${time}`;
}
