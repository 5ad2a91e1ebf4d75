/** In which field somebody was writing, and when: a screen that was left has others when it opens again, with the same words. */
import { overReload } from '../storage/over-reload';
import { caretIn } from './caret';
import { FIELDS, forgetLeft, isMidText, isTypingIn, leftField, textIn } from './layers';
import { currentRoute } from './navigation';
import { isLedToField } from './typed-ahead';

/** Whoever has looked something up there writes on where they were writing before. */
export const SEARCHES = '[inputmode=search], [type=search], [role=combobox]';

/** Whoever has written so shortly before goes on with the sentence: a press or a look at something parts no words. */
export const SENTENCE_MS = 60_000;
/** Anyone may be called away for so long, as for a call or a few messages, and still knows what they were writing. */
export const CALLED_AWAY_MS = 5 * 60_000;
const writtenAt = new WeakMap<EventTarget, number>();
window.addEventListener(
  'input',
  ({ target }) => {
    if (target) writtenAt.set(target, Date.now());
  },
  { capture: true },
);
export const isWrittenSince = (field: Element, at: number): boolean => (writtenAt.get(field) ?? 0) > at;
export const isInSentence = (field: Element): boolean => isWrittenSince(field, Date.now() - SENTENCE_MS);

/** Where somebody is writing, or was before they pressed something. */
export const fieldInUse = (): Element | undefined =>
  isTypingIn(document.activeElement) ? (document.activeElement ?? undefined) : leftField(SEARCHES);

/** Whether the next words belong to a text that was begun here: whoever has looked into a menu meanwhile goes on with it. */
export function isMidSentence(): boolean {
  const left = leftField(SEARCHES);
  return isMidText() || (left !== undefined && textIn(left).trim() !== '' && isInSentence(left));
}

/**
 * What has the focus after a press on nothing, or on a screen that has just opened: it takes no key itself. One that covers the
 * rest of its screen, as a task does, is `data-page`.
 */
export const isPage = (pressed: Element): boolean => pressed.matches('body, main, h1, [data-page]');

interface HalfWritten {
  /** The route with its query. */
  screen: string;
  words: string;
  /** What the field is called: two lines of an invoice may say the same. */
  name: string;
  /** Somebody has gone on to it, and written nothing there yet. */
  isReached?: boolean;
  caret?: number;
  at: number;
  until?: number;
  /** It was left for nothing else, as by Escape: the keys of the screen act again. */
  isDone?: boolean;
  /** Another field beside it was pressed or written in since: the next words are not meant for it. */
  isBehind?: boolean;
}

/** By the places where their forms are kept. A page that is loaded anew goes on there as well. */
const halfWritten: Map<string, HalfWritten> = new Map(
  overReload('window.halfWritten', (): [string, HalfWritten][] => {
    noteCaret();
    return [...halfWritten];
  }),
);

const nameOf = (field: Element): string =>
  field.getAttribute('aria-label') ??
  // A label around its field holds what stands in that as well.
  (field as HTMLInputElement).labels?.[0]?.textContent.replace(field.textContent, '') ??
  field.getAttribute('placeholder') ??
  '';

/** The form in which somebody wrote last, and where that is kept. */
let latest: { place: string; form: Element | null } | undefined;

/** What was written last, if it stands in this field. */
function latestIn(field: EventTarget | null): HalfWritten | undefined {
  const now = latest && halfWritten.get(latest.place);
  return now && field instanceof Element && isTypingIn(field) && isIn(field)(now) ? now : undefined;
}

/** A form that opens again is another one, with the same words in the field to which somebody comes back. */
function noteForm(field: Element): void {
  const form = field.closest('form');
  if (!form || form === latest?.form) return;
  const written = halfWrittenHere().find(isIn(field));
  for (const [place, one] of halfWritten) if (one === written) latest = { place, form };
}

// Whoever has gone on to the next field means that one, though nothing stands in it yet.
window.addEventListener('focusin', ({ target }) => {
  if (!(target instanceof Element) || !isTypingIn(target)) return;
  noteForm(target);
  const now = latest && halfWritten.get(latest.place);
  if (!now) return;
  const name = nameOf(target);
  if (latestIn(target)) {
    now.isDone = false;
    if (name === now.name) return;
  }
  if (!latest?.form || target.closest('form') !== latest.form) return;
  halfWritten.set(latest.place, { ...now, words: textIn(target), name, isReached: true });
});

function noteCaret(): void {
  const field = document.activeElement;
  const now = latestIn(field);
  if (now && field) now.caret = caretIn(field);
}

// An editor hears of it as well.
document.addEventListener('selectionchange', () => setTimeout(noteCaret));

window.addEventListener('focusout', ({ target, relatedTarget }) => {
  const now = latestIn(target);
  if (!now || isLedToField() || (relatedTarget instanceof Element && !isPage(relatedTarget))) return;
  // Neither another window nor the end of the screen is the end of the text.
  setTimeout(() => {
    now.isDone = (target as Element).isConnected && document.activeElement !== target;
  });
});

/**
 * To be called when a form is kept, so that whoever comes back to it goes on in the same field. `forMs` is given where the text
 * is saved meanwhile: a letter much later is not meant for it.
 */
export function noteField(place: string, forMs?: number): void {
  const field = document.activeElement;
  if (!field || !isTypingIn(field) || field.matches(SEARCHES)) return;
  const isNext = latest?.place !== place;
  const written = describe(field);
  latest = { place, form: field.closest('form') };
  halfWritten.set(place, { ...written, until: forMs && written.at + forMs });
  if (isNext) turnTo(field);
}

const describe = (field: Element): HalfWritten => {
  const { pathname, search } = currentRoute();
  const screen = pathname + search;
  return { screen, words: textIn(field), name: nameOf(field), caret: caretIn(field), at: Date.now() };
};

function turnTo(field: Element): void {
  for (const other of halfWrittenHere()) {
    const shown = fieldOf(other, document);
    if (shown) other.isBehind = shown !== field;
  }
}

/** The empty field that was pressed last: no form is kept that tells of it. */
let pressed: HalfWritten | undefined;
window.addEventListener(
  'click',
  ({ target }) => {
    if (!(target instanceof Element)) return;
    const field = target.closest(FIELDS);
    if (field?.matches(SEARCHES)) return;
    if (field) turnTo(field);
    if (field || !target.closest('a, button'))
      pressed = field && !textIn(field).trim() ? describe(field) : undefined;
  },
  { capture: true },
);

/** What somebody was writing, or about to write, when they left a screen. */
export function leftOn(route: string): HalfWritten | undefined {
  const left = halfWrittenHere().find(({ screen, isBehind }) => screen === route && !isBehind);
  return pressed?.screen === route && pressed.at > (left?.at ?? 0) ? pressed : left;
}

/** It was sent, or is not wanted any more. */
export const forgetField = (place: string): boolean => halfWritten.delete(place);

/** Whether somebody has written there since they wrote in the other place, and neither sent it nor given it up. */
export function isWrittenAfter(place: string, other: string): boolean {
  const written = halfWritten.get(place);
  return written !== undefined && !written.isBehind && written.at > (halfWritten.get(other)?.at ?? 0);
}

/** Whether somebody was writing there a moment ago. */
export const isJustLeft = (place: string): boolean =>
  Date.now() - (halfWritten.get(place)?.at ?? 0) < CALLED_AWAY_MS;

/** The last one first. */
export function halfWrittenHere(): HalfWritten[] {
  const { pathname } = currentRoute();
  return [...halfWritten.values()]
    .filter(
      ({ screen, words, isReached, until }) =>
        screen.split('?', 1)[0] === pathname && (isReached || words.trim()) && !(until && until < Date.now()),
    )
    .sort((one, other) => other.at - one.at);
}

/** Whether this text was being written when the screen was left, for whoever has its field on a page of its own. */
export const isHalfWritten = (text: string): boolean =>
  text.trim() !== '' && halfWrittenHere()[0]?.words === text;

/** Some texts come back without those at the end of a line. */
const withoutBlanks = (text: string): string => text.replace(/\s/g, '');

/** Whether this is the text in a field. One in which nothing stands is told by its name alone. */
export const isIn =
  (field: Element) =>
  ({ words, name }: HalfWritten): boolean =>
    withoutBlanks(textIn(field)) === withoutBlanks(words) && (words.trim() !== '' || nameOf(field) === name);

export function fieldOf(written: HalfWritten, panel: ParentNode): HTMLElement | undefined {
  const fields = [...panel.querySelectorAll<HTMLElement>(FIELDS)].filter((one) => isIn(one)(written));
  const field = fields.find((one) => nameOf(one) === written.name) ?? fields[0];
  if (field && !writtenAt.has(field)) writtenAt.set(field, written.at);
  return field;
}

/**
 * The field in which the words stand again that were being written when this screen was left, of all or of those in a panel: one
 * that opens again is there for its text, whatever was sent since.
 */
export function halfWrittenField(panel?: ParentNode): HTMLElement | undefined {
  for (const written of halfWrittenHere()) {
    const field = panel || !written.isBehind ? fieldOf(written, panel ?? document) : undefined;
    if (field) return field;
  }
  return undefined;
}

const leftAt = new WeakMap<EventTarget, number>();
window.addEventListener('focusout', ({ target }) => {
  if (target) leftAt.set(target, Date.now());
});

/** Whether somebody may still be in the middle of it: long after a text was saved a letter would only spoil it. */
const isUnfinished = (field: HTMLElement): boolean =>
  field.dataset.chatInput !== undefined ||
  Date.now() - (leftAt.get(field) ?? 0) < CALLED_AWAY_MS ||
  halfWrittenHere().some((written) => !written.until && isIn(field)(written));

/** Where somebody was writing before they pressed something, or left this screen. */
export function lastField(): HTMLElement | undefined {
  const left = leftField(SEARCHES);
  return left && isUnfinished(left) ? left : halfWrittenField();
}

/**
 * Leaves a text that is saved in its place, for whoever has ended it by a key, as Escape. The next letter is meant for the keys
 * of the screen, and goes on neither there nor in what was saved before.
 */
export function finishText(field: HTMLElement): void {
  field.blur();
  forgetLeft();
  for (const [place, { until }] of halfWritten) if (until) halfWritten.delete(place);
}
