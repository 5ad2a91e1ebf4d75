/** An invoice from the hours of a project to its end, in the application and in a plain browser. */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openBrowser, startCompanyWithInterface } from './browser';
import { launch } from './launch';
import { INES, sendSignIn, signIn } from './sign-in';

let company: Company;

beforeEach(async () => {
  company = await startCompanyWithInterface();
  return () => company.stop();
});

/** `takeDocument` answers the bytes of the document that the click leads to. */
async function liveOfAnInvoice(page: Page, takeDocument: (click: () => Promise<void>) => Promise<Buffer>) {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.getByRole('link', { name: 'Invoice' }).click();

  await button('Create Invoice').click();
  await page.getByLabel('Name *').fill('Ardle Harbour Authority');
  await page.getByLabel('Project').selectOption('River board');
  await page.getByLabel('Hours of line 2').waitFor();
  await page.getByLabel('Hourly Rate').fill('68');
  const leaveByLink = () => page.getByRole('link', { name: 'Home' }).click();
  const goBack = () => page.evaluate(() => history.back());
  for (const leave of [leaveByLink, goBack]) {
    await leave();
    await page.getByRole('link', { name: 'Invoice' }).click();
    await expect.poll(() => page.getByLabel('Name *').inputValue()).toBe('Ardle Harbour Authority');
  }
  const account = 'Tarn Valley Bank\nAccount    4471 0293\nSort code  08-55-12';
  await page.getByLabel('Payment Details').fill(account);
  await button('Submit Invoice').click();
  const row = page.getByRole('row', { name: 'INV-0039' });
  await row.getByText('$527.00').waitFor();

  await button('Actions for INV-0039').click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByLabel('Hours of line 2').click();
  await page.keyboard.type('2.5');
  await button('Update Invoice').click();
  await row.getByText('$612.00').waitFor();

  await row.getByText('Ardle Harbour Authority').click();
  expect(await page.getByRole('article').innerText()).toContain(account);
  const document = await takeDocument(() => button('Download PDF').click());
  expect(document.toString('latin1')).toMatch(/^%PDF.*Total \$612\.00/s);
  await page.getByText('INV-0039.pdf saved successfully').waitFor();

  await button('Delete').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await page.getByText('INV-0038').waitFor();
  expect(await row.count()).toBe(0);
}

test('in the application, its document is saved where the employee chooses', async ({ skip }) => {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-invoice-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const app = await launch({ api: company.url });
  onTestFinished(app.stop);
  const { shell } = app;
  if (!shell) return skip('Nobody can answer the save dialog of Electron');
  await liveOfAnInvoice(await signIn(app), async (click) => {
    const path = join(folder, 'march.pdf');
    await shell.choose({ saveDialog: path });
    await click();
    await expect.poll(() => existsSync(path)).toBe(true);
    return readFileSync(path);
  });
});

test('in a browser, it is a download', async () => {
  const { page, close } = await openBrowser();
  onTestFinished(close);
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await liveOfAnInvoice(page, async (click) => {
    const [download] = await Promise.all([page.waitForEvent('download'), click()]);
    expect(download.suggestedFilename()).toBe('invoice-INV-0039.pdf');
    return readFileSync(await download.path());
  });
});

test('one just like another is sent as well, and again after a request that was lost', async () => {
  const { as, fault } = controlsOf(company.url);
  const { page, close } = await openBrowser();
  onTestFinished(close);
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const write = async () => {
    await button('Create Invoice').click();
    await page.getByLabel('Name *').fill('Ardle Harbour Authority');
    await page.getByLabel('Hourly Rate').fill('60');
    await button('Add Item').click();
    await page.getByLabel('Description of line 1').fill('Gauges');
    await page.getByLabel('Hours of line 1').fill('0,250');
    await page.getByLabel('Payment Details').fill('Tarn Valley Bank');
    await button('Submit Invoice').click();
  };
  await page.getByRole('link', { name: 'Invoice' }).click();
  await write();
  await page.getByRole('row', { name: 'INV-0039' }).getByText('$15.00').waitFor();

  await fault({ path: '/billing-invoices', method: 'POST', cut: 'request' });
  await write();
  await page.getByText('Network error. Please check your connection.').waitFor();
  await button('Submit Invoice').click();
  await page.getByRole('row', { name: 'INV-0040' }).getByText('$15.00').waitFor();
  const { data } = await as<{ data: { data: { total: string }[] } }>(INES, 'GET', '/billing-invoices');
  expect(data.data.filter(({ total }) => total === '15.00')).toHaveLength(2);
});

test('before anything is replaced that was written on another device, it is shown above the button', async () => {
  const { page, close } = await openBrowser();
  onTestFinished(close);
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Invoice' }).click();
  await page.getByRole('button', { name: 'Actions for INV-0038' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByLabel('Notes').fill('Paid by train');
  await controlsOf(company.url).as(INES, 'PUT', '/billing-invoices/38', {
    to_name: 'Ardle Harbour Authority',
    issue_date: '2027-01-02',
    hourly_rate: 72,
    discount_type: 'none',
    discount_value: 0,
    items: [{ description: 'First workshop', hours: 6, rate: 72 }],
    payment_details: 'Tarn Valley Bank',
    notes: 'Paid at the office',
  });
  await page.getByLabel('Name *').press('End');
  await page.getByRole('button', { name: 'Update Invoice' }).click();
  const told = page.getByText('Changed elsewhere meanwhile to “Paid at the office”');
  await told.waitFor();
  const isSeen = await told.evaluate((text) => {
    const { x, y, height } = text.getBoundingClientRect();
    return document.elementFromPoint(x + 9, y + height / 2) === text;
  });
  expect(isSeen).toBe(true);
});
