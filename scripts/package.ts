/** Builds the installers of this system into `release/`. `--trial`: unsigned ones without updates, to try the application. */
import { statSync } from 'node:fs';
import { relative } from 'node:path';
import { build as buildInstallers } from 'electron-builder';
import { build, root } from './build';
import { installForMac } from './native-packages';
import { packaging } from './packaging';
import { missingSettings } from './release-settings';

const isTrial = process.argv.includes('--trial');
const missing = missingSettings(process.env, process.platform, isTrial);
if (missing.length > 0) {
  console.error(missing.join('\n'));
  if (!isTrial) console.error('\n`npm run package -- --trial` needs no certificate and no update feed.');
  process.exit(1);
}

await build();
if (process.platform === 'darwin') installForMac(root);
const { RIVIVE_UPDATE_FEED: updateFeed = '', RIVIVE_PUBLISHER: publisher } = process.env;
const config = packaging(isTrial ? undefined : { updateFeed, publisher });
const installers = await buildInstallers({ projectDir: root, config, publish: 'never' });
for (const file of installers)
  console.log(`${relative(root, file)}: ${(statSync(file).size / 1e6).toFixed(1)} MB`);
