/** A meeting from its plan to its end, for two people who live in different zones. */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { INES } from './sign-in';

const MATEUS = 'mateus.barreto@tarnfield.com';
const DISPLAY_ZONE = 'vereda_zerirari_vezuvive';

/** The next Saturday of the display zone or the day after it, as the planner writes them. No other entry covers them. */
function onWeekend(later: 0 | 1) {
  const today = new Date(new Date().toLocaleDateString('en-CA', { timeZone: 'Asia/Karachi' }));
  const days = (6 - today.getUTCDay() || 7) + later;
  const day = new Date(today.getTime() + days * 86_400_000);
  const written = (options: Intl.DateTimeFormatOptions) =>
    day.toLocaleDateString('en-US', { ...options, timeZone: 'UTC' });
  return {
    name: written({ weekday: 'long', month: 'long', day: 'numeric' }),
    date: written({ dateStyle: 'medium' }),
  };
}

test('a meeting stands at one moment for everybody, is moved, and goes', async () => {
  const company = await startCompanyWithInterface();
  onTestFinished(() => company.stop());
  const controls = controlsOf(company.url);
  async function openPlanner(email: string, machine: string, display?: string): Promise<Page> {
    const page = await openFor(email, company, { timezoneId: machine });
    if (display)
      await page.evaluate(([key, zone]) => localStorage.setItem(key, JSON.stringify(zone)), [
        DISPLAY_ZONE,
        display,
      ] as const);
    await page.goto(`${company.url}/planner`);
    return page;
  }
  // Her shift is in London, a third zone. His clock is half an hour ahead of what hers shows.
  const ines = await openPlanner(INES, 'Asia/Tokyo', 'Asia/Karachi');
  const mateus = await openPlanner(MATEUS, 'Asia/Kolkata');
  const press = (name: string | RegExp) => ines.getByRole('button', { name, exact: true }).click();

  await press(`New item on ${onWeekend(0).name}`);
  await ines.getByLabel('Title').fill('Late tea');
  await press(/^Start time/);
  await ines.getByRole('option', { name: '11:30pm' }).click();
  await press('Add Participants');
  await ines.getByRole('option', { name: 'Mateus Barreto' }).click();
  await press('Add description');
  await ines.getByLabel('Description').fill('Agenda:\n1\n2\n3\n4\n5\n6\n7\n8\n9\n10. Keys');
  await press('Back');
  await ines.getByRole('button', { name: 'Save' }).dblclick();
  await ines.getByText('Meeting created').waitFor();
  const planned = (await controls.requests('/calendar/events')).filter(({ method }) => method === 'POST');
  expect(planned).toMatchObject([
    { body: { timezone: 'Europe/London', duration: 15, participant_ids: [104] } },
  ]);

  // He hears of it while he looks at his calendar.
  await mateus.getByRole('button', { name: 'Late tea' }).click();
  const card = mateus.getByRole('region', { name: 'Meeting' });
  await card.getByText(onWeekend(1).date).waitFor();
  await card.getByText('12:00am').waitFor();
  // No line of the agenda waits below an edge.
  const agenda = card.getByText('10. Keys');
  expect(await agenda.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0);

  await press('Late tea');
  await press(/^Start time/);
  await ines.getByRole('option', { name: '9:00pm' }).click();
  await press('Save');
  await card.getByText(onWeekend(0).date).waitFor();
  await card.getByText('9:30pm').waitFor();

  await press('Delete');
  await press('Delete meeting');
  await card.waitFor({ state: 'detached' });
  expect(await mateus.getByRole('button', { name: 'Late tea' }).count()).toBe(0);
});
