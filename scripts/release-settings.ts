/** What has to be set in the environment before installers are built. */

interface Need {
  /** Any one of these groups is enough; a group is set when all of its names are. */
  groups: string[][];
  meaning: string;
  isAddress?: boolean;
}

const address = (name: string, meaning: string): Need => ({ groups: [[name]], meaning, isAddress: true });

const SERVERS = [
  address('RIVIVE_API_HOST', 'the origin of the employee API, such as https://api.example.com'),
  address('RIVIVE_WEBSITE', 'the origin of the website, where people make workspaces'),
  address('RIVIVE_ICON_SERVICE', 'the address of the service that draws the icons of projects'),
];

/** Without these, a system warns of the application or refuses to start it, and every update is refused. */
const SIGNING: Partial<Record<NodeJS.Platform, Need[]>> = {
  win32: [
    {
      groups: [['WIN_CSC_LINK'], ['CSC_LINK']],
      meaning: 'the certificate that signs the application and its installer',
    },
    { groups: [['RIVIVE_PUBLISHER']], meaning: 'the name in that certificate' },
  ],
  darwin: [
    {
      groups: [['CSC_LINK'], ['CSC_NAME']],
      meaning: 'the Developer ID certificate, as a file or by its name in the keychain',
    },
    {
      groups: [
        ['APPLE_API_KEY', 'APPLE_API_KEY_ID', 'APPLE_API_ISSUER'],
        ['APPLE_ID', 'APPLE_APP_SPECIFIC_PASSWORD', 'APPLE_TEAM_ID'],
        ['APPLE_KEYCHAIN_PROFILE'],
      ],
      meaning: 'the account that has the application notarised',
    },
  ],
};

/** Says what is still to be set: a line for each need. A trial build is neither signed nor updated. */
export function missingSettings(
  environment: NodeJS.ProcessEnv,
  platform: NodeJS.Platform,
  isTrial: boolean,
): string[] {
  const feed = address('RIVIVE_UPDATE_FEED', 'the address of the update feed');
  const needs = isTrial ? SERVERS : [...SERVERS, feed, ...(SIGNING[platform] ?? [])];
  return needs.flatMap(({ groups, meaning, isAddress }) => {
    const names = groups.map((group) => group.join(' + ')).join(' or ');
    if (!groups.some((group) => group.every((name) => environment[name])))
      return [`Set ${names}: ${meaning}.`];
    // A packaged application signs people in and takes its updates over encrypted connections only.
    return isAddress && !environment[names]?.startsWith('https://')
      ? [`${names} has to begin with https://`]
      : [];
  });
}
