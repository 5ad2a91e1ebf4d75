import { once } from 'node:events';
import { WebSocket } from 'ws';

/**
 * Closes a window of Electron as its X does. The debugging port of its pages cannot do that: a page that is closed there
 * takes its window along without asking the application. The inspector of the desktop process can.
 */
export async function closeWindowOf(url: string, inspector: string): Promise<void> {
  const expression = `
    process.getBuiltinModule('module').createRequire(process.execPath)('electron')
      .BrowserWindow.getAllWindows()
      .find((window) => window.webContents.getURL() === ${JSON.stringify(url)})
      .close()`;
  const socket = new WebSocket(inspector);
  await once(socket, 'open');
  socket.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params: { expression } }));
  const [answer] = await once(socket, 'message');
  socket.close();
  const { exceptionDetails } = JSON.parse(String(answer)).result;
  if (exceptionDetails) throw new Error(exceptionDetails.exception.description);
}
