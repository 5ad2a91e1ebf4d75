/** In which field somebody was writing, and when: a screen that was left has others when it opens again, with the same words. */
import { overReload } from '../storage/over-reload';
import { caretIn } from './caret';
import { FIELDS, textIn } from './layers';
import { currentRoute } from './navigation';

/** Whoever has looked something up there, or chosen it, writes on where they were writing before. */
export const SEARCHES = '[inputmode=search], [type=search], [role=combobox], select, option';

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
export const isInSentence = (field: Element): boolean =>
  Date.now() - (writtenAt.get(field) ?? 0) < SENTENCE_MS;

/**
 * What has the focus after a press on nothing, or on a screen that has just opened: it takes no key itself. One that covers the
 * rest of its screen, as a task does, is `data-page`.
 */
export const isPage = (pressed: Element): boolean => pressed.matches('body, main, h1, [data-page]');

/** A field in which somebody was, as it was left. */
interface Visit {
  /** The route with its query. */
  screen: string;
  /** What the field is called: two lines of an invoice may say the same. */
  name: string;
  words: string;
  caret?: number;
  at: number;
  /** Its text is kept until it is sent, and there again however late somebody comes back. */
  isUnsent?: boolean;
  /** It was left for nothing else, as by a press beside it: the keys of the screen act again. */
  isDone?: boolean;
  /** It stands in a dialog, which may open on several screens. */
  isInDialog: boolean;
}

/**
 * The last one last, by the places where their texts are kept, or by their names. A page that is loaded anew goes on there as
 * well.
 */
export const visits: Map<string, Visit> = new Map(
  overReload('window.visits', (): [string, Visit][] => {
    refresh(document.activeElement);
    return [...visits];
  }),
);

const dialogOf = (element: Element): Element | null => element.closest('[role=dialog]');

/**
 * The fields of all chats are called the same, and described by whose they are. Those of dialogs are told apart by the title
 * above them, of which the end alone stays as it is: a project may stand before it.
 */
const nameOf = (field: Element): string =>
  [
    field.getAttribute('aria-label') ??
      // A label around its field holds what stands in that as well.
      (field as HTMLInputElement).labels?.[0]?.textContent.replace(field.textContent, '') ??
      field.getAttribute('placeholder'),
    field.getAttribute('aria-description'),
    dialogOf(field)?.querySelector('h2')?.lastChild?.textContent,
  ].join(' ');

/** Where the text of a form is kept, or that of a field without one. */
const places = new WeakMap<Element, string>();
const holderOf = (field: Element): Element => field.closest('form') ?? field;

export const screenNow = (): string => {
  const { pathname, search } = currentRoute();
  return pathname + search;
};

/** One that its screen has drawn anew is known by what stands there, until somebody writes on. */
function keyOf(field: Element): string {
  const place = places.get(holderOf(field));
  if (place) return place;
  const [screen, name] = [screenNow(), nameOf(field)];
  const isKnown = (visit: Visit) =>
    visit.screen === screen && visit.name === name && visit.words.trim() !== '' && isIn(field)(visit);
  return [...visits].find(([, visit]) => isKnown(visit))?.[0] ?? `${screen} ${name}`;
}

/** What stands there is written down: no password. */
const isVisited = (field: EventTarget | null): field is HTMLElement =>
  field instanceof HTMLElement && field.matches(FIELDS) && !field.matches(`${SEARCHES}, [type=password]`);

const asItStands = (field: Element) => ({ words: textIn(field), caret: caretIn(field), at: Date.now() });

/** Somebody has turned to this field, or writes in it. */
function visit(field: Element, isUnsent?: boolean): void {
  const key = keyOf(field);
  const known = visits.get(key);
  visits.delete(key);
  const isInDialog = dialogOf(field) !== null;
  const now = { screen: screenNow(), name: nameOf(field), isInDialog, ...asItStands(field) };
  visits.set(key, { ...now, isUnsent: isUnsent ?? known?.isUnsent });
}

/** As it is left. Of a form the field counts to which somebody has turned. */
export function refresh(field: EventTarget | null): Visit | undefined {
  if (!isVisited(field)) return undefined;
  const known = visits.get(keyOf(field));
  return known?.name === nameOf(field) ? Object.assign(known, asItStands(field)) : undefined;
}

const fieldAt = ({ target }: Event) => (target instanceof Element ? target.closest(FIELDS) : null);

/** Also for whoever was led to a field: a text that was begun before and opens again beside it leaves them there. */
export function turnTo(field: Element | null): void {
  if (isVisited(field)) visit(field);
}

window.addEventListener(
  'click',
  (event) => {
    const field = fieldAt(event);
    // A press on the corner that makes it larger puts no caret there by itself.
    if (field instanceof HTMLTextAreaElement) field.focus();
    turnTo(field);
  },
  { capture: true },
);

// Whoever comes back to a text is still in the sentence that they left there.
window.addEventListener('focusin', ({ target }) => {
  const left = isVisited(target) && !writtenAt.has(target) && visits.get(keyOf(target));
  if (left) writtenAt.set(target, left.at);
});

/** Where a key went down: what it has led to is not meant by its end, but by that of Tab. */
let pressedIn: Element | null = null;
window.addEventListener(
  'keydown',
  (event) => {
    pressedIn = fieldAt(event);
  },
  { capture: true },
);
window.addEventListener(
  'keyup',
  (event) => {
    const field = fieldAt(event);
    // From a title Enter leads to what belongs to it.
    const isLedOn = event.key === 'Tab' || (event.key === 'Enter' && isVisited(pressedIn));
    if (field === pressedIn || isLedOn) turnTo(field);
  },
  { capture: true },
);

/**
 * To be called when a form is kept, so that whoever comes back to it goes on in the same field. A text that `isSaved` meanwhile
 * may be finished: a letter much later is not meant for it.
 */
export function noteField(place: string, isSaved = false): void {
  const field = document.activeElement;
  if (!isVisited(field)) return;
  places.set(holderOf(field), place);
  visit(field, !isSaved);
}

/** It was sent, or is not wanted any more. The field of a message is there for the next one. */
export function forgetField(place: string): void {
  const field = document.activeElement;
  const sent = visits.get(place);
  visits.delete(place);
  if (sent && field?.matches('[data-chat-input=true]') && places.get(field) === place)
    visits.set(place, { ...sent, words: '', caret: undefined, isUnsent: false });
}

/** All that was written and is saved is finished. */
export function forgetSaved(): void {
  for (const [key, { isUnsent }] of visits) if (!isUnsent) visits.delete(key);
}

/** Whether somebody was there after they were in the other place, and has neither sent nor given up what they wrote. */
export function isWrittenAfter(place: string, other: string): boolean {
  const order = [...visits.keys()];
  return order.indexOf(place) > order.indexOf(other);
}

/** Whether somebody was writing there a moment ago. */
export const isJustLeft = (place: string): boolean =>
  Date.now() - (visits.get(place)?.at ?? 0) < CALLED_AWAY_MS;

/** Whether somebody was in the middle of a sentence, on whichever screen. */
export const wasJustWriting = (): boolean =>
  [...visits.values()].some(({ words, at }) => words.trim() !== '' && Date.now() - at < SENTENCE_MS);

/** Long after a text was saved a letter would only spoil it. */
const isFresh = ({ isUnsent, at }: Visit): boolean => isUnsent || Date.now() - at < CALLED_AWAY_MS;

export function isLongSaved(field: Element): boolean {
  const visit = visits.get(keyOf(field));
  return visit !== undefined && !isFresh(visit);
}

/** What was being written on this screen, the last one first; for what stands in a dialog, in those of other screens as well. */
export function halfWrittenHere(element?: Element): Visit[] {
  const { pathname } = currentRoute();
  const isForDialog = element !== undefined && dialogOf(element) !== null;
  const isHere = ({ screen, isInDialog }: Visit) =>
    (isForDialog && isInDialog) || screen.split('?', 1)[0] === pathname;
  return [...visits.values()].filter((visit) => isHere(visit) && isFresh(visit)).reverse();
}

/** Some texts come back without the blanks at the end of a line, and "4,5" hours as "4.5". */
const plain = (text: string): string => text.replace(/[\s.,]/g, '');

/** Whether this is the text in a field. One in which nothing stands is told by its name alone. */
export const isIn =
  (field: Element) =>
  ({ words, name }: Visit): boolean =>
    plain(textIn(field)) === plain(words) && (words.trim() !== '' || nameOf(field) === name);

/** What has taken the place of something that ended, as another chat does: nobody came back to it. */
const UNASKED = '[data-unasked] *';

export function fieldOf(visit: Visit, panel: ParentNode = document): HTMLElement | undefined {
  const fields = [...panel.querySelectorAll<HTMLElement>(FIELDS)].filter(
    (one) => !one.matches(UNASKED) && isIn(one)(visit),
  );
  const field = fields.find((one) => nameOf(one) === visit.name) ?? fields[0];
  if (field && !writtenAt.has(field)) writtenAt.set(field, visit.at);
  return field;
}

/**
 * The field in which somebody was when this screen was left, of all or of those in a panel. One that opens anew begins with its
 * first field unless something was begun there.
 */
export function halfWrittenField(panel?: Element): HTMLElement | undefined {
  let last: HTMLElement | undefined;
  for (const visit of halfWrittenHere(panel)) {
    const field = fieldOf(visit, panel);
    const isBegun = field && (visit.isUnsent || visit.words.trim() !== '');
    last ??= field;
    if (last && (isBegun || !panel)) return last;
  }
  return undefined;
}
