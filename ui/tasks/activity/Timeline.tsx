import type { ReactNode } from 'react';
import { AvatarWithFallback } from '../../core/images';
import { formatInZone, getActiveTimezone, useNow } from '../../core/time';
import { relativeTimeAgo } from '../data/times';

export interface TimelineEntry {
  key: string;
  name: string;
  /** Key or address of the picture. */
  image?: string;
  /** Milliseconds; missing where no time is known. */
  at?: number;
  /** What was done, after the name. */
  deed: ReactNode;
}

/** Who did what and when, a line for each deed. */
export function Timeline({ entries }: { entries: readonly TimelineEntry[] }) {
  const now = useNow();
  return (
    <ol className="mt-4">
      {entries.map(({ key, name, image, at, deed }) => (
        <li key={key} className="group relative flex gap-3 pb-3.5 text-sm text-quiet">
          <span className="absolute top-6 bottom-1 left-2.25 w-px bg-line group-last:hidden" />
          <AvatarWithFallback src={image} name={name} size={19} radius={9.5} />
          <p className="min-w-0 wrap-anywhere">
            <span className="font-medium text-ink">{name}</span> {deed}
            {at && (
              <span className="whitespace-nowrap text-faint">
                {' · '}
                <time
                  title={formatInZone(at, getActiveTimezone(), { dateStyle: 'long', timeStyle: 'short' })}
                >
                  {relativeTimeAgo(at, now)}
                </time>
              </span>
            )}
          </p>
        </li>
      ))}
    </ol>
  );
}
