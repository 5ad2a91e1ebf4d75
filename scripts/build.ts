/** Builds the interface, the desktop process and the stand-in shell into `dist/`, unless they are up to date. */
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BuildOptions, OutputOptions, RolldownOutput } from 'rolldown';
import { EMOJI_PACKAGES } from './emoji';
import { installedDependencies, licences, shippedPackages } from './licences';

export const root = fileURLToPath(new URL('..', import.meta.url));
/**
 * Carries two facts for isUpToDate: its text is the inputs of the last full build, its
 * modification time the moment that build began.
 */
const stamp = join(root, 'dist/.built');
/**
 * Files or folders, relative to the root, whose modification times decide whether to rebuild. An
 * input left out of this list can change without causing a build.
 */
const sources = [
  'bridge',
  'desktop',
  'ui',
  'public',
  'standin/electron',
  'scripts/build.ts',
  'scripts/emoji',
  'scripts/licences.ts',
  'package-lock.json',
  'vite.config.ts',
];

/**
 * One collector shared by the main desktop bundle, the interface and the interface's workers, so
 * that build can ask it for the names from all of them together.
 */
const bundled = shippedPackages();

const filesIn = (folder: string): string[] =>
  readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name));

/** What the build writes into the desktop process, as if it were in the environment. */
const settings = () => ({
  BUILD_API_HOST: process.env.RIVIVE_API_HOST,
  BUILD_REALTIME_HOST: process.env.RIVIVE_REALTIME_HOST,
  BUILD_WEBSITE: process.env.RIVIVE_WEBSITE,
  BUILD_ICON_SERVICE: process.env.RIVIVE_ICON_SERVICE,
  // A remembered sign-in can only be read by a build with the same salt.
  BUILD_CREDENTIALS_SALT: process.env.RIVIVE_CREDENTIALS_SALT || 'tarn',
});

/** All that the result depends on besides the sources. */
const buildInputs = () => JSON.stringify([settings(), process.env.VITE_RECAPTCHA_SITE_KEY]);

/**
 * The stamp must exist, hold exactly the present inputs and be newer than every source. The
 * comparison is strict: a file modified in the very millisecond the build began counts as changed.
 */
function isUpToDate(): boolean {
  if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== buildInputs()) return false;
  const built = statSync(stamp).mtimeMs;
  return sources
    .flatMap((source) => (statSync(join(root, source)).isDirectory() ? filesIn(source) : join(root, source)))
    .every((file) => statSync(file).mtimeMs < built);
}

function desktopBundles(): BuildOptions[] {
  const { dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
  // Dependencies from package.json stay imports that are resolved at run time. The pattern matches
  // "electron" and "electron/main", but not a package such as "electron-store".
  const external = [/^electron(\/|$)/, ...Object.keys(dependencies)];
  // Every file under desktop/ ending in "worker.ts", in either case, becomes an entry of its own
  // beside main. The output is named after the file alone, so two workers in different folders
  // need different names.
  const workers = filesIn('desktop').filter((file) => /worker\.ts$/i.test(file));
  const forNode = { platform: 'node', external, cwd: root, logLevel: 'warn' } satisfies BuildOptions;
  // Values are pasted into the code as source text, hence the quoting. JSON.stringify gives
  // undefined for an unset variable, which then becomes the bare word undefined rather than a
  // string.
  const define = Object.fromEntries(
    Object.entries(settings()).map(([name, value]) => [
      `process.env.${name}`,
      JSON.stringify(value) ?? 'undefined',
    ]),
  );
  return [
    {
      ...forNode,
      transform: { define },
      plugins: [bundled.plugin],
      input: {
        main: 'desktop/main/index.ts',
        ...Object.fromEntries(workers.map((file) => [basename(file, '.ts'), file])),
      },
      output: { dir: 'dist/desktop', format: 'esm', chunkFileNames: '[name]-[hash].js' },
    },
    // A sandboxed preload script is a single CommonJS file.
    ...['desktop/preload/preload.ts', 'desktop/not-started/splash-preload.ts'].map(
      (input): BuildOptions => ({
        ...forNode,
        input,
        output: { file: `dist/desktop/${basename(input, '.ts')}.cjs`, format: 'cjs' },
      }),
    ),
    {
      ...forNode,
      input: 'standin/electron/index.ts',
      output: { file: 'dist/standin/electron.cjs', format: 'cjs' },
    },
    // What the stand-in shell puts into the two worlds of a page.
    ...['page-world', 'preload-world'].map(
      (name): BuildOptions => ({
        cwd: root,
        logLevel: 'warn',
        input: `standin/electron/page/${name}.ts`,
        output: { file: `dist/standin/${name}.js`, format: 'iife' },
      }),
    ),
  ];
}

/**
 * The path is relative to the root and already includes the dist folder.
 */
type BuiltFile = [path: string, content: string | Uint8Array];

const filesOf = (folder: string, { output }: RolldownOutput): BuiltFile[] =>
  output.map((file) => [join(folder, file.fileName), file.type === 'chunk' ? file.code : file.source]);

/**
 * Bundles in memory, so the files on disk stay as they are until replace runs. Importing rolldown
 * here spares a start that finds everything up to date from loading it.
 */
async function bundleDesktop(): Promise<BuiltFile[]> {
  const { build: bundle } = await import('rolldown');
  const bundles = desktopBundles().map(async (options) => {
    // Options name either a folder or a single file. For dist/standin/electron.cjs the folder
    // becomes dist/standin, and filesOf appends the file name again.
    const { dir, file = '' } = options.output as OutputOptions;
    return filesOf(dir ?? dirname(file), await bundle({ ...options, write: false }));
  });
  return (await Promise.all(bundles)).flat();
}

async function bundleInterface(): Promise<BuiltFile[]> {
  const vite = await import('vite');
  const bundle = await vite.build({
    root: join(root, 'ui'),
    configFile: join(root, 'vite.config.ts'),
    logLevel: 'warn',
    plugins: [bundled.plugin],
    worker: { plugins: () => [bundled.plugin] },
    build: { write: false },
  });
  return filesOf('dist/spa', bundle as RolldownOutput);
}

/**
 * Removes the whole folder first, because file names with a hash change between builds and old
 * ones would pile up. The folder says only what to clear; the paths in files count from the root,
 * so they should lie inside it.
 */
function replace(folder: string, files: BuiltFile[]): void {
  rmSync(join(root, folder), { recursive: true, force: true });
  for (const [path, content] of files) {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    writeFileSync(join(root, path), content);
  }
}

/**
 * Bundles without asking isUpToDate and replaces dist/desktop alone, leaving the interface, the
 * licences and the stamp as they were.
 */
export async function buildDesktop(): Promise<void> {
  replace('dist/desktop', await bundleDesktop());
}

export async function build(): Promise<void> {
  if (isUpToDate()) return;
  const began = new Date();
  const files = (await Promise.all([bundleDesktop(), bundleInterface()])).flat();
  // Another start may have built the same meanwhile, and be running from there.
  if (isUpToDate()) return;
  // This also deletes the old stamp. A build that breaks off before the new one is written
  // therefore leaves none, and the next start builds again.
  replace('dist', files);
  cpSync(join(root, 'public'), join(root, 'dist/spa'), { recursive: true });
  // The bundled names are read after both bundles have finished, since the collecting plugin takes
  // part in them.
  const packages = [...bundled.names(), ...installedDependencies(root), ...EMOJI_PACKAGES];
  writeFileSync(join(root, 'dist/licences.txt'), licences(root, packages));
  writeFileSync(stamp, buildInputs());
  // What was changed while it was being built is not in it.
  utimesSync(stamp, began, began);
}

// Builds when started as a script; importing this module, as the benches do, does not set it off.
if (process.argv[1] === fileURLToPath(import.meta.url)) await build();
