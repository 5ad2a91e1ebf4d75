/** Which tab has which of the places where something half-written is kept. */
export interface Holder {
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

/** Whether no other tab has it. */
export const isFree = (place: string): boolean => !taken.has(place);

export const isHeld = (holder: Holder): boolean => own.has(holder);

export function take(holder: Holder, place: string): void {
  holder.place = place;
  own.add(holder);
  tell(place, true);
}

export function letGo(holder: Holder): void {
  if (!own.delete(holder)) return;
  if (![...own].some(({ place }) => place === holder.place)) tell(holder.place, false);
}
