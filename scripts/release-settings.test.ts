import { expect, it } from 'vitest';
import { missingSettings } from './release-settings';

const SERVERS = {
  RIVIVE_API_HOST: 'https://api.example.com',
  RIVIVE_WEBSITE: 'https://example.com',
  RIVIVE_ICON_SERVICE: 'https://icons.example.com',
};
const RELEASE = { ...SERVERS, RIVIVE_UPDATE_FEED: 'https://updates.example.com' };
const NOTARISED = { APPLE_ID: 'a', APPLE_APP_SPECIFIC_PASSWORD: 'b', APPLE_TEAM_ID: 'c' };

it.each<[platform: NodeJS.Platform, settings: object, missing: string[]]>([
  ['linux', RELEASE, []],
  ['linux', { ...RELEASE, RIVIVE_WEBSITE: 'http://example.com' }, ['RIVIVE_WEBSITE has to begin']],
  ['win32', RELEASE, ['Set WIN_CSC_LINK or CSC_LINK', 'Set RIVIVE_PUBLISHER']],
  ['win32', { ...RELEASE, CSC_LINK: 'cert.pfx', RIVIVE_PUBLISHER: 'Rivive' }, []],
  [
    'darwin',
    { ...RELEASE, APPLE_ID: 'a' },
    ['Set CSC_LINK or CSC_NAME', 'Set APPLE_API_KEY + APPLE_API_KEY_ID'],
  ],
  ['darwin', { ...RELEASE, ...NOTARISED, CSC_NAME: 'Rivive' }, []],
])('a release for %s with the settings %j lacks %j', (platform, settings, missing) => {
  const lines = missingSettings(settings as NodeJS.ProcessEnv, platform, false);
  expect(lines).toEqual(missing.map((start) => expect.stringContaining(start)));
});

it('a trial build needs the servers only', () => {
  expect(missingSettings(SERVERS as unknown as NodeJS.ProcessEnv, 'darwin', true)).toEqual([]);
  expect(missingSettings({} as NodeJS.ProcessEnv, 'win32', true)).toHaveLength(3);
});
