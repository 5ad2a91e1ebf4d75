/** The window in which an incoming call rings, and the call that must not go on when the application ends. */
import { type BrowserWindow, net, screen } from 'electron';
import type { ActiveCall, Id, RingAction, RingWindowRequest } from '../../bridge';
import { anything, args, type Check, id, record, text } from '../pages/checks';
import { onRequest, tell } from '../pages/door';
import { bringForward, openPage } from '../pages/windows';
import { getMainWindow } from './session-windows';

const WIDTH = 380;
const HEIGHT = 500;
const TOP = 80;

/** The server closes a call by itself after a while, so that one which it did not hear of may be left to it. */
const END_CALL_PATIENCE_MS = 2000;

let ringWindow: BrowserWindow | undefined;
let activeCall: ActiveCall | undefined;

export function setupCallHandlers(): void {
  onRequest(
    'call:showRingWindow',
    anything<[RingWindowRequest]>,
    ([request]) => {
      // Whatever follows, the last call does not ring any more.
      closeRingWindow();
      if (!request?.callId) return { success: false, error: 'callId required' };
      ringWindow = openRingWindow(request);
    },
    '❌ [Call] Error showing ring window:',
  );
  onRequest('call:closeRingWindow', args(), closeRingWindow);
  onRequest(
    'call:ringAction',
    args(text as Check<RingAction>, id as Check<Id>),
    ([action, callId]) => {
      closeRingWindow();
      tell(getMainWindow(), 'call:ringAction', { action, callId });
      if (action === 'accept') bringForward(getMainWindow());
    },
    '❌ [Call] Error handling ring action:',
  );
  onRequest(
    'call:setActive',
    anything<[ActiveCall | null]>,
    ([call]) => {
      activeCall = isComplete(call) ? call : undefined;
    },
    '❌ [Call] Error setting active call:',
  );
}

const isComplete = (call: unknown): call is ActiveCall =>
  record<ActiveCall>(call) && Boolean(call.callId && call.token && call.apiBase);

function openRingWindow(request: RingWindowRequest): BrowserWindow {
  const { workArea } = screen.getPrimaryDisplay();
  const window = openPage(`/call-ring?${ringQuery(request)}`, {
    title: 'Incoming call',
    width: WIDTH,
    height: HEIGHT,
    x: Math.round(workArea.width / 2 - WIDTH / 2),
    y: TOP,
    show: false,
    frame: false,
    resizable: false,
    minimizable: false,
    maximizable: false,
    skipTaskbar: true,
    alwaysOnTop: true,
    backgroundColor: '#FFFFFF',
    // On macOS only a panel lies over the full screen of another application while this one keeps its place in the dock.
    ...(process.platform === 'darwin' && { type: 'panel' }),
    webPreferences: { devTools: false },
  });
  window.setAlwaysOnTop(true, 'screen-saver');
  window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true });
  window.once('ready-to-show', () => bringForward(window));
  // On any other page there is nothing to answer the call with.
  window.webContents.on('will-navigate', (event) => {
    if (event.url.includes('call-ring')) return;
    event.preventDefault();
    closeRingWindow();
  });
  // Nobody is left to hear of the choice.
  const main = getMainWindow();
  main?.once('closed', closeRingWindow);
  window.once('closed', () => {
    main?.off('closed', closeRingWindow);
    if (ringWindow === window) ringWindow = undefined;
  });
  return window;
}

export function ringQuery({ callId, callerName, callerImage, isGroup }: RingWindowRequest): URLSearchParams {
  const query = new URLSearchParams({
    callId: String(callId),
    callerName: callerName || 'Unknown',
    isGroup: isGroup ? '1' : '0',
  });
  if (callerImage) query.set('callerImage', callerImage);
  return query;
}

/** At once, without asking its page. */
export function closeRingWindow(): void {
  const window = ringWindow;
  ringWindow = undefined;
  window?.destroy();
}

export async function endActiveCallOnQuit(): Promise<void> {
  if (!activeCall) return;
  const { callId, token, apiBase } = activeCall;
  activeCall = undefined;
  try {
    await net.fetch(`${apiBase}/employee/calls/${encodeURIComponent(callId)}/end`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${token}`,
        Accept: 'application/json',
        'Content-Type': 'application/json',
      },
      signal: AbortSignal.timeout(END_CALL_PATIENCE_MS),
    });
    console.log('📞 [Call] Ended the active call');
  } catch (error) {
    console.warn('📞 [Call] The active call was not ended:', error);
  }
}
