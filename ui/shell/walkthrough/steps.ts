interface Step {
  /** The element that carries this as its `data-walkthrough`. */
  marker: string;
  title: string;
  text: string;
  /** Where the card stands; below the element when left out. */
  side?: 'right';
}

const STEPS: readonly Step[] = [
  {
    marker: 'work-time-section',
    title: 'Your Attendance',
    text: 'Your working day begins and ends here. Check in first: then your time counts, and breaks are one press away.',
  },
  {
    marker: 'attendance-chart',
    title: 'Your Month',
    text: 'How many days you were on time, late or away.',
  },
  {
    marker: 'navigation',
    title: 'Your Screens',
    text: 'Chat, tasks, planner and the rest of your day. A green number tells how much is new there.',
    side: 'right',
  },
  {
    marker: 'search',
    title: 'Search',
    text: 'Finds people, messages and tasks.',
  },
  {
    marker: 'activity',
    title: 'Your Activity',
    text: 'What others do that concerns you: mentions, replies, reactions and new tasks.',
  },
  {
    marker: 'profile',
    title: 'Your Profile',
    text: 'Your picture, your settings and the way out.',
  },
];

function findTarget({ marker }: Step): HTMLElement | undefined {
  const marked = document.querySelectorAll<HTMLElement>(`[data-walkthrough="${marker}"]`);
  return [...marked].find((element) => element.checkVisibility({ visibilityProperty: true }));
}

export interface Stop extends Step {
  target: HTMLElement;
}

/** The steps that can be shown on the page as it is now. */
export const findStops = (): Stop[] =>
  STEPS.flatMap((step) => {
    const target = findTarget(step);
    return target ? [{ ...step, target }] : [];
  });
