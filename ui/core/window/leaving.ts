import { forgetOnWorkspaceChange } from '../data/workspace';
import { fire } from '../events';
import { isTypingIn, leftField } from './layers';

declare module '../events' {
  interface WindowEvents {
    /** Something would have led away from what is being written, and the employee has stayed with it. */
    'leaving:declined': undefined;
  }
}

/** Whether the employee may leave, as far as the screen knows at once, or once they have answered. */
type Question = () => true | Promise<boolean>;

interface Unsaved {
  ask: Question;
  /** What was written stays in its workspace, for anyone who comes back there. */
  isKept: boolean;
}

/** Of a screen that has several, the latest asks for all of them. */
let unsaved: readonly Unsaved[] = [];
let isAsking = false;

forgetOnWorkspaceChange(() => {
  unsaved = [];
});

/**
 * Has the employee asked before anything leads away from this screen, until the returned operation ends it. A screen that
 * keeps what was written for each workspace says so: then a change of workspace needs no question.
 */
export function askBeforeLeaving(ask: Question, isKept = false): () => void {
  const mine = { ask, isKept };
  unsaved = [...unsaved, mine];
  return () => {
    unsaved = unsaved.filter((one) => one !== mine);
  };
}

/** Anyone who would rather stay goes on in the field that they have left for the question. */
export async function orWriteOn(mayLeave: Promise<boolean>): Promise<boolean> {
  const focused = document.activeElement;
  const field = isTypingIn(focused) ? (focused as HTMLElement) : leftField();
  if (await mayLeave) return true;
  fire('leaving:declined');
  field?.focus();
  return false;
}

/** Does what leads to another screen, unless the employee would rather stay. */
export async function leave(go: () => void): Promise<void> {
  if (isAsking) return;
  const answer = unsaved.at(-1)?.ask() ?? true;
  if (answer === true) return go();
  isAsking = true;
  const mayLeave = await orWriteOn(answer);
  isAsking = false;
  if (mayLeave) go();
}

/** What would end with the workspace, whichever screen is open. */
let ofWorkspace: readonly Question[] = [];

/** Has the employee asked before they go to another workspace, until the returned operation ends it. */
export function askBeforeLeavingWorkspace(ask: Question): () => void {
  ofWorkspace = [...ofWorkspace, ask];
  return () => {
    ofWorkspace = ofWorkspace.filter((one) => one !== ask);
  };
}

/** The same as `leave` for what leads to another workspace. */
export async function leaveWorkspace(go: () => void): Promise<void> {
  for (const ask of ofWorkspace) if (!(await ask())) return;
  if (unsaved.at(-1)?.isKept) go();
  else await leave(go);
}
