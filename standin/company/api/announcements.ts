/*
 * Lists a workspace's announcements newest first, opens one of them and publishes new ones. Each
 * announcement carries the set of employees who have read it, and a record's is_read is worked out
 * from that set for whoever asks. Publishing stores the announcement, emits it on the company's
 * channel and then tells each colleague but the author.
 */
import { newsOf } from '../demo/activities';
import type { Announcement } from '../demo/announcements';
import { type EmployeeContext, type Endpoints, found, page, texts } from '../server/endpoints';
import { minutesBetween, serverTime } from '../time';
import { tellOf } from './activities';
import { colleaguesOf } from './people';

/**
 * Units are rounded down: 90 minutes give "1 hour ago" and 1500 minutes, 25 hours, "1 day ago". A
 * moment still to come counts as "just now".
 */
function age(at: Date, now: Date): string {
  const minutes = Math.floor(minutesBetween(at, now));
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return 'just now';
  const [count, unit] =
    hours < 1 ? [minutes, 'minute'] : hours < 24 ? [hours, 'hour'] : [Math.floor(hours / 24), 'day'];
  return `${count} ${unit}${count === 1 ? '' : 's'} ago`;
}

const announcementRecord = (announcement: Announcement, reader: number, now: Date) => {
  const { id, title, description, author, at, readers } = announcement;
  return {
    id,
    title,
    description,
    created_at: serverTime(at),
    time_ago: age(at, now),
    created_by_name: author,
    is_read: readers.has(reader),
  };
};

export const announcements: Endpoints<EmployeeContext> = {
  'GET /announcements': ({ records, me, now, query }) => ({
    status: true,
    data: page(
      records.announcements
        .filter(({ workspace }) => workspace === me.workspace)
        .sort((one, other) => other.at.getTime() - one.at.getTime())
        .map((announcement) => announcementRecord(announcement, me.id, now)),
      query.page,
      Number(query.per_page) || 15,
    ),
  }),

  /** Anyone who opens one has read it. */
  'GET /announcements/:id': ({ records, me, now, params }) => {
    // Filtering by workspace comes before the search, so an id from another workspace is treated
    // like one that does not exist.
    const announcement = found(
      records.announcements.filter(({ workspace }) => workspace === me.workspace),
      params.id,
    );
    // Marked before the record is made, so the answer already says is_read.
    announcement.readers.add(me.id);
    return { status: true, data: announcementRecord(announcement, me.id, now) };
  },

  'POST /announcements': (context) => {
    const { records, person, me, now, body, emit } = context;
    const { title, description } = texts(body, 'title', 'description');
    // The author starts among the readers, so their own announcement does not show as unread to
    // them.
    const announcement = {
      id: ++records.lastId,
      workspace: me.workspace,
      title,
      description,
      author: person.name,
      at: now,
      readers: new Set([me.id]),
    };
    records.announcements.push(announcement);
    emit(`private-company_${me.workspace}`, 'announcement_created', {
      id: announcement.id,
      title,
      description,
      created_by_name: person.name,
      created_at: serverTime(now),
    });
    for (const { id } of colleaguesOf(records, me))
      if (id !== me.id) tellOf(context, newsOf(announcement, id));
    return { status: true, data: { id: announcement.id } };
  },
};
