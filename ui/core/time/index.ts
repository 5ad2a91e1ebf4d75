export { TIMEZONE_STORAGE_KEY } from '../storage/keys';
export { getActiveTimezone, getSystemTimezone } from './active-zone';
export {
  CalendarDay,
  isSameDay,
  isTodayInZone,
  isYesterdayInZone,
  toDayKey,
  yearUnlessThisYear,
} from './calendar-day';
export {
  quarterHourTimes,
  spellTime,
  timeForms,
  timeLabelTo24h,
  timesOfDay,
  toTimeLabel,
} from './clock-labels';
export { isKnownZone } from './formatters';
export {
  formatDayDivider,
  formatMessageTime,
  formatTimeOfDay,
  isPlausibleTimestamp,
  normalizeServerTimestamp,
  nowIso,
  parseServerTimestamp,
} from './server-time';
export { steadyNow } from './steady';
export {
  TimezoneContext,
  type TimezoneContextValue,
  TimezoneProvider,
  useTimezone,
} from './TimezoneProvider';
export { useNow } from './use-now';
export {
  convertShiftTime,
  convertWallTime,
  formatClockTime,
  formatZonedWallTime,
  parseZonedWallTime,
  wallTimeAt,
} from './wall-time';
export { formatTimezoneLabel, getTimezoneOptions } from './zone-choices';
export {
  formatInZone,
  getTimezoneOffsetMinutes,
  getZonedDateParts,
  getZoneOffsetMinutesAt,
  type ZonedDateParts,
  zonedWallTimeToUtc,
} from './zoned';
