/**
 * The summary that an employee has written in the check-out popup and not submitted yet. It outlives the popup, the page
 * and a restart; signing out takes it along.
 */
import { keepWriting } from '../../core/session/kept';

interface SummaryDraft {
  /** The day that it is about. */
  of: string;
  html: string;
  /** What was submitted when it was begun. */
  from?: string;
  /** As it was sent last. It may have been submitted without an answer, and was written on since. */
  sent?: string;
  /** Another draft, whose place something else has taken. It waits until it is used. */
  older?: string;
}

let forgetSubmitted = (_html: string): void => {};

/**
 * What the popup begins with: the draft, unless its day is over or another summary was submitted since it was begun. Then
 * what was submitted shows, and the draft is offered as `older`, with any that was offered before.
 */
function beginning(
  { of, html, from = '', sent, older = '' }: SummaryDraft,
  day: string,
  submitted: string,
): Pick<SummaryDraft, 'html' | 'older'> {
  if (of === day && ['', from, sent].includes(submitted)) return { html, older };
  const isOwn = html !== from && html !== submitted;
  return { html: submitted, older: (isOwn ? html : '') + older };
}

/** To be called when the popup opens. `letGo` ends it. */
export function openSummaryDraft(of: string, submitted = '') {
  const writing = keepWriting<SummaryDraft>('summary');
  const left = writing.read();
  const begin = left ? beginning(left, of, submitted) : { html: submitted };
  let now: SummaryDraft = { of, from: submitted, ...begin };
  const { older } = now;
  forgetSubmitted = (html) => {
    if (html !== now.html) return;
    // Offered since the popup opened and never used, it is no part of what was submitted. Nor is what was set aside for it.
    const unused = older && (now.older?.endsWith(older) ? older : now.older);
    if (unused) writing.write({ ...now, from: html, older: unused });
    else writing.forget();
  };
  return {
    begin: { ...begin, submitted },
    /** Keeps what is written, and the older draft for as long as it is offered. */
    keep(changes: Partial<Pick<SummaryDraft, 'html' | 'older' | 'sent'>>): void {
      now = { ...now, ...changes };
      if (now.html || now.older) writing.write(now);
      else writing.forget();
    },
    letGo: writing.letGo,
  };
}

/** To be called when a summary was submitted. What the assistant has submitted is not what the employee was writing. */
export const forgetSummaryDraft = (html: string): void => forgetSubmitted(html);
