/** In which field somebody was writing, and when: a screen that was left has others when it opens again, with the same words. */
import { overReload } from '../storage/over-reload';
import { FIELDS, isMidText, isTypingIn, leftField, textIn } from './layers';
import { currentRoute } from './navigation';

/** Whoever has looked something up there writes on where they were writing before. */
export const SEARCHES = '[inputmode=search], [type=search], [role=combobox]';

/** Whoever has written so shortly before goes on with the sentence: a press or a look at something parts no words. */
const SENTENCE_MS = 60_000;
const writtenAt = new WeakMap<EventTarget, number>();
window.addEventListener(
  'input',
  ({ target }) => {
    if (target) writtenAt.set(target, Date.now());
  },
  { capture: true },
);
export const isInSentence = (field: HTMLElement): boolean =>
  Date.now() - (writtenAt.get(field) ?? 0) < SENTENCE_MS;

/** Where somebody is writing, or was before they pressed something. */
export const fieldInUse = (): Element | undefined =>
  isTypingIn(document.activeElement) ? (document.activeElement ?? undefined) : leftField(SEARCHES);

/** Whether the next words belong to a text that was begun here: whoever has looked into a menu meanwhile goes on with it. */
export function isMidSentence(): boolean {
  const left = leftField(SEARCHES);
  return isMidText() || (left !== undefined && textIn(left).trim() !== '' && isInSentence(left));
}

interface HalfWritten {
  screen: string;
  words: string;
  /** What the field is called, where nothing stands in it yet. */
  name?: string;
  at: number;
  until?: number;
}

/** By the places where their forms are kept. A page that is loaded anew goes on there as well. */
const halfWritten: Map<string, HalfWritten> = new Map(
  overReload('window.halfWritten', (): [string, HalfWritten][] => [...halfWritten]),
);

const nameOf = (field: Element): string =>
  field.getAttribute('aria-label') ??
  (field as HTMLInputElement).labels?.[0]?.textContent ??
  field.getAttribute('placeholder') ??
  '';

/** The form in which somebody wrote last, and where that is kept. */
let latest: { place: string; form: Element | null } | undefined;
// Whoever has gone on to the next field means that one, though nothing stands in it yet.
window.addEventListener('focusin', ({ target }) => {
  const now = latest && halfWritten.get(latest.place);
  if (!now || !(target instanceof Element) || !isTypingIn(target)) return;
  if (!latest?.form || target.closest('form') !== latest.form) return;
  const words = textIn(target);
  halfWritten.set(latest.place, { ...now, words, name: words.trim() ? undefined : nameOf(target) });
});

/**
 * To be called when a form is kept, so that whoever comes back to it goes on in the same field. `forMs` is given where the text
 * is saved meanwhile: a letter much later is not meant for it.
 */
export function noteField(place: string, forMs?: number): void {
  const field = document.activeElement;
  if (!field || !isTypingIn(field) || field.matches(SEARCHES)) return;
  const at = Date.now();
  latest = { place, form: field.closest('form') };
  halfWritten.set(place, {
    screen: currentRoute().pathname,
    words: textIn(field),
    at,
    until: forMs && at + forMs,
  });
}

/** It was sent, or is not wanted any more. */
export const forgetField = (place: string): boolean => halfWritten.delete(place);

const halfWrittenHere = (): HalfWritten[] => {
  const { pathname } = currentRoute();
  return [...halfWritten.values()]
    .filter(
      ({ screen, words, name, until }) =>
        screen === pathname && (name || words.trim()) && !(until && until < Date.now()),
    )
    .sort((one, other) => other.at - one.at);
};

/** Whether this text was being written when the screen was left, for whoever has its field on a page of its own. */
export const isHalfWritten = (text: string): boolean =>
  text.trim() !== '' && halfWrittenHere()[0]?.words === text;

/** Some texts come back without those at the end of a line. */
const withoutBlanks = (text: string): string => text.replace(/\s/g, '');

/** The field in which the words stand again that were being written when this screen was left, of all or of those in a panel. */
export function halfWrittenField(panel: ParentNode = document): HTMLElement | undefined {
  const fields = [...panel.querySelectorAll<HTMLElement>(FIELDS)];
  for (const { words, name, at } of halfWrittenHere()) {
    const field = fields.find(
      (one) => withoutBlanks(textIn(one)) === withoutBlanks(words) && (!name || nameOf(one) === name),
    );
    if (!field) continue;
    if (!writtenAt.has(field)) writtenAt.set(field, at);
    return field;
  }
  return undefined;
}

/** Where somebody was writing before they pressed something, or left this screen. */
export const lastField = (): HTMLElement | undefined => leftField(SEARCHES) ?? halfWrittenField();
