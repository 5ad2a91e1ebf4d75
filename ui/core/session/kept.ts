/**
 * What somebody writes is kept on the device with every letter until it is sent. Each tab has a place of its own for that: else
 * a second one would write over it, or show it as well and send it twice. Once its tab is gone or lets go of it, it opens
 * wherever the same is written next.
 */
import { local } from '../storage/local';
import { forgetField, noteField } from '../window/written';
import { type Holder, isFree, isHeld, letGo, take } from './kept-places';
import { unsentKey } from './session';

/** More tabs than anybody writes the same thing in. */
const MOST = 9;

const placesOf = (name: string): string[] => {
  const first = unsentKey(name);
  return Array.from({ length: MOST }, (_, index) => (index ? `${first}:${index + 1}` : first));
};

/** Whether something is left under this name that no other tab goes on with. */
export const isKept = (name: string): boolean =>
  placesOf(name).some((place) => isFree(place) && local.get(place) !== null);

/** `name` tells what is written from other things. */
export function keepWriting<Value>(name: string) {
  const places = placesOf(name);
  const holder: Holder = { place: '' };
  /** As it was read or written here last. */
  let known: string | null = null;

  /** The same place as before, unless somebody else has it by now. */
  function placeToWrite(): string {
    const { place } = holder;
    if (known !== null && isFree(place) && local.get(place) === known) return place;
    return places.find((other) => isFree(other) && local.get(other) === null) ?? (places[0] as string);
  }

  return {
    /** What was left, by this tab or by one that is gone. */
    read(isMeant: (value: Value) => boolean = () => true): Value | undefined {
      const mine = isHeld(holder) ? [holder.place] : places.filter(isFree);
      for (const place of mine) {
        const value = local.getJson<Value>(place);
        if (!value || !isMeant(value)) continue;
        known = local.get(place);
        if (!isHeld(holder)) take(holder, place);
        return value;
      }
      return undefined;
    },

    write(value: Value): void {
      if (!isHeld(holder)) take(holder, placeToWrite());
      known = JSON.stringify(value);
      local.set(holder.place, known);
      noteField(holder.place);
    },

    /** Under which key it was written or read last. */
    place: () => holder.place,

    /** It was sent, or is not wanted any more. What another form has written there by then stays. */
    forget(): void {
      if (known !== null && local.get(holder.place) === known) local.remove(holder.place);
      known = null;
      forgetField(holder.place);
      letGo(holder);
    },

    /** To be called when it is not written on here, but stays for anyone who comes back to it. */
    letGo: () => letGo(holder),
  };
}

export type KeptWriting<Value> = ReturnType<typeof keepWriting<Value>>;
