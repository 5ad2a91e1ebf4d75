/** Takes the pictures of the README from the built interface and the demo company: `npx tsx scripts/take-pictures.ts`. */
import { mkdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import sharp from 'sharp';
import { sendSignIn } from '../e2e/sign-in.ts';
import { startCompany } from '../standin/company/index.ts';
import { findChromium } from '../standin/electron/chromium/find.ts';

/**
 * Paths start from the folder above this script, so the pictures land in the same place whatever
 * folder the command is run from.
 */
const at = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

const company = await startCompany({ interfaceFolder: at('dist/spa') });
const browser = await chromium.launch({ executablePath: findChromium() });
// From here on a failed step still closes the browser and stops the server, since either could
// otherwise keep running after the error.
try {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, reducedMotion: 'reduce' });
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('button', { name: 'No, thanks' }).click();
  await page.getByRole('button', { name: 'Check in' }).click();
  await page.getByRole('button', { name: 'Break' }).waitFor();
  await mkdir(at('pictures'), { recursive: true });

  const take = async (name: string) => {
    // The last click leaves the pointer on a button, and its hover style would show in the
    // picture.
    await page.mouse.move(0, 0);
    // This also passes at once when there is no notification at all.
    await page.getByRole('button', { name: 'Close notification' }).waitFor({ state: 'detached' });
    await page.waitForLoadState('networkidle');
    // What is loaded has still to be decoded and drawn.
    await page.waitForTimeout(2000);
    const picture = sharp(await page.screenshot()).webp({ quality: 80 });
    await picture.toFile(at(`pictures/${name}.webp`));
  };
  await take('home');
  await page.getByRole('link', { name: 'Chat' }).click();
  const chats = page.getByRole('navigation', { name: 'Conversations' });
  await chats.getByRole('button', { name: /gauge-firmware/ }).click();
  // A message of the opened chat has to be on the page first, or the picture could still show the
  // view before it.
  await page.getByText('He leaves at one.').waitFor();
  await take('chat');
} finally {
  await browser.close();
  await company.stop();
}
