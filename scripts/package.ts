/** Builds the installers of this system into `release/`. */
import { build as buildInstallers } from 'electron-builder';
import { build, root } from './build';
import { packaging } from './packaging';

function setting(name: string, meaning: string): string {
  const value = process.env[name];
  if (value) return value;
  console.error(`Set ${name}: ${meaning}.`);
  process.exit(1);
}

/** A packaged application signs people in and takes its updates over encrypted connections only. */
function secureAddress(name: string, meaning: string): string {
  const value = setting(name, meaning);
  if (value.startsWith('https://')) return value;
  console.error(`${name} has to begin with https://`);
  process.exit(1);
}

secureAddress('RIVIVE_API_HOST', 'the origin of the employee API, such as https://api.example.com');
secureAddress('RIVIVE_WEBSITE', 'the origin of the website, where people make workspaces');
secureAddress('RIVIVE_ICON_SERVICE', 'the address of the service that draws the icons of projects');
const updateFeed = secureAddress('RIVIVE_UPDATE_FEED', 'the address of the update feed');
const publisher = setting('RIVIVE_PUBLISHER', 'the name in the certificate that signs the Windows build');

await build();
await buildInstallers({ projectDir: root, config: packaging({ updateFeed, publisher }), publish: 'never' });
