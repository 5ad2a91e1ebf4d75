/** Names, pictures and taglines of colleagues by employee id. */
const profiles = new Map<number, { name: string; avatar: string; tagline?: string }>();

export function updateProfileInCache(id: number, name: string, avatar: string, tagline?: string): void {
  profiles.set(id, { name, avatar, tagline });
}

/** Only pictures that need no signing have an address of their own. */
const addressOf = (source: string): string | null => (/^(https?|blob|data):/.test(source) ? source : null);

export const imageCache = {
  getCachedUrl: addressOf,
  getImageUrl: async (source: string): Promise<string> => addressOf(source) ?? '',
};
