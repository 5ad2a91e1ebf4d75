/*
 * Keeps the display zone in React state and hands it to the screens through a context. Storage
 * holds the choice and the state mirrors it: the setters write both, while events from this or
 * another window cause both to be read again. Without a choice, a timer compares the machine's
 * zone with the one shown.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { listen } from '../events';
import { TIMEZONE_STORAGE_KEY } from '../storage/keys';
import { local } from '../storage/local';
import { AUTO, getActiveTimezone, getSystemTimezone } from './active-zone';
import { formatterFor } from './formatters';

export interface TimezoneContextValue {
  /** The zone in use by the screens. */
  timezone: string;
  /**
   * Read at each render. While a choice holds nothing polls it, so it is as old as the provider's
   * last render.
   */
  systemTimezone: string;
  /** The employee chose the zone; else it follows the machine's. */
  isManual: boolean;
  setTimezone(zone: string): void;
  resetToAuto(): void;
}

export const TimezoneContext = createContext<TimezoneContextValue | null>(null);

const POLL_INTERVAL = 30_000;

/**
 * Compares the raw text, quotes included, and does not ask whether the zone exists.
 */
function wasChosen(): boolean {
  const stored = local.get(TIMEZONE_STORAGE_KEY);
  return stored !== null && stored !== JSON.stringify(AUTO);
}

export function TimezoneProvider({ children }: { children: ReactNode }) {
  const [timezone, show] = useState(getActiveTimezone);
  const [isManual, setManual] = useState(wasChosen);
  const systemTimezone = getSystemTimezone();

  useEffect(() => {
    // The choice went with the session of the one who had made it, or another window has changed it.
    const lookAgain = () => {
      show(getActiveTimezone());
      setManual(wasChosen());
    };
    const end = listen('workspace:changed', lookAgain);
    // The browser raises `storage` only in the other windows, which is why the setters below
    // update the state themselves.
    window.addEventListener('storage', lookAgain);
    return () => {
      end();
      window.removeEventListener('storage', lookAgain);
    };
  }, []);

  // The timer is set anew whenever `timezone` changes, so that `follow` compares with the zone now
  // shown and not with an older one.
  useEffect(() => {
    if (isManual) return;
    const follow = () => {
      const now = getSystemTimezone();
      if (now === timezone) return;
      console.log('[TimezoneContext] System timezone changed:', timezone, '→', now);
      show(now);
    };
    const timer = setInterval(follow, POLL_INTERVAL);
    return () => clearInterval(timer);
  }, [isManual, timezone]);

  const value = useMemo<TimezoneContextValue>(
    () => ({
      timezone,
      systemTimezone,
      isManual,
      setTimezone(zone) {
        try {
          // Called only for its throw on an unknown zone. It comes before the writes, so a refused
          // zone leaves storage and state as they were.
          formatterFor(zone);
        } catch (error) {
          console.error('[TimezoneContext] Invalid timezone:', zone, error);
          return;
        }
        // Storage comes before the state: helpers that call `getActiveTimezone` during the next
        // render must already find the new zone.
        local.setJson(TIMEZONE_STORAGE_KEY, zone);
        show(zone);
        setManual(true);
      },
      resetToAuto() {
        local.setJson(TIMEZONE_STORAGE_KEY, AUTO);
        show(getSystemTimezone());
        setManual(false);
      },
    }),
    [timezone, systemTimezone, isManual],
  );
  return <TimezoneContext value={value}>{children}</TimezoneContext>;
}

/** The display zone of the screens; outside the provider the machine's, which then cannot be changed. */
export function useTimezone(): TimezoneContextValue {
  const provided = useContext(TimezoneContext);
  if (provided) return provided;
  const zone = getSystemTimezone();
  return {
    timezone: zone,
    systemTimezone: zone,
    isManual: false,
    setTimezone: () => {},
    resetToAuto: () => {},
  };
}
