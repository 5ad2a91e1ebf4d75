import type { ServerAddresses } from '../../bridge';
import { desktop } from './desktop';
import type { ChatSettings } from './session/types';
import { SESSION } from './storage/keys';
import { local } from './storage/local';

/** Anyone who serves the page to a browser may write the servers' addresses into its head. */
function addressesInHead(): Partial<ServerAddresses> {
  const text = document.querySelector<HTMLMetaElement>('meta[name="rivive:servers"]')?.content;
  return text ? JSON.parse(text) : {};
}

/** The desktop process knows the servers; in a browser the page does, else they are where the page came from. */
export const servers: ServerAddresses = desktop()?.servers ?? { api: location.origin, ...addressesInHead() };

const API_HOST = servers.api;

export const appConfig = {
  api: {
    host: API_HOST,
    baseUrl: `${API_HOST}/api/v1`,
    chatBaseUrl: `${API_HOST}/api/v1/employee/chat`,
    pusherAuthUrl: `${API_HOST}/api/broadcasting/auth`,
    timeout: 30_000,
  },
  storage: SESSION,
} as const;

/** Milliseconds. */
export const TIMINGS = {
  API_REQUEST_TIMEOUT: 30_000,
  API_RETRY_BASE_DELAY: 1000,
  TYPING_TIMEOUT: 5000,
  TYPING_CLEANUP_INTERVAL: 2000,
  DEBOUNCE_DELAY: 300,
  NOTIFICATION_DEDUP_WINDOW: 5000,
} as const;

export const RETRY_POLICY = { MAX_ATTEMPTS: 3 } as const;

export const Z_INDEX = { OFFLINE_BANNER: 9000 } as const;

const MIB = 1_048_576;

/** Bytes. */
export const DEFAULT_FILE_SIZE_LIMITS = {
  MAX_IMAGE: 10 * MIB,
  MAX_VIDEO: 100 * MIB,
  MAX_FILE: 50 * MIB,
  MAX_VOICE: 10 * MIB,
  MAX_PDF: 20 * MIB,
  MAX_PROFILE_PICTURE: 10 * MIB,
};

export type FileSizeLimits = typeof DEFAULT_FILE_SIZE_LIMITS;

/** The upload limits of the last sign-in. Read anew on every call, so that a new sign-in's limits apply at once. */
export function getFileSizeLimits(): FileSizeLimits {
  const stored = local.get(SESSION.chatSettings);
  if (stored === null) {
    console.log('📦 [FILE_SIZE] Using default file size limits (no API settings)');
    return DEFAULT_FILE_SIZE_LIMITS;
  }
  try {
    const given: ChatSettings = JSON.parse(stored);
    if (!given.image_size_limit_mb || !given.video_size_limit_mb || !given.file_size_limit_mb) {
      console.warn('⚠️  [FILE_SIZE] API chat_settings incomplete - using defaults');
      return DEFAULT_FILE_SIZE_LIMITS;
    }
    const bytes = (megabytes: number | undefined, otherwise: number) =>
      megabytes ? megabytes * MIB : otherwise;
    return {
      MAX_IMAGE: bytes(given.image_size_limit_mb, DEFAULT_FILE_SIZE_LIMITS.MAX_IMAGE),
      MAX_VIDEO: bytes(given.video_size_limit_mb, DEFAULT_FILE_SIZE_LIMITS.MAX_VIDEO),
      MAX_FILE: bytes(given.file_size_limit_mb, DEFAULT_FILE_SIZE_LIMITS.MAX_FILE),
      MAX_VOICE: bytes(given.voice_size_limit_mb, DEFAULT_FILE_SIZE_LIMITS.MAX_VOICE),
      MAX_PDF: bytes(given.pdf_size_limit_mb, DEFAULT_FILE_SIZE_LIMITS.MAX_PDF),
      MAX_PROFILE_PICTURE: bytes(
        given.profile_picture_size_limit_mb,
        DEFAULT_FILE_SIZE_LIMITS.MAX_PROFILE_PICTURE,
      ),
    };
  } catch (error) {
    console.error('❌ [FILE_SIZE] chat_settings could not be read:', error);
    console.log('📦 [FILE_SIZE] Falling back to default file size limits');
    return DEFAULT_FILE_SIZE_LIMITS;
  }
}
