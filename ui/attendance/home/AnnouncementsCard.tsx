/*
 * Shows the first few announcements as rows and opens one of them in a dialog. A row, the button
 * for the latest and the route parameter `scrollTo` all end in the same `opened` state, from which
 * the dialog is drawn. The list comes from `useAnnouncements`; an announcement that is not in it
 * is fetched singly.
 */
import { Megaphone } from 'lucide-react';
import { Suspense, useEffect, useEffectEvent, useState } from 'react';
import { cn, Loading, Skeleton } from '../../core/controls';
import { onDemand } from '../../core/on-demand';
import { isolated, previewOf } from '../../core/text';
import { useRouteParameter } from '../../core/window/navigation';
import { attendanceApi } from '../state/client';
import type { Announcement } from '../state/records';
import { useAnnouncements } from '../state/reports';
import { isNew } from './announcements';
import { FailedNote, PANEL_ACTION, Panel, PanelArrow, PanelNote } from './Panel';

/**
 * The dialog's code is imported apart from the card's. It is drawn inside a Suspense without a
 * fallback, so nothing shows in its place until the code is there.
 */
const AnnouncementModal = onDemand(async () => (await import('./AnnouncementModal')).AnnouncementModal, {
  ahead: true,
});

/**
 * Limits the rows only; any other announcement can still be opened through the address.
 */
const SHOWN = 3;

interface AnnouncementRowProps {
  announcement: Announcement;
  isFirst: boolean;
  now: number;
  onOpen(): void;
}

/**
 * The colour goes by the place in the list and the "New" label by the time, so an old announcement
 * in the first row has the colour without the label.
 */
function AnnouncementRow({ announcement, isFirst, now, onOpen }: AnnouncementRowProps) {
  const { title, description, time_ago, created_by_name } = announcement;
  return (
    <li>
      <button
        type="button"
        className="ring-inside -mx-2 flex w-[calc(100%+16px)] gap-3 rounded-md px-2 py-2.5 text-left transition-colors hover:bg-hover"
        onClick={onOpen}
      >
        <span
          className={cn(
            'mt-0.5 grid size-8 shrink-0 place-items-center rounded-md',
            isFirst ? 'bg-brand-tint text-brand' : 'bg-ground text-quiet',
          )}
        >
          <Megaphone />
        </span>
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-2">
            <span className="truncate text-base font-medium">{title}</span>
            {isNew(announcement, now) && (
              <span className="rounded-sm bg-brand-tint px-1.5 text-2xs font-medium text-brand">New</span>
            )}
          </span>
          {description && <span className="block truncate text-sm text-quiet">{previewOf(description)}</span>}
          <span className="mt-0.5 block truncate text-xs text-faint">
            {time_ago}
            {created_by_name && ` · ${isolated(created_by_name)}`}
          </span>
        </span>
      </button>
    </li>
  );
}

export function AnnouncementsCard({ now }: { now: number }) {
  // Undefined means that no list has been loaded, which is not the same as an empty one: the first
  // leads to the skeleton or the failure note, the second to "No announcements".
  const { value: announcements, loading, reload } = useAnnouncements();
  // Holds the announcement itself, not its id, so the dialog can show one that is not in the list.
  const [opened, setOpened] = useState<Announcement>();
  const [wanted, setWanted] = useRouteParameter('scrollTo');

  // An effect event sees the announcements of the latest render without being a dependency, so a
  // newly loaded list does not run the effect again.
  const open = useEffectEvent(async (id: string) => {
    // The address gives text, so ids are compared as text: 6 matches "6". The default lets it
    // search a list that has not been loaded.
    const find = (list: Announcement[] = []) => list.find((announcement) => String(announcement.id) === id);
    // Cleared before anything is awaited, so that the same notice can be followed again later.
    setWanted('');
    // One that was just posted is not there yet, and an older one never.
    const found = find(announcements) ?? find((await reload()).data);
    // The last resort is a request for this one alone, as for number 2 when the list holds only
    // number 5. If that fails too, `opened` is undefined and no dialog appears.
    setOpened(found ?? (await attendanceApi.getAnnouncement(id).catch(() => undefined)));
  });
  useEffect(() => {
    // The parameter is empty after `open` has cleared it, and that run does nothing.
    if (wanted) void open(wanted);
  }, [wanted]);

  // A list that is missing counts as empty here, so `latest` alone cannot tell the two apart; the
  // conditions below also ask for `announcements`. Exactly one of failure, skeleton, note and rows
  // is drawn, and a list that is there goes before loading and failure.
  const shown = (announcements ?? []).slice(0, SHOWN);
  const [latest] = shown;
  return (
    <Panel
      name="Announcements"
      Icon={Megaphone}
      action={
        latest && (
          <button type="button" className={PANEL_ACTION} onClick={() => setOpened(latest)}>
            Latest
            <PanelArrow />
          </button>
        )
      }
    >
      {!announcements && !loading && <FailedNote what="the announcements" onRetry={reload} />}
      {!announcements && loading && (
        <Loading className="mt-2">
          {[1, 2, 3].map((row) => (
            <div key={row} className="flex gap-3 py-2.5">
              <Skeleton className="mt-0.5 size-8 shrink-0" />
              <div className="h-14.5 flex-1 space-y-2 pt-1">
                <Skeleton className="h-3 w-1/2" />
                <Skeleton className="h-3" />
                <Skeleton className="h-2.5 w-1/3" />
              </div>
            </div>
          ))}
        </Loading>
      )}
      {announcements && !latest && (
        <PanelNote
          Icon={Megaphone}
          title="No announcements"
          text="Company news and updates from your admins will show up here."
        />
      )}
      {latest && (
        <ul className="mt-2">
          {shown.map((announcement) => (
            <AnnouncementRow
              key={announcement.id}
              announcement={announcement}
              isFirst={announcement === latest}
              now={now}
              onOpen={() => setOpened(announcement)}
            />
          ))}
        </ul>
      )}
      <Suspense>
        {opened && <AnnouncementModal announcement={opened} onClose={() => setOpened(undefined)} />}
      </Suspense>
    </Panel>
  );
}
