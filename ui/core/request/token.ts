/** A token counts as expired this long before its stated end, so that it lasts for the request it is sent with. */
const EXPIRY_MARGIN_S = 60;

export type TokenFormat = 'sanctum' | 'jwt' | 'unknown';

export function detectTokenFormat(token: string): TokenFormat {
  if (/^\d+\|[^|]+$/.test(token)) return 'sanctum';
  return token.split('.').length === 3 ? 'jwt' : 'unknown';
}

function jwtPayload(token: string): { exp?: number } {
  const base64 = (token.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/');
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  return JSON.parse(new TextDecoder().decode(bytes));
}

/** Only a token that says so itself is expired; the server decides about every other. */
export function isTokenExpired(token: string, now = Date.now()): boolean {
  switch (detectTokenFormat(token)) {
    case 'sanctum':
      return false;
    case 'unknown':
      console.warn('⚠️ [AUTH] Unknown token format - letting server validate');
      return false;
    case 'jwt':
      try {
        const { exp } = jwtPayload(token);
        if (!exp || exp >= Math.floor(now / 1000) + EXPIRY_MARGIN_S) return false;
        console.warn('⚠️ [AUTH] JWT token expired at:', new Date(exp * 1000).toISOString());
        return true;
      } catch (error) {
        console.error('❌ [AUTH] Failed to decode JWT token:', error);
        return false;
      }
  }
}
