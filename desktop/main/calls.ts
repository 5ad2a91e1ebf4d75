/** The ring window of an incoming call, and the end of the active call when the application quits. */
import { BrowserWindow, net, screen } from 'electron';
import type { ActiveCall, Id, RingAction, RingWindowRequest } from '../../bridge';
import { anything, args, type Check, id, record, text } from '../pages/checks';
import { onRequest, sendEvent } from '../pages/ipc';
import { bringForward, openPage } from '../pages/windows';
import { getMainWindow } from './session-windows';

const WIDTH = 380;
const HEIGHT = 500;
const TOP = 80;

/** The quit does not wait for longer: the server closes abandoned calls itself. */
const END_CALL_TIMEOUT_MS = 2000;

let ringWindow: BrowserWindow | undefined;
let activeCall: ActiveCall | undefined;

export function setupCallHandlers(): void {
  onRequest(
    'call:showRingWindow',
    anything<[RingWindowRequest]>,
    ([request]) => {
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
      sendEvent(getMainWindow(), 'call:ringAction', { action, callId });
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
  const main = getMainWindow();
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
    // On macOS only a panel shows above another application's full screen without hiding the dock icon.
    ...(process.platform === 'darwin' && { type: 'panel' }),
    webPreferences: { devTools: false },
  });
  window.setAlwaysOnTop(true, 'screen-saver');
  window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true });
  // The main window shows the call as well, and keeps what somebody goes on typing there for the text below. A conversation in
  // a window of its own goes on.
  window.once('ready-to-show', () => {
    if (BrowserWindow.getFocusedWindow()) window.showInactive();
    else bringForward(window);
  });
  // Any other page could not answer the call.
  window.webContents.on('will-navigate', (event) => {
    if (event.url.includes('call-ring')) return;
    event.preventDefault();
    closeRingWindow();
  });
  // Only the main window can answer the call.
  main?.once('closed', closeRingWindow);
  window.once('closed', () => {
    main?.off('closed', closeRingWindow);
    if (ringWindow === window) ringWindow = undefined;
  });
  return window;
}

function ringQuery({ callId, callerName, callerImage, isGroup }: RingWindowRequest): URLSearchParams {
  const query = new URLSearchParams({
    callId: String(callId),
    callerName: callerName || 'Unknown',
    isGroup: isGroup ? '1' : '0',
  });
  if (callerImage) query.set('callerImage', callerImage);
  return query;
}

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
      signal: AbortSignal.timeout(END_CALL_TIMEOUT_MS),
    });
    console.log('📞 [Call] Ended the active call');
  } catch (error) {
    console.warn('📞 [Call] The active call was not ended:', error);
  }
}
