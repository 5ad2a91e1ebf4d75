import type { Page } from './chromium/browser';
import { ignoreRefusal, type Protocol, type Session } from './chromium/connection';

type State = NonNullable<Protocol.Browser.Bounds['windowState']>;

const ATTEMPTS = 20;

/** Where a window stands on the screen, and whether it fills it. Wishes are carried out one after the other. */
export class Placement {
  readonly #browser: Session;
  readonly #windowId: Promise<number>;
  #last: Promise<void> = Promise.resolve();

  constructor(browser: Session, opened: Promise<Page>) {
    this.#browser = browser;
    this.#windowId = opened.then(async ({ id }) => {
      const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId: id });
      return windowId;
    });
    this.#windowId.catch(ignoreRefusal);
  }

  setBounds({ x: left, y: top, width, height }: Partial<Electron.Rectangle>): void {
    this.#next(async (windowId) => {
      await this.#browser.send('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } });
    });
  }

  setState(windowState: State): void {
    this.#next(async (windowId) => {
      const set = (state: State) =>
        this.#browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: state } });
      // A window that is not on the screen yet ignores its state: ask until it holds.
      for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
        const { bounds } = await this.#browser.send('Browser.getWindowBounds', { windowId });
        if (bounds.windowState === windowState) return;
        if (bounds.windowState !== 'normal') await set('normal');
        await set(windowState);
        await new Promise((resolve) => setTimeout(resolve, 30));
      }
    });
  }

  #next(step: (windowId: number) => Promise<void>): void {
    this.#last = this.#last.then(async () => step(await this.#windowId)).catch(ignoreRefusal);
  }
}
