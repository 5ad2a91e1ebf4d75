import type { Page } from 'playwright-core';
import type { Application } from './launch';

export const INES = 'ines.halvorsen@tarnfield.com';

/** Sends the sign-in form of a page, also of one in a browser. */
export async function sendSignIn(page: Page, email = INES, password = 'kessock-weir'): Promise<void> {
  await page.getByLabel('Email Address').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.keyboard.press('Enter');
}

/** Signs an employee of the demo company in, and answers the main window. */
export async function signIn(app: Application, email = INES): Promise<Page> {
  await sendSignIn(await app.window('#/login'), email);
  await app.windowGone('#/login');
  const main = await app.window('index.html');
  await main.getByRole('button', { name: 'Open profile menu' }).waitFor();
  return main;
}
