/** What the tests of this server share: a company of their own, and an employee's way to ask it. */
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { controlsOf } from './client';
import { PASSWORD } from './demo/people';
import { type Company, startCompany } from './index';

export { PASSWORD };

export const INES = 'ines.halvorsen@tarnfield.com';
export const OWEN = 'owen.treharne@tarnfield.com';
export const JOOST = 'joost.vandermeulen@tarnfield.com';
export const DEVICE = { platform: 'desktop_macos', device_id: 'mac-of-the-tests' };

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
export type Answer = { status: number; body: any };

export function testCompany() {
  let company: Company;
  beforeAll(async () => {
    company = await startCompany();
  });
  beforeEach(() => controlsOf(company.url).reset());
  afterAll(() => company.stop());

  async function ask(method: string, path: string, body?: object, token?: string): Promise<Answer> {
    const answer = await fetch(`${company.url}/api/v1/employee${path}`, {
      method,
      headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
      body: body && JSON.stringify(body),
    });
    return { status: answer.status, body: await answer.json() };
  }

  return {
    ask,
    get company() {
      return company;
    },
    get controls() {
      return controlsOf(company.url);
    },
    async signIn(email = INES): Promise<string> {
      return (await ask('POST', '/login', { email, password: PASSWORD, ...DEVICE })).body.token;
    },
  };
}
