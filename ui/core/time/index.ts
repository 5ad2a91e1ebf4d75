export { getActiveTimezone, getSystemTimezone, TIMEZONE_STORAGE_KEY } from './active-zone';
export {
  TimezoneContext,
  type TimezoneContextValue,
  TimezoneProvider,
  useTimezone,
} from './TimezoneProvider';
