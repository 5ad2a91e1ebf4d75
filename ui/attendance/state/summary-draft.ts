/**
 * The summary that an employee has written in the check-out popup and not submitted yet. It outlives the popup, the page
 * and a restart; signing out takes it along.
 */
import { unsentKey } from '../../core/session';
import { local } from '../../core/storage/local';

interface SummaryDraft {
  /** The day that it is about. */
  of: string;
  html: string;
  /** What was submitted when it was begun. */
  from?: string;
  /** A draft from before something else was submitted. It waits until it is used. */
  older?: string;
}

const draftKey = () => unsentKey('summary');

function read(of: string): SummaryDraft | undefined {
  const draft = local.getJson<SummaryDraft>(draftKey());
  return draft?.of === of ? draft : undefined;
}

/**
 * What the popup begins with: the draft, unless another summary was submitted since it was begun. Then that one shows,
 * and the draft is offered as `older`.
 */
export function beginSummary(of: string, submitted = ''): Pick<SummaryDraft, 'html' | 'older'> {
  const draft = read(of);
  if (!draft) return { html: submitted };
  const { html, from = '', older } = draft;
  if (submitted === '' || submitted === from) return { html, older };
  return { html: submitted, older: html === from ? older : html };
}

/** Keeps what is written, and the older draft for as long as it is offered. */
export function keepSummaryDraft(of: string, html: string, submitted = ''): void {
  const { older } = beginSummary(of, submitted);
  if (html || older) local.setJson(draftKey(), { of, html, from: submitted, older } satisfies SummaryDraft);
  else forgetSummaryDraft();
}

/** To be called when the older draft is used. */
export function dropOlderDraft(of: string): void {
  const draft = read(of);
  if (draft) local.setJson(draftKey(), { ...draft, older: undefined });
}

export const forgetSummaryDraft = (): void => local.remove(draftKey());
