/*
 * Opens one small window with a local page once Electron is ready.
 */
import { app, BrowserWindow } from 'electron';

app
  .whenReady()
  .then(() => new BrowserWindow({ width: 500, height: 650 }).loadFile(`${import.meta.dirname}/page.html`));
