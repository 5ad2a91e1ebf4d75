import { createCipheriv, scryptSync } from 'node:crypto';
import { chmodSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { hostname, tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { expectMode } from '../utils/test-file-mode';
import { CredentialManager } from './CredentialManager';

vi.mock('node:os', async (load) => {
  const os = await load<typeof import('node:os')>();
  return { ...os, hostname: vi.fn(os.hostname), userInfo: vi.fn(os.userInfo) };
});

let folder: string;
const file = () => join(folder, 'deep/.rivive-creds');
const open = (key = 'glen') => {
  vi.stubEnv('RIVIVE_ENCRYPTION_KEY', key);
  vi.stubEnv('BUILD_CREDENTIALS_SALT', 'salt');
  return new CredentialManager(join(folder, 'deep'));
};

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'credentials-'));
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.mocked(hostname).mockReset();
  rmSync(folder, { recursive: true });
});

/** A line of the file as the format describes it, made without the store. */
function line(text: string): string {
  const vector = Buffer.alloc(16, 7);
  const cipher = createCipheriv('aes-256-cbc', scryptSync('glen', 'salt', 32), vector);
  return `${vector.toString('hex')}:${cipher.update(text, 'utf8', 'hex')}${cipher.final('hex')}`;
}

it('remembers one sign-in across restarts, readable by its owner only', () => {
  expect(open().loadCredentials()).toEqual({ success: false, message: 'No saved credentials' });
  expect(open().saveCredentials('ines@tarnfield.com', 'kèssock')).toEqual({ success: true });
  const first = readFileSync(file(), 'utf8');
  chmodSync(file(), 0o644);
  open().saveCredentials('ines@tarnfield.com', 'kèssock');

  expect(first).toMatch(/^[0-9a-f]{32}:([0-9a-f]{32})+$/);
  expect(readFileSync(file(), 'utf8')).not.toBe(first);
  expectMode(file(), 0o600);
  expect(readdirSync(join(folder, 'deep'))).toEqual(['.rivive-creds']);
  expect(open().loadCredentials()).toEqual({
    success: true,
    email: 'ines@tarnfield.com',
    password: 'kèssock',
  });

  expect(open().clearCredentials()).toEqual({ success: true });
  expect(open().clearCredentials()).toEqual({ success: true });
  expect(open().hasCredentials()).toBe(false);
});

it('reads a file that another run wrote, with the machine key where none is given', () => {
  open().saveCredentials('a@b.c', 'd');
  writeFileSync(file(), line('{"email":"a@b.c","password":"d"}'));
  expect(open().loadCredentials()).toEqual({ success: true, email: 'a@b.c', password: 'd' });

  open('').saveCredentials('a@b.c', 'd');
  vi.mocked(hostname).mockReturnValue('Tarnfield-2.local');
  expect(open('').loadCredentials()).toMatchObject({ success: true });
  expect(open('other').loadCredentials()).toMatchObject({ success: false });
});

it.each([
  ['no colon', 'abc', expect.any(String)],
  ['a short vector', `ab:${line('{}').slice(33)}`, expect.any(String)],
  ['text that is no record', line('secret'), 'Corrupted credentials file'],
  ['a record without password', line('{"email":"a@b.c"}'), 'Invalid credentials format'],
  ['nothing', line('null'), 'Invalid credentials format'],
])('deletes a file with %s and says why it could not be read', (_, content, error) => {
  open().saveCredentials('a@b.c', 'd');
  writeFileSync(file(), content);
  expect(open().loadCredentials()).toEqual({ success: false, error });
  expect(open().hasCredentials()).toBe(false);
});

it('also works for an account without a name', () => {
  vi.mocked(userInfo).mockImplementation(() => {
    throw new Error('uv_os_get_passwd returned ENOENT');
  });
  expect(open('').saveCredentials('ines@tarnfield.com', 'kessock')).toEqual({ success: true });
  expect(open('').loadCredentials()).toMatchObject({ success: true, password: 'kessock' });
});
