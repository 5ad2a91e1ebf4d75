import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { emoji } from './scripts/emoji/index.ts';

const OF_THE_INTERFACE = /\/ui\/.+\/[^/]+\.tsx?$/;

/** The files that the first screens wait for; see `codeSplitting`. */
const AT_START = new Set(['index', 'main', 'sign-in', 'frame', 'home']);

/**
 * Settings of a build: the employee API's origin, a realtime service of one's own, the website and the service that
 * draws the icons of projects. A build without them takes all from whoever serves the page, and only such a build may speak to this machine without encryption.
 */
const api = process.env.RIVIVE_API_HOST;
const realtime = process.env.RIVIVE_REALTIME_HOST;
const website = process.env.RIVIVE_WEBSITE;
const icons = process.env.RIVIVE_ICON_SERVICE;

function contentSecurityPolicy(development: boolean): string {
  const local = api?.startsWith('https:') ? '' : ' http://127.0.0.1:* http://localhost:*';
  const localSockets = api?.startsWith('https:') ? '' : ' ws://127.0.0.1:* ws://localhost:*';
  const humanCheck = process.env.VITE_RECAPTCHA_SITE_KEY
    ? 'https://www.google.com/recaptcha/ https://www.gstatic.com/recaptcha/'
    : '';
  return [
    "default-src 'self'",
    "base-uri 'self'",
    // The development server puts its refresh code into the page itself.
    `script-src 'self' ${humanCheck}${development ? " 'unsafe-inline'" : ''}`,
    "style-src 'self' 'unsafe-inline'",
    `img-src 'self' blob: data: https:${local}`,
    `media-src 'self' blob: data: https:${local}`,
    "font-src 'self' data:",
    "worker-src 'self' blob:",
    `connect-src 'self' blob: data: https: wss:${local}${localSockets}`,
    // Videos that are linked in messages play there.
    `frame-src ${humanCheck} https://www.youtube-nocookie.com`,
    "object-src 'none'",
    "form-action 'none'",
  ].join('; ');
}

/** A module that is imported for its effects alone is left out below, without a word. */
const refuseLostImports = (): Plugin => ({
  name: 'refuse-lost-imports',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: OF_THE_INTERFACE },
    handler(code, id) {
      const lost = /^import '(\..+)(?<!\.css)';$/m.exec(code)?.[1];
      if (lost)
        this.error(
          `${id} imports '${lost}' for its effects alone, which a build leaves out. Call something that it exports.`,
        );
    },
  },
});

export default defineConfig(({ command }) => ({
  root: 'ui',
  base: './',
  publicDir: '../public',
  plugins: [
    react(),
    tailwindcss(),
    emoji(),
    refuseLostImports(),
    {
      name: 'page-head',
      transformIndexHtml: () => [
        {
          tag: 'meta',
          injectTo: 'head-prepend',
          attrs: {
            'http-equiv': 'Content-Security-Policy',
            content: contentSecurityPolicy(command === 'serve'),
          },
        },
        {
          tag: 'meta',
          injectTo: 'head',
          attrs: {
            name: 'rivive:servers',
            content: api ? JSON.stringify({ api, realtime, website, icons }) : '',
          },
        },
      ],
    },
  ],
  // The library's own entry is its development build, with the warnings for developers.
  resolve: {
    alias:
      command === 'build'
        ? [
            {
              find: /^react-router$/,
              replacement: fileURLToPath(
                new URL('node_modules/react-router/dist/production/index.mjs', import.meta.url),
              ),
            },
          ]
        : [],
  },
  server: { host: '127.0.0.1', port: 5500, strictPort: true },
  build: {
    outDir: '../dist/spa',
    emptyOutDir: true,
    target: 'chrome142',
    // Whoever starts the application waits for the first screens, so all their parts load at once.
    modulePreload: {
      polyfill: false,
      resolveDependencies: (part, parts) => (/(Login|Home)Page/.test(part) ? parts : []),
    },
    rolldownOptions: {
      output: {
        // The browser compiles a screen's functions while it loads the file, not each when it is first called: whoever opens
        // the screen would wait for that. What the start needs stays as it is.
        postBanner: ({ name, moduleIds }) =>
          !AT_START.has(name) && moduleIds.some((id) => OF_THE_INTERFACE.test(id))
            ? '//# allFunctionsCalledOnLoad'
            : '',
        codeSplitting: {
          // Each takes along what it needs and no group above it has. Left to itself, a build makes a file of every few
          // modules that the same screens share: Home waited for forty of them.
          groups: [
            { name: 'main', tags: ['$initial'] },
            {
              name: 'sign-in',
              test: /\/(sign-in\/LoginPage|shell\/ShowToastListener|shell\/AboutDialogHost)\.tsx$/,
            },
            { name: 'frame', test: /\/ui\/app\/Frame\.tsx$/ },
            { name: 'home', test: /\/ui\/attendance\/HomePage\.tsx$/ },
            // Small parts that every window starts with.
            {
              name: 'background',
              test: /\/(KeyboardShortcuts|ShortenedTextNotice|WriteOn|use-write-on|HeartbeatRunner|ImageCacheSettings|PresenceRunner|NotificationsHost|in-call|group-names)\.tsx?$/,
            },
          ],
        },
      },
      treeshake: {
        // Whoever takes one thing from a room's index loads that thing, not the room. In return, a module of the
        // interface that is imported for its effects alone is left out.
        moduleSideEffects: [{ test: OF_THE_INTERFACE, sideEffects: false }],
        // It gives a library's functions their names, for developers: what nothing uses would stay for that.
        manualPureFunctions: ['__name'],
      },
    },
  },
  test: {
    root: '.',
    passWithNoTests: false,
    silent: 'passed-only',
    // A busy machine is slow, not wrong.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'ui',
          include: ['ui/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: 'ui/test-setup.ts',
        },
      },
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{bridge,desktop,standin,scripts}/**/*.test.ts'],
          environment: 'node',
          env: { RIVIVE_DIALECT: '' },
        },
      },
      {
        extends: true,
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          environment: 'node',
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 30_000 } },
          maxWorkers: 3,
          globalSetup: 'e2e/dialect.ts',
          setupFiles: 'e2e/on-failure.ts',
          // What has failed is looked at before the test's own hooks end the application.
          sequence: { hooks: 'list' },
        },
      },
    ],
  },
}));
