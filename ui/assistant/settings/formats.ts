/** From here on a count is "1000.0k" when it is rounded. */
const MILLION = 999_950;

export function formatTokenCount(count: number): string {
  if (count >= MILLION) return `${(count / 1_000_000).toFixed(2)}M`;
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count);
}

export function formatUsd(amount: number): string {
  if (amount === 0) return '$0.00';
  return amount < 0.01 ? '< $0.01' : `$${amount.toFixed(2)}`;
}

/** As the computer writes it, in its own time zone. */
export const formatLogTime = (at: string): string =>
  new Date(at).toLocaleString(undefined, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });

/** "2.3k words"; a short text counts as a thousand. */
export function formatWordCount(text: string): string {
  const words = text.split(/\s+/).filter(Boolean).length;
  return `${Math.max(1, Math.round(words / 100) / 10)}k words`;
}
