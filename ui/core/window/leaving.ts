import { fire } from '../events';
import { isTypingIn, leftField } from './layers';
import { isInSentence } from './written';

declare module '../events' {
  interface WindowEvents {
    /** Something would have led away from what is being written, and the employee has stayed with it. */
    'leaving:declined': undefined;
  }
}

/** Whether the employee may leave, as far as the window knows at once, or once they have answered. */
type Question = () => true | Promise<boolean>;

/**
 * Anyone who would rather stay goes on in the field that they have left for the question. Whoever pressed beside it by accident,
 * in the middle of a sentence, writes on without an answer.
 */
export async function orWriteOn(mayLeave: Promise<boolean>): Promise<boolean> {
  const focused = document.activeElement;
  const field = isTypingIn(focused) ? (focused as HTMLElement) : leftField();
  const asking = new AbortController();
  let typed = '';
  function writeOn(event: KeyboardEvent): void {
    // The question has not come up yet.
    if (isTypingIn(event.target)) return;
    // The keyboard leads to the answers.
    if (event.key === 'Tab') asking.abort();
    if ([...event.key].length !== 1 || event.ctrlKey || event.metaKey || event.altKey) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    typed += event.key;
    event.target?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  }
  if (field && isInSentence(field))
    window.addEventListener('keydown', writeOn, { capture: true, signal: asking.signal });
  const leaves = await mayLeave;
  asking.abort();
  if (leaves) return true;
  fire('leaving:declined');
  field?.focus();
  if (typed) document.execCommand('insertText', false, typed);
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
