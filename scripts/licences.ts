/** The licences of what is shipped, as the installed packages state them. */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'rolldown';

const LICENCE_FILE = /^(licen[cs]e|copying|notice)/i;
const LICENCE_SECTION = /^#+ licen[cs].*$/im;

/** These packages carry drawings under another licence than their own. */
const DRAWINGS: Record<string, string> = {
  '@twemoji/svg':
    'The drawings: Twemoji, © Twitter, Inc and other contributors, CC-BY 4.0 (https://creativecommons.org/licenses/by/4.0/)',
};

/** The packages that these files belong to. */
const packagesOf = (files: Iterable<string>): string[] =>
  [...files].flatMap(
    (file) => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file.replaceAll('\\', '/'))?.[1] ?? [],
  );

/** Notes the packages of which a build takes something. */
export function shippedPackages() {
  const files = new Set<string>();
  const plugin = {
    name: 'shipped-packages',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle))
        for (const source of file.type === 'chunk' ? file.moduleIds : file.originalFileNames)
          files.add(source);
      // What is imported by its address is in no chunk, and its copy does not say where it is from.
      for (const id of this.getModuleIds()) if (id.endsWith('?url')) files.add(id);
    },
  } satisfies Plugin;
  return { plugin, names: () => packagesOf(files) };
}

/** The packages that the application loads when it runs, with all that they need: whatever of them is installed. */
export function installedDependencies(root: string): string[] {
  const { packages } = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8'));
  const shipped = Object.entries<{ dev?: boolean }>(packages).filter(([path, { dev }]) => path && !dev);
  return packagesOf(shipped.map(([path]) => path).filter((path) => existsSync(join(root, path))));
}

/** One text for all packages; those with the same licence text stand above it together. */
export function licences(root: string, packages: Iterable<string>): string {
  const owners = new Map<string, string[]>();
  for (const name of [...new Set(packages)].sort()) {
    const { title, text } = licenceOf(join(root, 'node_modules', name), name);
    owners.set(text, [...(owners.get(text) ?? []), title]);
  }
  return [...owners]
    .map(([text, titles]) => `${titles.join('\n')}\n\n${text}\n`)
    .join(`\n${'-'.repeat(80)}\n\n`);
}

function licenceOf(folder: string, name: string): { title: string; text: string } {
  const { version, license, homepage = '' } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const files = readdirSync(folder);
  const read = (file: string) => readFileSync(join(folder, file), 'utf8').trim();
  const texts = files.filter((file) => LICENCE_FILE.test(file)).map(read);
  if (texts.length === 0) {
    const readme = files
      .filter((file) => /^readme/i.test(file))
      .map(read)
      .join('\n');
    const section = LICENCE_SECTION.exec(readme);
    texts.push(section ? readme.slice(section.index) : `Licence: ${license}. ${homepage}`.trim());
  }
  if (DRAWINGS[name]) texts.unshift(DRAWINGS[name]);
  return { title: `${name} ${version} (${license})`, text: texts.join('\n\n') };
}
