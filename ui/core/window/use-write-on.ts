/** Where somebody writes on who has read, edited or pressed something. `WriteOn` has the keys find it. */
import {
  type KeyboardEvent as Press,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
} from 'react';
import { isMidSentence, lastField } from './in-use';
import { DIALOGS, isAnythingOpen, textIn } from './layers';
import { typeOn } from './typed-ahead';
import { isInSentence, isPage } from './written';

interface Field {
  readonly value: string;
  focus(): void;
}

/** The field of a screen that takes what is typed beside it. */
interface OwnField {
  field: RefObject<Field | null>;
  isMeant(pressed: Element): boolean;
}

const ownFields = new Set<OwnField>();

/** Nobody writes sentences there. */
const NO_TEXT =
  'select, [readonly], [inputmode=decimal], [inputmode=numeric], [type=number], [type=date], [inert] *, [aria-hidden=true] *';

interface Place {
  field: Pick<Field, 'focus'>;
  /** What stands half-written there. */
  begun: string;
}

/**
 * Where somebody writes on who has pressed something since. When that has gone, as a menu has, it is the body of the page.
 * A message that was begun goes before the field beside what was pressed, and that before any other text.
 */
export function placeBeside(pressed: Element, isLedByKeys: boolean): Place | undefined {
  // Tab leads over the tools of a text to the text.
  const tools = pressed.closest('[role=toolbar]');
  const text = tools?.parentElement?.querySelector<HTMLElement>('[contenteditable=true]');
  if (text) return { field: text, begun: textIn(text) };

  const last = lastField();
  const kind = last?.dataset.chatInput;
  // A letter on a button that somebody has chosen with Tab may go on in a message, but changes no other text.
  const isMeant = kind || !isLedByKeys || isPage(pressed);
  const left = last && isMeant && !last.matches(NO_TEXT) ? { field: last, begun: textIn(last) } : undefined;
  // What has gone from a panel, as a member from their list, leaves it open: it is the topmost.
  const panel =
    pressed === document.body
      ? [...document.querySelectorAll<HTMLElement>(DIALOGS)].at(-1)
      : pressed.closest<HTMLElement>(DIALOGS);
  if (left && panel?.contains(left.field)) return left;
  // One that only shows something closes for anyone who writes on.
  if (isAnythingOpen() && panel?.dataset.onlyRead === undefined) return undefined;
  if (left && (pressed === document.body || (kind && left.begun))) return left;

  const fields = [...ownFields].flatMap(({ field: { current }, isMeant }) =>
    current ? { field: current, begun: current.value, isMeant } : [],
  );
  const own = fields.find(({ isMeant }) => isMeant(pressed));
  // A text that was finished long ago is not in the middle of a word when its page is turned.
  const isBegun = left && (pressed.closest('button') || isInSentence(left.field));
  const other = left && { ...left, begun: isBegun ? left.begun : '' };
  // At last what was begun before the employee looked something up on another screen.
  return own ?? other ?? fields.find(({ begun }) => begun);
}

/** Names the field of a screen, if it has one now. Where there are several, `isMeant` tells by what was pressed last whether it is this one. */
export function useWriteOn(
  field: RefObject<Field | null> | undefined,
  isMeant: (pressed: Element) => boolean = () => true,
): void {
  const isMeantNow = useEffectEvent(isMeant);
  useEffect(() => {
    if (!field) return;
    const own = { field, isMeant: (pressed: Element) => isMeantNow(pressed) };
    ownFields.add(own);
    return () => void ownFields.delete(own);
  }, [field]);
}

/** Whoever writes on while something is being saved that closes then goes on below it. Where it stays open, its own field has what was typed. */
export function useTypeOn(isSaving: boolean): void {
  useLayoutEffect(() => {
    if (!isSaving) return;
    const end = typeOn();
    return () => void end();
  }, [isSaving]);
}

/** For what covers the window and only shows something: it closes for whoever goes on with the text below, which has every key. */
export function writeOnBelow(event: Press, close: () => void): void {
  const { key, ctrlKey, metaKey, altKey, target, currentTarget, nativeEvent } = event;
  const partsWords = key === ' ' && target === currentTarget && isMidSentence();
  if (!(partsWords || /^\S$/u.test(key)) || ctrlKey || metaKey || altKey) return;
  const goOn = typeOn();
  event.preventDefault();
  currentTarget.dispatchEvent(new KeyboardEvent('keydown', nativeEvent));
  close();
  void goOn();
}
