/** The account whose data the engine keeps, and how its parts send requests to the server. */
import type { AuthCredentials } from '@/auth/credentials';
import { parseToken } from '@/auth/parseToken';
import { canUseCloudServerAccess } from '@/config/runtimeCapabilities';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { apiSocket } from '../apiSocket';
import { getServerUrl } from '../server/serverConfig';
import type { ServerRequestOptions } from '../socket/serverRequest';
import { Encryption } from './codec';

export type SyncContext = ReturnType<typeof createSyncContext>;

export function createSyncContext() {
  let credentials: AuthCredentials | null = null;
  /** The account that the access token was issued to. */
  let accountId: string | null = null;
  const hasServerAccess = () => canUseCloudServerAccess(credentials?.token);

  return {
    encryption: new Encryption(),
    getAccountId: () => accountId,
    getCredentials: () => credentials,
    /** They stay when the sign-in ends: what was loaded with them is still shown. */
    setCredentials: (given: AuthCredentials): void => {
      credentials = given;
      const previous = accountId;
      accountId = parseToken(given.token);
      if (accountId !== previous) noteAccountChange();
    },
    hasServerAccess,
    /** Null without server access. */
    getAvailableServerUrl: () => (hasServerAccess() ? getServerUrl() : null),
    /** A request with a JSON body or none. What it writes names the version that it replaces. */
    request: (path: string, options?: ServerRequestOptions): Promise<Response> =>
      apiSocket.request(path, {
        ...options,
        repeatable: true,
        headers: { 'Content-Type': 'application/json' },
      }),
  };
}
