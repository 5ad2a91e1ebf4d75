/*
 * Lets the employee pick a time zone or follow the system's. A choice is applied on the device
 * first and then sent to the company; if the sending fails, the choice stays and a note offers to
 * send it again.
 */
import { useState } from 'react';
import { FieldError, SearchSelect } from '../../core/controls';
import { changeProfile } from '../../core/session';
import { formatTimezoneLabel, getSystemTimezone, getTimezoneOptions, useTimezone } from '../../core/time';

const AUTO = 'auto';

/**
 * A function rather than a constant, so that the system's zone is read again whenever the label is
 * drawn.
 */
const automaticLabel = () => `Automatic: ${formatTimezoneLabel(getSystemTimezone())}`;

const choices = () => [
  { value: AUTO, label: automaticLabel() },
  ...getTimezoneOptions().map((zone) => ({ value: zone, label: formatTimezoneLabel(zone), words: zone })),
];

/** Holds for this device at once, and tells the company, which shows colleagues the employee's local time. */
export function TimezoneChoice() {
  const { timezone, isManual, setTimezone, resetToAuto } = useTimezone();
  const [isUntold, setUntold] = useState(false);

  async function tell(zone: string): Promise<void> {
    // The former note goes away at once, and comes back only if this attempt fails too.
    setUntold(false);
    await changeProfile({ timezone: zone }).catch(() => setUntold(true));
  }

  function choose(choice: string): void {
    if (choice === AUTO) resetToAuto();
    else setTimezone(choice);
    // The company is sent a real zone, never 'auto'. It is taken from the choice, because timezone
    // still holds the former value during this call.
    void tell(choice === AUTO ? getSystemTimezone() : choice);
  }

  return (
    <div className="max-w-100">
      <SearchSelect label="Time zone" value={isManual ? timezone : AUTO} onChange={choose} choices={choices}>
        {isManual ? formatTimezoneLabel(timezone) : automaticLabel()}
      </SearchSelect>
      {isUntold && (
        <FieldError>
          Times are shown in this zone, but your colleagues still see your former local time.{' '}
          <button type="button" onClick={() => tell(timezone)} className="font-medium underline">
            Try again
          </button>
        </FieldError>
      )}
    </div>
  );
}
