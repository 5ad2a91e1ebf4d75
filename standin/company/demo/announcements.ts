/*
 * Builds the announcements of two demo workspaces, each dated back from the moment that is handed
 * in, so their ages are the same whenever the demo starts. A small helper turns an age in minutes
 * into a date and decides from the same age who has read the entry. Each call makes new objects
 * and new sets of readers, so a change to one result does not show in the next. The list is not in
 * order of time across workspaces; whoever needs that must sort it.
 */
import { minutesAfter } from '../time';
import { GODAVARI, TARNFIELD } from './workspaces';

export interface Announcement {
  id: number;
  workspace: number;
  title: string;
  /** HTML. */
  description: string;
  /**
   * A full name, not an employee id. The activities compare it with the names of the staff to
   * spare authors the news of their own announcement, so it must be spelled as it is among the
   * people.
   */
  author: string;
  at: Date;
  /** Employee ids of those who opened it. */
  readers: Set<number>;
}

/**
 * Both are counted in minutes, the unit of minutesAfter, which makes a day 1440.
 */
const HOUR = 60;
const DAY = 24 * HOUR;

export function announcements(now: Date): Announcement[] {
  // The age also sets the readers: 6 days are 8640 minutes, more than the limit of 7200, so 101
  // has read that entry, while one of a day and 3 hours, 1620 minutes, has no reader yet.
  const posted = (
    id: number,
    minutesAgo: number,
    author: string,
    title: string,
    description: string,
    workspace = TARNFIELD,
  ) => ({
    id,
    workspace,
    title,
    description,
    author,
    at: minutesAfter(now, -minutesAgo),
    // Ines keeps up with what is older than this week.
    readers: new Set(minutesAgo > 5 * DAY ? [101] : []),
  });
  // The ids are written by hand and become the announcement_id of activities, so a new entry needs
  // one that is not taken.
  return [
    posted(
      77,
      2 * HOUR,
      'Joost van der Meulen',
      'Depot moves to Kiln Lane in two weeks',
      '<p>Vans and spare gauges go on Friday, the test lab follows on Monday. Please label what is yours by Wednesday evening.</p>',
    ),
    posted(
      76,
      DAY + 3 * HOUR,
      'Greta Olofsson',
      'Mileage forms for this month',
      '<p>Send yours by the 20th and it will be paid with this month’s salary.</p>',
    ),
    posted(
      72,
      6 * DAY,
      'Chidi Nwosu',
      'Rosalind is back',
      '<p>She is in the office <strong>Tuesday to Thursday</strong> and answers in chat on the other days.</p>',
    ),
    posted(
      69,
      13 * DAY,
      'Rosalind Pike',
      'Twelve new sites on the upper Tarn',
      '<p>The harbour authority has signed. Thank you to everyone who stood in cold water for this.</p><p>Where they are: <a href="https://maps.example.com/upper-tarn">map of the sites</a></p>',
    ),
    posted(
      64,
      20 * DAY,
      'Yusuf Demirel',
      'Support has one number now',
      '<ul><li>Authorities and customers call 0300 555 0142.</li><li>At night it rings with whoever is on call.</li></ul>',
    ),
    posted(
      58,
      34 * DAY,
      'Greta Olofsson',
      'First-aid course',
      '<p>Six places on the first Thursday of next month. Tell Greta if you want one.</p>',
    ),
    posted(
      51,
      47 * DAY,
      'Joost van der Meulen',
      'Winter tyres are on',
      '<p>All vans are ready for the hills. Please keep the shovel in the back.</p>',
    ),
    posted(
      81,
      5 * HOUR,
      'Meera Deshpande',
      'Monsoon desk starts next week',
      '<p>Two people, every day from six. The plan hangs in the kitchen.</p>',
      GODAVARI,
    ),
  ];
}
