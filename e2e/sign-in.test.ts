/** The roads by which an employee gets from the sign-in window into the main window, and back. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, sendSignIn } from './sign-in';

const JOOST = 'joost.vandermeulen@tarnfield.com';
let app: ApplicationAtCompany;

interface Profile {
  data: { storageSettings: { secret: string } };
}

// One application serves all tests of this file, so what a test leaves on the disk or in the form
// is still there for the next one. The last test depends on that.
beforeAll(async () => {
  app = await launchAtCompany();
});
/**
 * Goes through the profile menu, confirms, and returns once the main window has closed. It runs
 * after each test and needs an open main window, so a test has to end with somebody signed in.
 */
async function signOut(): Promise<void> {
  const main = await app.window('index.html');
  await main.getByRole('button', { name: 'Open profile menu' }).click();
  await main.getByRole('menuitem', { name: 'Sign out' }).click();
  // On its way out the main window shows the form as well.
  const gone = main.waitForEvent('close');
  // The wait for the close is set up before this click, because a close that came first would be
  // missed.
  await main.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
  await gone;
}
afterEach(signOut);
// If the launch fails there is no application to stop, and the question mark keeps that first
// error from being followed by a second.
afterAll(() => app?.stop());

/**
 * Without a password, undefined is handed on and the default of `sendSignIn` takes its place. It
 * returns right after Enter without waiting for an outcome, so that a test can go on to a code, a
 * choice or a refusal.
 */
async function signIn(email: string, password?: string): Promise<Page> {
  const page = await app.window('#/login');
  await sendSignIn(page, email, password);
  return page;
}

/**
 * The name is part of the button that is waited for, so the main window of another employee would
 * not pass.
 */
const signedInAs = async (name: string) => {
  await app.windowGone('#/');
  const main = await app.window('index.html');
  await main.getByRole('button', { name: `${name}, online. Open profile menu` }).waitFor();
  return main;
};

test('the mailed code takes the session over from another device', async () => {
  const page = await signIn(JOOST);
  await page.getByText('Verify this device').waitFor();
  // The code is typed at the keyboard and not into a field, so it arrives only if the window has
  // put the focus in the right place itself.
  await page.keyboard.type(`${await app.controls.lastCode(JOOST)}`);
  await page.keyboard.press('Enter');
  await signedInAs('Joost van der Meulen');
});

test('an employee of two companies chooses one in the sign-in window', async () => {
  const page = await signIn('rosalind.pike@tarnfield.com');
  await page.getByRole('button', { name: 'Godavari Rivers' }).click();
  const main = await signedInAs('Rosalind Pike');
  await main.getByText('Godavari Rivers').waitFor();
});

test('nothing that was shown in a session, or opens it, is left on the disk for whoever comes next', async () => {
  await signIn(INES);
  const main = await signedInAs('Ines Halvorsen');
  // Listening starts before the click that may cause the request. The first request with an
  // authorization header yields the token of this session.
  const asking = main.waitForRequest((request) => 'authorization' in request.headers());
  await main.getByRole('link', { name: 'Chat' }).click();
  const token = (await asking).headers().authorization?.replace('Bearer ', '') ?? '';
  await main.getByRole('textbox', { name: 'Message', exact: true }).waitFor();
  // Compares the bytes of each file under the user data, at any depth, so a text is found in
  // databases and caches too, provided it lies there uncompressed.
  const filesWith = (text: string) =>
    readdirSync(app.userData, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name))
      .filter((file) => readFileSync(file).includes(text));
  // The signed address of a picture, and the key that signs.
  await expect.poll(() => filesWith('X-Amz-Signature').length).toBeGreaterThan(0);
  // The poll above had to find something first: without it, an empty result after signing out
  // could also come from a picture that was never stored.
  const { data } = await app.controls.as<Profile>(INES, 'GET', '/profile');
  await signOut();
  // Comparing with an empty list, and not with a length of 0, makes a failure name the files.
  await expect.poll(() => filesWith('X-Amz-Signature')).toEqual([]);
  for (const secret of [token, data.storageSettings.secret]) expect(filesWith(secret)).toEqual([]);
  // The sign-out after each test needs a session, and this test has already ended its own.
  await signIn(INES);
  await signedInAs('Ines Halvorsen');
});

test('a refused sign-in keeps what was typed, and the next one opens the main window', async () => {
  const page = await signIn(INES, 'wrong');
  await page.getByText('The email or password is incorrect.').waitFor();
  expect(await page.getByLabel('Email Address').inputValue()).toBe(INES);
  // Ticked before the second attempt, which fills both fields again and sends them. The next test
  // finds what this leaves behind.
  await page.getByLabel('Remember me').check();
  await signIn(INES);
  await signedInAs('Ines Halvorsen');
});

test('anyone who wished to be remembered finds the form filled, its password hidden, and signs in with one key', async () => {
  const page = await app.window('#/login');
  await expect.poll(() => page.getByLabel('Email Address').inputValue()).toBe(INES);
  // On a shared computer it may be somebody else who looks.
  expect(await page.getByLabel('Show password').isDisabled()).toBe(true);
  // Nothing is typed before Enter, so the password that goes out is the remembered one.
  await page.getByLabel('Password', { exact: true }).press('Enter');
  await signedInAs('Ines Halvorsen');
});
