import { type EmployeeContext, type Endpoints, page } from '../server/endpoints';
import { minutesBetween, serverTime } from '../time';

function age(at: Date, now: Date): string {
  const hours = minutesBetween(at, now) / 60;
  const [count, unit] = hours < 24 ? [Math.floor(hours), 'hour'] : [Math.floor(hours / 24), 'day'];
  return `${count} ${unit}${count === 1 ? '' : 's'} ago`;
}

export const announcements: Endpoints<EmployeeContext> = {
  'GET /announcements': ({ records, me, now, query }) => ({
    status: true,
    data: page(
      records.announcements
        .filter(({ workspace }) => workspace === me.workspace)
        .sort((one, other) => other.at.getTime() - one.at.getTime())
        .map(({ id, title, description, author, at }) => ({
          id,
          title,
          description,
          created_at: serverTime(at),
          time_ago: age(at, now),
          created_by_name: author,
        })),
      query.page,
      Number(query.per_page) || 15,
    ),
  }),
};
