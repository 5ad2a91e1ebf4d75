/** Runs what the model calls, past the gates and the employee's decision. */
import { ACTION_TOOLS } from '../../tools/catalogue';
import { runAssistantTool } from '../../tools/dispatch';
import {
  describeAction,
  normalizeToolArgs,
  preflightAction,
  userAskedFor,
  validateToolArgs,
} from '../../tools/gates';
import { type ActionLogEntry, recordAssistantAction } from '../actions';
import type { ToolCall } from '../model';
import type { WorkspaceScope } from '../scope';
import type { RunEvent, ToolInput } from '../types';
import type { Asked } from './asked';
import type { TurnProgress } from './corrections';

/**
 * What the employee decides on. The id is the one that #runOne made unique and the events carry
 * too, and the input is the same object that is executed after approval.
 */
export interface ApprovalRequest {
  id: string;
  name: string;
  input: ToolInput;
  preview: string;
}

interface CallsOptions {
  workspace: WorkspaceScope;
  asked: Asked;
  /**
   * Shared with the corrections and changed in place: isBlocked, hasAskedApproval and hasDocument
   * are set here and read by correct.
   */
  progress: TurnProgress;
  onEvent(event: RunEvent): void;
  /**
   * Where this is left out or its promise is rejected, the action counts as declined.
   */
  requestApproval?(request: ApprovalRequest): Promise<boolean>;
  source: ActionLogEntry['source'];
  requestedBy?: string;
}

/**
 * The most characters of a tool's text that go into its note.
 */
const NOTE = 600;

/**
 * The memory of ids and repeated calls lasts as long as the instance, so the steps of a turn have
 * to share one for a repetition in a later step to be noticed.
 */
export class ToolCalls {
  /** What happened, in a line for each call. */
  readonly notes: string[] = [];
  /** Actions that were done and documents that were made. */
  done = 0;
  /**
   * Holds name and input as the model gave them, before they are normalized. A call is entered
   * before it runs, so one that was refused or failed is not tried again with the same input
   * either.
   */
  readonly #seen = new Set<string>();
  readonly #ids = new Set<string>();
  readonly #options: CallsOptions;

  constructor(options: CallsOptions) {
    this.#options = options;
  }

  /**
   * The answers to the calls of one step, in their order. Each call passes its first checks before the next one begins, as
   * one that was not asked for stops those after it; then they go on side by side.
   */
  run(calls: readonly ToolCall[]): Promise<string[]> {
    // Looked up over the whole step first, so the summary is skipped whether it comes before or
    // after check_out.
    const checksOut = calls.some(({ name }) => name === 'check_out');
    return Promise.all(
      calls.map((call) =>
        checksOut && call.name === 'save_daily_summary'
          ? 'Skipped: check_out in this same step already saves the summary.'
          : this.#runOne(call),
      ),
    );
  }

  /**
   * Has to reach #refuseAtOnce without awaiting anything. The calls are started in a row, and a
   * block set by the first is seen by the second only because nothing was put off in between.
   */
  #runOne(given: ToolCall): Promise<string> | string {
    // The employee decides on each by its id, which some models give twice.
    const id = this.#ids.has(given.id) ? `${given.id}-${this.#ids.size}` : given.id;
    // Added after the new id was formed, so the suffix is the number of ids before it: "one" given
    // twice becomes "one" and "one-1".
    this.#ids.add(id);
    const call = { ...given, id };
    const signature = `${call.name}:${JSON.stringify(call.input)}`;
    if (this.#seen.has(signature))
      return 'Already called with this exact input earlier in this turn — use that result instead of calling again.';
    this.#seen.add(signature);
    // Tools that change nothing need no card and are not held back by isBlocked, so the model can
    // still read after a refusal.
    if (!ACTION_TOOLS.has(call.name)) return this.#execute(call);
    return this.#refuseAtOnce(call) ?? this.#act(call);
  }

  #notRun(name: string, reason: string): void {
    this.notes.push(`${name}: NOT RUN (${reason})`);
  }

  /**
   * Gives the answer for a refused call, or undefined when it may go on to #act. The wording is
   * judged before the arguments, as a call nobody asked for has to block the turn even when its
   * arguments are faulty too.
   */
  #refuseAtOnce({ name, input }: ToolCall): string | undefined {
    const { asked, progress } = this.#options;
    if (progress.isBlocked) {
      this.#notRun(name, 'an earlier action this turn was blocked');
      return 'Not run: an earlier action in this turn was blocked, so no other changes can be made until the user answers. Explain what happened and offer this as an option instead.';
    }
    if (!userAskedFor(name, asked.request)) {
      progress.isBlocked = true;
      this.#notRun(name, "the user didn't ask for this");
      return `Not run: the user didn't ask for this (${name}). Do NOT make this change now. No approval card is shown, so don't say you're waiting for approval — if it would help, offer it as a plain question ("Want me to …?") and wait for the user to say yes.`;
    }
    // The result is not used: what it changes, it changes in the input itself, so the validation,
    // the card and the tool all work with the same values.
    normalizeToolArgs(name, input, asked.request);
    const fault = validateToolArgs(name, input, asked.request);
    if (!fault) return undefined;
    // Unlike the refusals above, a fault in the arguments does not block the turn, so the model
    // may call again with better ones.
    this.#notRun(name, fault);
    return `Not run: ${fault}`;
  }

  /**
   * An approved action is logged twice under one id, first as approved and then as done or error.
   * The result and requestedBy are left out when empty instead of being stored as undefined.
   */
  #log({ id, name }: ToolCall, preview: string, status: ActionLogEntry['status'], result?: string): void {
    const { source, requestedBy, workspace } = this.#options;
    const entry = { id, tool: name, preview, status, source, ...(result && { result }) };
    recordAssistantAction({ ...entry, ...(requestedBy && { requestedBy }) }, workspace.scope);
  }

  async #act(call: ToolCall): Promise<string> {
    const { asked, progress, onEvent, requestApproval, workspace } = this.#options;
    const { id, name, input } = call;
    // "The second one" names a project where the question did.
    const said = `${asked.request}\n${asked.question ?? ''}`;
    const reason = await preflightAction(name, input, workspace.signal, said);
    // The check may have taken a while. If the turn was stopped meanwhile, this rejects the whole
    // step before any card is shown.
    workspace.signal.throwIfAborted();
    const preview = describeAction(name, input);
    if (reason) {
      // The other calls of this step have passed their first checks by now, so this holds back the
      // actions of later steps.
      progress.isBlocked = true;
      this.#notRun(name, reason);
      this.#log(call, preview, 'blocked', reason);
      return `Not run: ${reason} Do NOT call a different action tool instead in this turn. No approval card is shown for this, so don't say you're waiting for approval — explain in one or two sentences, offer the alternative as a plain question ("Want me to …?"), and wait for their answer.`;
    }
    // Stays set when the card is declined, so the corrections do not press for an action that the
    // employee has already decided on.
    progress.hasAskedApproval = true;
    onEvent({ type: 'tool-approval', id, name, input, preview });
    const isApproved = (await requestApproval?.({ id, name, input, preview }).catch(() => false)) ?? false;
    // Anyone who left the company or stopped the turn has approved nothing.
    const isMeant = isApproved && !workspace.signal.aborted;
    this.#log(call, preview, isMeant ? 'approved' : 'denied');
    if (isMeant) return this.#execute(call, preview);
    this.#notRun(name, 'the user declined it');
    onEvent({ type: 'tool-end', id, name, denied: true });
    return 'The user declined this action. It was NOT carried out. Acknowledge briefly; do not retry unless they ask.';
  }

  /**
   * Never rejects because a tool failed: the fault becomes the answer to the model, and the calls
   * beside it go on.
   */
  async #execute(call: ToolCall, preview?: string): Promise<string> {
    const { progress, onEvent, workspace } = this.#options;
    const { id, name, input } = call;
    onEvent({ type: 'tool-start', id, name, input });
    // A preview is handed over after approval and at no other time, so its presence marks an
    // action. Comparing with undefined keeps an empty preview an action as well.
    const isAction = preview !== undefined;
    // What was approved is carried out to its end: broken off, nobody could tell whether it was done.
    const signal = isAction ? undefined : workspace.signal;
    try {
      const { text, summary, undo, document } = await runAssistantTool(name, input, signal);
      // Line breaks become spaces before the cut, so a note stays one line and its 600 characters
      // are not spent on indentation.
      this.notes.push(`${name}: ${text.replace(/\s+/g, ' ').slice(0, NOTE)}`);
      if (document) progress.hasDocument = true;
      // An approved action that also makes a document counts once.
      if (document || isAction) this.done++;
      if (isAction) this.#log(call, preview, 'done', summary);
      onEvent({ type: 'tool-end', id, name, summary, output: text, undo, document });
      return text;
    } catch (error) {
      // Anything can be thrown, even null or an error without a message, and both end as "Tool
      // failed".
      const fault = (error as Error)?.message || 'Tool failed';
      if (isAction) this.#log(call, preview, 'error', fault);
      this.notes.push(`${name}: FAILED (${fault})`);
      onEvent({ type: 'tool-end', id, name, error: fault });
      return isAction
        ? `Error: ${fault} Tell the user so, and claim nothing else.`
        : `Error: ${fault}. Tell the user this data could not be loaded.`;
    }
  }
}
