import { decodeBase64 } from '@/encryption/base64';

/** The account that an access token (a JSON Web Token) was issued to; null when it can't be read. */
export function parseToken(token: string): string | null {
  try {
    const claims: unknown = JSON.parse(
      new TextDecoder().decode(decodeBase64(token.split('.')[1] ?? '', 'base64url')),
    );
    if (typeof claims !== 'object' || claims === null || !('sub' in claims)) return null;
    return typeof claims.sub === 'string' && claims.sub !== '' ? claims.sub : null;
  } catch {
    return null;
  }
}
