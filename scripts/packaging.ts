import type { Configuration } from 'electron-builder';

export interface PackageSettings {
  /** Where released versions are published and the updater looks for them. */
  updateFeed: string;
  /** The name in the certificate that signs the Windows build; the updater refuses anything else. */
  publisher: string;
}

export const packaging = ({ updateFeed, publisher }: PackageSettings): Configuration => ({
  appId: 'com.rivive.app',
  productName: 'Rivive',
  directories: { output: 'release', buildResources: 'build' },
  files: ['package.json', 'dist/desktop/**', 'dist/spa/**'],
  // The icons of notifications, which the system reads from the disk.
  extraResources: [{ from: 'public/assets', to: 'public/assets' }],
  asarUnpack: ['**/*.node', 'node_modules/@img/**'],
  publish: { provider: 'generic', url: updateFeed },
  // Pre-releases stand in the same feed as releases, where every installed application finds them.
  detectUpdateChannel: false,
  win: { target: 'nsis', signtoolOptions: { publisherName: publisher } },
  nsis: { oneClick: true, perMachine: false },
  mac: {
    category: 'public.app-category.business',
    // The updater reads the zip archive, people the disk image.
    target: ['dmg', 'zip'],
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
  },
});
