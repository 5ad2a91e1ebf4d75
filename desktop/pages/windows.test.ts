/*
 * Runs the window functions against a fake `BrowserWindow`, with fake timers where pauses matter.
 * Each fake adds itself to `opened`, so a test opens a window through the tested functions, takes
 * the newest with `last()`, emits the platform's events on it and checks the address, the calls or
 * the time passed. The tested module keeps its list of open windows from one test to the next,
 * which is why the clean-up has to destroy what a test has opened.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fromArguments } from '../preload/page-setup';
import { bringBack, firstWindow, openPage, openWindow, putFirst, showWhenReady } from './windows';

/**
 * The mock of `electron` is needed while the imports load, before ordinary constants of this
 * module exist, so `openExternal` has to be hoisted with it.
 */
const { opened, openExternal } = vi.hoisted(() => ({
  opened: [] as FakeWindow[],
  openExternal: vi.fn(async () => {}),
}));

class FakeWindow extends EventEmitter {
  address = '';
  destroyed = false;
  /**
   * Replaced as soon as the tested code sets its handler. A test calls it the way a link that
   * wants another window would.
   */
  onOpen = (_: { url: string }): unknown => undefined;
  webContents = Object.assign(new EventEmitter(), {
    setWindowOpenHandler: (handler: typeof this.onOpen) => {
      this.onOpen = handler;
    },
    executeJavaScript: vi.fn(async () => {}),
    forcefullyCrashRenderer: vi.fn(),
    // With a page that is not loading, `bringBack` goes on to ask it for an answer.
    isLoading: () => false,
  });
  constructor(readonly options: { webPreferences?: { preload?: string; additionalArguments?: string[] } }) {
    super();
    opened.push(this);
  }
  /**
   * A crash test empties `address`, so a filled one proves that the page was loaded again.
   */
  async loadURL(address: string) {
    this.address = address;
  }
  isDestroyed = () => this.destroyed;
  isMinimized = () => false;
  focus = vi.fn();
  show = vi.fn();
  destroy() {
    this.destroyed = true;
    // Emitted at once, so the module has already dropped the window from its list when `destroy()`
    // returns.
    this.emit('closed');
  }
}

vi.mock('../utils/storage-key', () => ({ storageKey: () => '0f' }));
vi.mock('electron', () => ({
  app: { getAppPath: () => '/opt/rivive', isPackaged: false },
  // The class is declared after the imports have loaded. A getter reads it only when a window is
  // opened.
  get BrowserWindow() {
    return FakeWindow;
  },
  shell: { openExternal },
}));

beforeEach(() => {
  // The slash at the end matters: the set-up is expected to hold the address without it.
  vi.stubEnv('RIVIVE_API_HOST', 'http://127.0.0.1:4010/');
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // `openExternal` is shared by the tests, and its calls are compared as a whole, so those of an
  // earlier case must go.
  vi.clearAllMocks();
});
afterEach(() => {
  // A window that a test has already destroyed may be destroyed again, because the module listens
  // for `closed` only once.
  for (const window of opened.splice(0)) window.destroy();
  vi.useRealTimers();
});

const last = () => opened.at(-1) as FakeWindow;

describe('a window of the application', () => {
  it('opens the interface at its route, with all that its preload script needs', () => {
    openPage('/popout-chat?chatName=Hana', { title: 'Hana' });
    expect(last().address).toBe('rivive://app/index.html#/popout-chat?chatName=Hana');
    // Reading the argument back with the preload script's own function checks that both sides
    // agree on its form.
    expect(fromArguments(last().options.webPreferences?.additionalArguments ?? [])).toMatchObject({
      home: 'rivive://app/',
      servers: { api: 'http://127.0.0.1:4010' },
    });
  });

  it.each([
    ['https://example.com/', true],
    ['mailto:owen@tarnfield.com', true],
    ['file:///etc/passwd', false],
    ['javascript:alert(1)', false],
  ])('neither goes to %s nor opens a window for it', async (url, leaves) => {
    openPage(undefined, {});
    const event = { url, preventDefault: vi.fn() };
    last().webContents.emit('will-navigate', event);
    expect(event.preventDefault).toHaveBeenCalledOnce();
    expect(last().onOpen({ url })).toEqual({ action: 'deny' });
    // Two calls for an address that may leave: one from the navigation, one from the attempt to
    // open a window.
    expect(openExternal.mock.calls).toEqual(leaves ? [[url], [url]] : []);
  });

  it('may load the interface again', () => {
    openPage(undefined, {});
    const event = { url: last().address, preventDefault: vi.fn() };
    last().webContents.emit('will-navigate', event);
    expect(event.preventDefault).not.toHaveBeenCalled();
  });

  describe('whose page crashes', () => {
    const crash = () => {
      last().address = '';
      last().webContents.emit('render-process-gone', {}, { reason: 'oom' });
    };
    // Steps by 0 ms first, which already fires a timer without a pause, then by whole seconds. A
    // pause of 4000 ms therefore gives 4.
    const secondsUntilBack = () => {
      for (let seconds = 0; ; seconds++) {
        vi.advanceTimersByTime(seconds ? 1000 : 0);
        if (last().address) return seconds;
      }
    };
    beforeEach(() => {
      vi.useFakeTimers();
      vi.spyOn(console, 'error').mockReturnValue();
      // Opened after the timers are faked, so that the time of loading and that of a crash come
      // from the same clock.
      openPage(undefined, {});
    });

    it('loads it anew, after growing pauses if it crashes again and again', () => {
      vi.advanceTimersByTime(60_000);
      const pauses = Array.from({ length: 8 }, () => {
        crash();
        return secondsUntilBack();
      });
      // The first crash follows a quiet minute and costs no pause. The others come right after a
      // load: 0 turns into 1 s, which doubles up to 16, and 32 is cut to 30.
      expect(pauses).toEqual([0, 1, 2, 4, 8, 16, 30, 30]);
      // Longer than the 5 s after which a page counts as stable, so the pause falls back to 0.
      vi.advanceTimersByTime(60_000);
      crash();
      expect(secondsUntilBack()).toBe(0);
    });

    it('does not wait once somebody wants the window', async () => {
      // This crash comes right after the start, so the page is due in 1 s. No timer is moved on
      // here, so only `bringBack` can have loaded it.
      crash();
      await bringBack(last() as never);
      expect(last().address).not.toBe('');
      expect(last().focus).toHaveBeenCalled();
    });
  });

  it('loses a page that hangs when somebody wants the window', async () => {
    vi.useFakeTimers();
    openPage(undefined, {});
    const { executeJavaScript, forcefullyCrashRenderer } = last().webContents;
    await bringBack(last() as never);
    expect(forcefullyCrashRenderer).not.toHaveBeenCalled();
    // A promise that never settles acts as a page that hangs.
    executeJavaScript.mockReturnValue(new Promise(() => {}));
    // Awaiting this at once would never end, since the 10 s pass only when the fake timers are
    // moved on.
    const back = bringBack(last() as never);
    await vi.advanceTimersByTimeAsync(10_000);
    await back;
    expect(forcefullyCrashRenderer).toHaveBeenCalledOnce();
  });

  it('is shown once, after 2 s at the latest, and never when it has gone', () => {
    vi.useFakeTimers();
    const [ready, slow, gone] = [vi.fn(), vi.fn(), vi.fn()];
    const windows = [ready, slow, gone].map((show) => {
      const window = openPage(undefined, { show: false });
      showWhenReady(window, show);
      return window;
    });
    windows[0]?.emit('ready-to-show');
    // Starts a further timer of 150 ms, which must not show the window a second time.
    windows[0]?.webContents.emit('did-finish-load');
    windows[2]?.destroy();
    expect(ready).toHaveBeenCalledOnce();
    vi.advanceTimersByTime(1999);
    expect(slow).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect([ready, slow, gone].map((show) => show.mock.calls.length)).toEqual([1, 1, 0]);
  });
});

// Opening gives the order first, second, main; `putFirst` makes it main, first, second. Each
// `destroy()` then takes the front one away and the next moves up.
it('knows the main window, else the one that has been open longest', () => {
  const [first, second, main] = [openWindow({}), openWindow({}), openWindow({})];
  putFirst(main);
  expect(firstWindow()).toBe(main);
  main.destroy();
  expect(firstWindow()).toBe(first);
  first.destroy();
  expect(firstWindow()).toBe(second);
});
