/** Who works where. One person has an employment in each of their workspaces. */
import { GODAVARI, LONDON, NASHIK, RECIFE, type Shift, TARNFIELD } from './workspaces';

/**
 * The account that somebody signs in with. What depends on the workspace, such as role, shift or
 * presence, belongs to Employee, which points back here by the person's id.
 */
export interface Person {
  id: number;
  name: string;
  email: string;
  password: string;
  /**
   * Concerns the whole account, while disabledReason in Employee bars the way to a single
   * workspace. Person 13 is disabled and has no employment in the list below.
   */
  status: 'active' | 'disabled';
  tagline: string;
  phone: string | null;
  /** The display zone chosen in the settings. */
  timezone: string | null;
  /** Key of the picture in the object store. */
  picture: string | null;
  /** The workspace that a sign-in leads to; without one the person must choose. */
  home: number | null;
  /** Signing in elsewhere first signs the other device out. */
  oneDevice: boolean;
}

/**
 * One employment. Messages, tasks and meetings refer to this id and not to the person's, so
 * someone in two workspaces has two: person 1 is 101 in one and 203 in the other.
 */
export interface Employee {
  id: number;
  person: number;
  workspace: number;
  role: 'employee' | 'manager';
  department: string;
  designation: string;
  location: string;
  /**
   * Usually that of the whole group in the list, but a job can bring its own, as 104 does with
   * RECIFE.
   */
  shift: Shift;
  presence: 'online' | 'away' | 'offline';
  lastSeen: Date;
  /** Why this person cannot enter this workspace. */
  disabledReason: 'membership_inactive' | 'membership_suspended' | 'account_removed' | null;
}

/** Everyone signs in with it. */
export const PASSWORD = 'kessock-weir';

/**
 * The spread of more comes last, so it can replace any default, even the password. The phone
 * number is derived from the id: 1 ends in 415 and 16 in 430, and from id 586 on the ending has
 * four digits. The default home is TARNFIELD, so anyone employed only elsewhere needs a home of
 * their own here, as 14 and 15 have.
 */
export const newPerson = (
  id: number,
  name: string,
  email: string,
  tagline: string,
  more: Partial<Person> = {},
): Person => ({
  id,
  name,
  email,
  tagline,
  password: PASSWORD,
  phone: `+44 1632 960 ${414 + id}`,
  status: 'active',
  timezone: null,
  picture: null,
  home: TARNFIELD,
  oneDevice: false,
  ...more,
});

/**
 * Makes new objects at each call, so changes to one set of records do not reach the next. The
 * persons 7 and 11 have employments in both workspaces and a home of null, which makes them
 * choose; person 1 also has two but keeps the default home. The ids are referred to in the jobs
 * below and must not be renumbered alone.
 */
export const people = (): Person[] => [
  newPerson(1, 'Ines Halvorsen', 'ines.halvorsen@tarnfield.com', 'Gauges, from the bench to the bridge'),
  newPerson(2, 'Leila Farrokh', 'leila.farrokh@tarnfield.com', 'Amber is right', {
    picture: 'people/leila.svg',
  }),
  newPerson(3, 'Owen Treharne', 'owen.treharne@tarnfield.com', 'On the river, back by four', {
    picture: 'people/owen.svg',
  }),
  newPerson(4, 'Mateus Barreto', 'mateus.barreto@tarnfield.com', 'River board, from Recife'),
  newPerson(5, 'Hana Sakamoto', 'hana.sakamoto@tarnfield.com', 'In the cold chamber', {
    picture: 'people/hana.svg',
  }),
  newPerson(6, 'Tomasz Wrona', 'tomasz.wrona@tarnfield.com', 'Asks the radio first'),
  newPerson(7, 'Rosalind Pike', 'rosalind.pike@tarnfield.com', 'In the office Tuesday to Thursday', {
    picture: 'people/rosalind.svg',
    home: null,
  }),
  newPerson(
    8,
    'Konstantinos Papadimitriou',
    'konstantinos.papadimitriou@tarnfield.com',
    'Every reading counts',
  ),
  newPerson(9, 'Joost van der Meulen', 'joost.vandermeulen@tarnfield.com', 'Vans, keys and crates', {
    oneDevice: true,
  }),
  newPerson(10, 'Greta Olofsson', 'greta.olofsson@tarnfield.com', 'Mileage by the 20th, please'),
  newPerson(11, 'Chidi Nwosu', 'chidi.nwosu@tarnfield.com', 'Fewer alerts, better alerts', {
    picture: 'people/chidi.svg',
    home: null,
  }),
  newPerson(12, 'Yusuf Demirel', 'yusuf.demirel@tarnfield.com', 'Happy to call you back'),
  newPerson(13, 'Piers Aldous', 'piers.aldous@tarnfield.com', '', { status: 'disabled' }),
  newPerson(14, 'Meera Deshpande', 'meera.deshpande@godavari-rivers.example', 'Monsoon desk', {
    home: GODAVARI,
  }),
  newPerson(15, 'Arjun Kulkarni', 'arjun.kulkarni@godavari-rivers.example', 'Upstream', { home: GODAVARI }),
  // He shares his name with the colleague in support.
  newPerson(16, 'Yusuf Demirel', 'yusuf.demirel.vans@tarnfield.com', 'The one with the van'),
];

/** Where somebody of a department is found. */
const PLACES: Record<string, string> = {
  'Field crew': 'Tarn depot, hall 2',
  Depot: 'Tarn depot, hall 2',
  'Test lab': 'Kessock Weir, laboratory',
};

/**
 * The fields named in Pick have no default and must be given; the rest of Employee may be, where
 * it differs from what newEmployee fills in.
 */
type Job = Pick<Employee, 'id' | 'person' | 'department' | 'designation' | 'presence'> & Partial<Employee>;

/**
 * The job is spread last and wins over the arguments, which is how one shift can differ within a
 * group. The location follows from the department: Depot gives the hall at the Tarn depot, and a
 * department that PLACES does not know, such as Software, gives the office at Kessock Weir. Last
 * seen is now, even for those who are offline, unless the job says otherwise.
 */
export const newEmployee = (now: Date, workspace: number, shift: Shift, job: Job): Employee => ({
  workspace,
  shift,
  role: 'employee',
  location: PLACES[job.department] ?? 'Kessock Weir, office',
  lastSeen: now,
  disabledReason: null,
  ...job,
});

/**
 * The moment is passed in rather than read from the clock, so the records of one start agree with
 * each other.
 */
export function employees(now: Date): Employee[] {
  // Gives the jobs of one workspace their common shift, so that the rows below hold only what
  // differs.
  const employed = (workspace: number, shift: Shift, jobs: Job[]): Employee[] =>
    jobs.map((job) => newEmployee(now, workspace, shift, job));
  // Ids from 101 belong to TARNFIELD and those from 201 to GODAVARI. Other modules name them as
  // plain numbers: 101 stands for Ines in the chats, and the mass of conversations counts on 102
  // to 112. Employee and person do not run in step to the end, for 113 is person 16.
  return [
    ...employed(TARNFIELD, LONDON, [
      {
        id: 101,
        person: 1,
        department: 'Product',
        designation: 'Product lead',
        role: 'manager',
        presence: 'offline',
      },
      { id: 102, person: 2, department: 'Product', designation: 'Designer', presence: 'online' },
      { id: 103, person: 3, department: 'Field crew', designation: 'Field engineer', presence: 'online' },
      {
        id: 104,
        person: 4,
        department: 'Software',
        designation: 'Software engineer',
        presence: 'online',
        shift: RECIFE,
      },
      { id: 105, person: 5, department: 'Test lab', designation: 'Test engineer', presence: 'online' },
      { id: 106, person: 6, department: 'Firmware', designation: 'Firmware engineer', presence: 'away' },
      {
        id: 107,
        person: 7,
        department: 'Hydrology',
        designation: 'Hydrologist',
        role: 'manager',
        presence: 'online',
      },
      { id: 108, person: 8, department: 'Hydrology', designation: 'Data analyst', presence: 'offline' },
      { id: 109, person: 9, department: 'Depot', designation: 'Depot manager', presence: 'away' },
      { id: 110, person: 10, department: 'Office', designation: 'Payroll', presence: 'offline' },
      {
        id: 111,
        person: 11,
        department: 'Software',
        designation: 'Head of software',
        role: 'manager',
        presence: 'online',
      },
      { id: 112, person: 12, department: 'Support', designation: 'Customer support', presence: 'offline' },
      { id: 113, person: 16, department: 'Depot', designation: 'Driver', presence: 'offline' },
    ]),
    ...employed(GODAVARI, NASHIK, [
      {
        id: 201,
        person: 14,
        department: 'Office',
        designation: 'Director',
        role: 'manager',
        presence: 'online',
      },
      { id: 202, person: 15, department: 'Field crew', designation: 'Field engineer', presence: 'away' },
      { id: 203, person: 1, department: 'Advisers', designation: 'Gauge adviser', presence: 'offline' },
      { id: 204, person: 7, department: 'Advisers', designation: 'Hydrologist', presence: 'offline' },
      {
        id: 205,
        person: 11,
        department: 'Advisers',
        designation: 'Software adviser',
        presence: 'offline',
        disabledReason: 'membership_suspended',
      },
    ]),
  ];
}
