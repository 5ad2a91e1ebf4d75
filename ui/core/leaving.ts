import { forgetOnWorkspaceChange } from './workspace';

/** Whether the employee may leave, as far as the screen knows at once, or once they have answered. */
type Question = () => true | Promise<boolean>;

let question: Question | undefined;
let isAsking = false;

// What is left then is kept for whoever comes back.
forgetOnWorkspaceChange(() => {
  question = undefined;
});

/** Has the employee asked before anything leads away from this screen, until the returned operation ends it. */
export function askBeforeLeaving(ask: Question): () => void {
  question = ask;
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
