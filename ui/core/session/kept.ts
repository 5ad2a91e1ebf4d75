/**
 * What somebody writes is kept on the device with every letter until it is sent. Each tab has a place of its own for that: else
 * a second one would write over it, or show it as well and send it twice. Once its tab is gone or lets go of it, it opens
 * wherever the same is written next.
 */
import { local } from '../storage/local';
import { forgetField, noteField } from '../window/written';
import { unsentKey } from './session';

/** More tabs than anybody writes the same thing in. */
const MOST = 9;

interface Holder {
  place: string;
}

/** The places of this tab, and those of others with the tab that has them. */
const own = new Set<Holder>();
const taken = new Map<string, string>();

/** The lock that this tab holds for as long as it lives. */
const TAB = `kept places ${Date.now()}.${Math.random()}`;

/** A place, whether it is taken, and by whom, or nothing from a tab that has just been opened and asks for all of them. */
type Told = [place: string, isTaken: boolean, tab: string] | null;
let tabs: BroadcastChannel | undefined;

const tell = (place: string, isTaken: boolean) => tabs?.postMessage([place, isTaken, TAB] satisfies Told);

/** Tabs whose end is waited for. One that crashes, or is closed in a hurry, tells nobody that its places are free. */
const followed = new Set<string>();
function followEnd(tab: string): void {
  if (followed.has(tab)) return;
  followed.add(tab);
  void navigator.locks?.request(tab, () => {
    followed.delete(tab);
    for (const [place, by] of taken) if (by === tab) taken.delete(place);
  });
}

const tellOwn = (isTaken: boolean) => {
  for (const { place } of own) tell(place, isTaken);
};

/** To be called as early as possible: the answers of the other tabs are there before the first form opens. */
export function shareKeptPlaces(): void {
  tabs = new BroadcastChannel('kept places');
  void navigator.locks?.request(TAB, () => new Promise(() => {}));
  tabs.onmessage = ({ data }: MessageEvent<Told>) => {
    if (!data) return tellOwn(true);
    const [place, isTaken, tab] = data;
    if (!isTaken) return void taken.delete(place);
    taken.set(place, tab);
    followEnd(tab);
  };
  tabs.postMessage(null satisfies Told);
  window.addEventListener('pagehide', () => tellOwn(false));
}

const placesOf = (name: string): string[] => {
  const first = unsentKey(name);
  return Array.from({ length: MOST }, (_, index) => (index ? `${first}:${index + 1}` : first));
};

const isFree = (place: string) => !taken.has(place);

/** Whether something is left under this name that no other tab goes on with. */
export const isKept = (name: string): boolean =>
  placesOf(name).some((place) => isFree(place) && local.get(place) !== null);

/** `name` tells what is written from other things. */
export function keepWriting<Value>(name: string) {
  const places = placesOf(name);
  const holder: Holder = { place: '' };
  /** As it was read or written here last. */
  let known: string | null = null;

  function take(place: string): void {
    holder.place = place;
    own.add(holder);
    tell(place, true);
  }

  function letGo(): void {
    if (!own.delete(holder)) return;
    if (![...own].some(({ place }) => place === holder.place)) tell(holder.place, false);
  }

  /** The same place as before, unless somebody else has it by now. */
  function placeToWrite(): string {
    const { place } = holder;
    if (known !== null && isFree(place) && local.get(place) === known) return place;
    return places.find((other) => isFree(other) && local.get(other) === null) ?? (places[0] as string);
  }

  return {
    /** What was left, by this tab or by one that is gone. */
    read(isMeant: (value: Value) => boolean = () => true): Value | undefined {
      const mine = own.has(holder) ? [holder.place] : places.filter(isFree);
      for (const place of mine) {
        const value = local.getJson<Value>(place);
        if (!value || !isMeant(value)) continue;
        known = local.get(place);
        if (!own.has(holder)) take(place);
        return value;
      }
      return undefined;
    },

    write(value: Value): void {
      if (!own.has(holder)) take(placeToWrite());
      known = JSON.stringify(value);
      local.set(holder.place, known);
      noteField(holder.place);
    },

    /** It was sent, or is not wanted any more. What another form has written there by then stays. */
    forget(): void {
      if (known !== null && local.get(holder.place) === known) local.remove(holder.place);
      known = null;
      forgetField(holder.place);
      letGo();
    },

    /** To be called when it is not written on here, but stays for anyone who comes back to it. */
    letGo,
  };
}

export type KeptWriting<Value> = ReturnType<typeof keepWriting<Value>>;
