import type { Configuration } from 'electron-builder';

/** What only a released build has. */
export interface Release {
  /** Where released versions are published and the updater looks for them. */
  updateFeed: string;
  /** The name in the certificate that signs the Windows build; the updater refuses anything else. */
  publisher?: string;
}

/** Without a release, it makes a trial build: unsigned, and without an updater. */
export const packaging = (release?: Release): Configuration => ({
  appId: 'com.rivive.app',
  productName: 'Rivive',
  directories: { output: release ? 'release' : 'release/trial', buildResources: 'build' },
  // Of the native packages for macOS, each processor gets its own.
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the packaging tool puts the processor in
  files: ['package.json', 'dist/desktop/**', 'dist/spa/**', '!**/*-darwin-!(${arch}|universal)/**'],
  extraResources: [
    // The icons of notifications, which the system reads from the disk.
    { from: 'public/assets', to: 'public/assets' },
    { from: 'dist/licences.txt', to: 'licences.txt' },
  ],
  asarUnpack: ['**/*.node', 'node_modules/@img/**'],
  // All native packages come built.
  npmRebuild: false,
  publish: release ? { provider: 'generic', url: release.updateFeed } : null,
  // Pre-releases stand in the same feed as releases, where every installed application finds them.
  detectUpdateChannel: false,
  forceCodeSigning: release !== undefined,
  win: { target: 'nsis', signtoolOptions: { publisherName: release?.publisher } },
  nsis: { oneClick: true, perMachine: false },
  mac: {
    category: 'public.app-category.business',
    // The updater reads the zip archive, people the disk image. One run for both processors, as each run writes a feed anew.
    target: ['dmg', 'zip'].map((target) => ({ target, arch: ['x64', 'arm64'] })),
    ...(!release && { identity: null }),
    hardenedRuntime: true,
    entitlements: 'build/entitlements.mac.plist',
    entitlementsInherit: 'build/entitlements.mac.plist',
    extendInfo: {
      NSMicrophoneUsageDescription: 'Rivive uses the microphone for calls and voice notes.',
      NSCameraUsageDescription: 'Rivive uses the camera for profile pictures.',
      NSAppleEventsUsageDescription: 'Rivive records the web page in front while you are at work.',
    },
  },
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    enableCookieEncryption: true,
    enableEmbeddedAsarIntegrityValidation: true,
    onlyLoadAppFromAsar: true,
    grantFileProtocolExtraPrivileges: false,
    // Setting fuses breaks the signature that Electron comes with, and Apple's processors run no program without one.
    resetAdHocDarwinSignature: true,
  },
});
