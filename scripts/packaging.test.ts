import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { packaging } from './packaging';

const require = createRequire(import.meta.url);

test('the packaging tool accepts the configuration, and the files that it names are there', async () => {
  const { validateConfiguration } = require('app-builder-lib/out/util/config/config');
  const config = packaging({ updateFeed: 'https://updates.example.com/rivive', publisher: 'Rivive' });
  await expect(validateConfiguration(config, { isEnabled: false })).resolves.toBeUndefined();
  for (const file of [config.mac?.entitlements, 'public/assets', 'build'])
    expect(existsSync(`${file}`)).toBe(true);
});
