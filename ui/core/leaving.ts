import { forgetOnWorkspaceChange } from './workspace';

/** Whether the employee may leave, as far as the screen knows at once, or once they have answered. */
type Question = () => true | Promise<boolean>;

let question: Question | undefined;
/** What was written stays in its workspace, for whoever comes back there. */
let isKept = false;
let isAsking = false;

forgetOnWorkspaceChange(() => {
  question = undefined;
});

/**
 * Has the employee asked before anything leads away from this screen, until the returned operation ends it. A screen that
 * keeps what was written for each workspace says so: then a change of workspace needs no question.
 */
export function askBeforeLeaving(ask: Question, keepsForWorkspace = false): () => void {
  question = ask;
  isKept = keepsForWorkspace;
  return () => {
    if (question === ask) question = undefined;
  };
}

/** Does what leads to another screen, unless the employee would rather stay. */
export async function leave(go: () => void): Promise<void> {
  if (isAsking) return;
  const answer = question?.() ?? true;
  if (answer === true) return go();
  isAsking = true;
  const mayLeave = await answer;
  isAsking = false;
  if (mayLeave) go();
}

/** The same for what leads to another workspace. */
export async function leaveWorkspace(go: () => void): Promise<void> {
  if (isKept) go();
  else await leave(go);
}
