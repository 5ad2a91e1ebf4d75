/*
 * Keeps a tally of the model's tokens, requests and estimated cost for each day, stored for one
 * employee at one company. Each recorded request is merged into the entry of its day, the list is
 * written back sorted and shortened, and then the change is announced. Totals are summed from the
 * same list. Days are text keys whose alphabetical order is also their order in time, and both
 * sorting and totals rely on that.
 */
import { assistantLogChanged } from './logs';
import { readScopedJson, writeScopedJson } from './storage';

const USAGE = 'rivive.gpt.usage.v1';
const MOST_DAYS = 90;

export interface UsageDay {
  /** YYYY-MM-DD on this machine's calendar. */
  date: string;
  requests: number;
  inputTokens: number;
  cachedTokens: number;
  outputTokens: number;
  costUsd: number;
}

/** US dollars for a million tokens. */
const MODEL_PRICES: readonly [model: string, input: number, cached: number, output: number][] = [
  ['gpt-5-nano', 0.05, 0.005, 0.4],
  ['gpt-5-mini', 0.25, 0.025, 2],
  ['gpt-5', 1.25, 0.125, 10],
];

export function estimateCostUsd(model: string, input: number, cached: number, output: number): number {
  // The first matching prefix wins, so 'gpt-5' has to stay last in the list, or it would also
  // catch the mini and nano models. An unknown model costs 0.
  const price = MODEL_PRICES.find(([name]) => model.startsWith(name));
  if (!price) return 0;
  const [, whole, known, written] = price;
  // Cached tokens are part of the input and are charged at their own price. For gpt-5-mini, 10,000
  // input with 4,000 cached and 1,000 output make (1500 + 100 + 2000) / 1,000,000 = 0.0036
  // dollars.
  return (Math.max(0, input - cached) * whole + cached * known + output * written) / 1_000_000;
}

const localDayKey = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

export const listUsageDays = (): UsageDay[] => readScopedJson<UsageDay[]>(USAGE, []);

/**
 * Turns negative numbers and whatever is not a number into 0, so one bad count cannot spoil the
 * stored sums.
 */
const count = (value: number): number => Math.max(0, Number(value) || 0);

export function recordUsage(
  model: string,
  usage: { input: number; cached: number; output: number },
  now = new Date(),
): void {
  const [input, output] = [count(usage.input), count(usage.output)];
  const cached = Math.min(count(usage.cached), input);
  if (input === 0 && output === 0) return;
  const date = localDayKey(now);
  const days = listUsageDays();
  const before = days.find((day) => day.date === date);
  const today: UsageDay = {
    date,
    requests: (before?.requests ?? 0) + 1,
    inputTokens: (before?.inputTokens ?? 0) + input,
    cachedTokens: (before?.cachedTokens ?? 0) + cached,
    outputTokens: (before?.outputTokens ?? 0) + output,
    costUsd: (before?.costUsd ?? 0) + estimateCostUsd(model, input, cached, output),
  };
  const all = [...days.filter((day) => day !== before), today].sort((a, b) => a.date.localeCompare(b.date));
  // Keeps the latest 90 days that have an entry, which may reach back further than 90 calendar
  // days.
  writeScopedJson(USAGE, all.slice(-MOST_DAYS));
  assistantLogChanged();
}

/** The sums of the last days, today included. */
export function totalUsage(days: number, list = listUsageDays(), now = new Date()): Omit<UsageDay, 'date'> {
  // `Date` carries a day below 1 into the month before: 7 days on 3 March give day -3, which is 25
  // February in a common year.
  const first = localDayKey(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days + 1));
  const total = { requests: 0, inputTokens: 0, cachedTokens: 0, outputTokens: 0, costUsd: 0 };
  for (const day of list.filter(({ date }) => date >= first))
    for (const key of Object.keys(total) as (keyof typeof total)[]) total[key] += day[key];
  return total;
}
