/*
 * Shows what the assistant used on this device: three totals over spans of days, and below them a
 * table of the latest days. The days come from `useLog`, which reads them again when the logs
 * change, and `useNow` supplies the time against which the totals are reckoned. Both only feed the
 * render; nothing is written back from here.
 */
import { useNow } from '../../core/time';
import { listUsageDays, totalUsage, type UsageDay } from '../core/usage';
import { AssistantSettingsSection } from './AssistantSettingsSection';
import { formatTokenCount, formatUsd } from './formats';
import { useLog } from './use-log';

const SPANS = [
  ['Today', 1],
  ['Last 7 days', 7],
  ['Last 30 days', 30],
] as const;
/**
 * Counted in entries of the list, so a gap between two dates does not shorten the table.
 */
const DAYS_SHOWN = 7;

/**
 * Heading and cell come from the same pair, so moving a pair moves both. The names are React keys
 * as well and have to differ.
 */
const COLUMNS: readonly [name: string, value: (day: UsageDay) => string | number][] = [
  ['Requests', ({ requests }) => requests],
  ['Input', ({ inputTokens }) => formatTokenCount(inputTokens)],
  ['Cached', ({ cachedTokens }) => formatTokenCount(cachedTokens)],
  ['Output', ({ outputTokens }) => formatTokenCount(outputTokens)],
  ['Est. cost', ({ costUsd }) => formatUsd(costUsd)],
];

/**
 * Noon without a zone is read as local time. A bare "2025-03-04" would be read as midnight UTC and
 * shown as March 3 anywhere west of it.
 */
const dayName = (date: string): string =>
  new Date(`${date}T12:00`).toLocaleDateString(undefined, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
  });

/**
 * Tokens are input plus output: 1200 and 300 give "1.5k tokens". Cached tokens are not added here;
 * they have their own column in the table.
 */
function Total({ label, total }: { label: string; total: Omit<UsageDay, 'date'> }) {
  const { requests, inputTokens, outputTokens, costUsd } = total;
  return (
    <div className="min-w-0 px-4 py-3">
      <p className="text-xs text-faint">{label}</p>
      <p className="text-xl font-semibold">{formatUsd(costUsd)}</p>
      <p className="text-xs text-quiet">
        <span className="whitespace-nowrap">
          {requests} {requests === 1 ? 'request' : 'requests'} ·
        </span>{' '}
        <span className="whitespace-nowrap">{formatTokenCount(inputTokens + outputTokens)} tokens</span>
      </p>
    </div>
  );
}

function DayTable({ days }: { days: readonly UsageDay[] }) {
  return (
    <div className="mt-3 overflow-x-auto rounded-lg border border-line">
      <table className="w-full text-left text-sm whitespace-nowrap">
        <thead className="border-b border-line bg-sunken text-xs text-quiet">
          <tr>
            <th className="py-2 pr-3 pl-4 font-medium">Day</th>
            {COLUMNS.map(([name]) => (
              <th key={name} className="px-3 py-2 text-right font-medium last:pr-4">
                {name}
              </th>
            ))}
          </tr>
        </thead>
        <tbody className="divide-y divide-line">
          {days.map((day) => (
            <tr key={day.date}>
              <td className="py-2 pr-3 pl-4">{dayName(day.date)}</td>
              {COLUMNS.map(([name, value]) => (
                <td key={name} className="px-3 py-2 text-right tabular-nums last:pr-4">
                  {value(day)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

export function Usage() {
  // `listUsageDays` is passed as it is, because `useLog` subscribes anew whenever the function it
  // gets is another one, as an inline arrow would be on each render.
  const days = useLog(listUsageDays);
  // "Today" ends at midnight, also in a window that stays open.
  const now = new Date(useNow());
  // `slice` copies before `reverse` turns the copy round, so the array held in state keeps its
  // order. Of nine entries the table shows the ninth down to the third; with none it is left out
  // and the totals remain.
  return (
    <AssistantSettingsSection title="Usage (this device)">
      <div className="grid grid-cols-3 divide-x divide-line rounded-lg border border-line">
        {SPANS.map(([label, span]) => (
          <Total key={label} label={label} total={totalUsage(span, days, now)} />
        ))}
      </div>
      {days.length > 0 && <DayTable days={days.slice(-DAYS_SHOWN).reverse()} />}
      <p className="mt-2 text-xs text-faint">
        An estimate at list prices. What your company pays may be different.
      </p>
    </AssistantSettingsSection>
  );
}
