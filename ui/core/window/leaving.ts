import { fire } from '../events';
import { isTypingIn, leftField } from './layers';

declare module '../events' {
  interface WindowEvents {
    /** Something would have led away from what is being written, and the employee has stayed with it. */
    'leaving:declined': undefined;
  }
}

/** Whether the employee may leave, as far as the window knows at once, or once they have answered. */
type Question = () => true | Promise<boolean>;

/** Anyone who would rather stay goes on in the field that they have left for the question. */
export async function orWriteOn(mayLeave: Promise<boolean>): Promise<boolean> {
  const focused = document.activeElement;
  const field = isTypingIn(focused) ? (focused as HTMLElement) : leftField();
  if (await mayLeave) return true;
  fire('leaving:declined');
  field?.focus();
  return false;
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

export async function leaveWorkspace(go: () => void): Promise<void> {
  for (const ask of ofWorkspace) if (!(await ask())) return;
  go();
}
