/*
 * Keeps the bounds that the program asked for and makes the browser's window follow them. `bounds`
 * changes at once, while the browser calls wait in the promise chain `#last`, so a reader can see
 * new bounds before the window has them. Queued steps start when the page has opened and its
 * window id is known. New browser calls belong in `#next`, or they may overtake earlier ones.
 */
import type * as Electron from 'electron';
import type { Page } from './chromium/browser';
import { ignoreRefusal, type Protocol, type Session } from './chromium/connection';
import { isHeadless } from './chromium/find';
import { learnDisplays, screen } from './screen';

type State = NonNullable<Protocol.Browser.Bounds['windowState']>;

/**
 * With a pause of 30 ms after each attempt, `setState` tries for at least 0.6 seconds before it
 * gives up without an error.
 */
const ATTEMPTS = 20;

function centred({ width, height }: Electron.Size): Electron.Rectangle {
  const { workArea } = screen.getPrimaryDisplay();
  // A window 800 wide in a work area that starts at 0 and is 1920 wide gets x = 560.
  const x = Math.round(workArea.x + (workArea.width - width) / 2);
  const y = Math.round(workArea.y + (workArea.height - height) / 2);
  return { x, y, width, height };
}

/** A window's bounds and state. Changes are applied one after the other. */
export class Placement {
  bounds: Electron.Rectangle;
  readonly #browser: Session;
  readonly #windowId: Promise<number>;
  #last: Promise<void> = Promise.resolve();

  constructor(browser: Session, opened: Promise<Page>, size: Electron.Size, position?: Electron.Point) {
    // A given position replaces the centred x and y; the size stays.
    this.bounds = { ...centred(size), ...position };
    this.#browser = browser;
    this.#windowId = opened.then(async ({ id, session }) => {
      const window = browser.send('Browser.getWindowForTarget', { targetId: id });
      // The id is held back until this is done, so no queued step runs before the displays are
      // learned.
      await learnDisplays(session);
      return (await window).windowId;
    });
    // Without a screen the window has its size from the start.
    if (isHeadless) this.#windowId.catch(ignoreRefusal);
    else this.#next(() => this.setBounds(position ?? centred(size)));
  }

  setBounds(changed: Partial<Electron.Rectangle>): void {
    this.bounds = { ...this.bounds, ...changed };
    // Read now and not inside the step, so each queued call sends the bounds of its own moment.
    const { x: left, y: top, width, height } = this.bounds;
    this.#next((windowId) =>
      this.#browser.send('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } }),
    );
  }

  center(): void {
    this.setBounds(centred(this.bounds));
  }

  setState(windowState: State): void {
    this.#next(async (windowId) => {
      const set = (state: State) =>
        this.#browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: state } });
      // A window that is not on the screen yet ignores its state, so repeat until it holds.
      for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
        const { bounds } = await this.#browser.send('Browser.getWindowBounds', { windowId });
        if (bounds.windowState === windowState) return;
        // A change between two special states, such as minimized to maximized, goes through
        // normal.
        if (bounds.windowState !== 'normal') await set('normal');
        await set(windowState);
        await new Promise((resolve) => setTimeout(resolve, 30));
      }
    });
  }

  /**
   * The `catch` is part of the chain after each step, so a refusal ignored there does not keep
   * later steps from running.
   */
  #next(step: (windowId: number) => unknown): void {
    this.#last = this.#last
      .then(async () => {
        await step(await this.#windowId);
      })
      .catch(ignoreRefusal);
  }
}
