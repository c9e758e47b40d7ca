/** One token renewal, through the server or through the host that keeps the refresh token. */
import { z } from 'zod';
import { withDeadline } from '@/net/abort';
import { fetchWithTimeout } from '@/net/publicFetch';
import { errorText } from '@/utils/errorText';
import { parseJson } from '@/utils/json';
import { authHost } from './authHost';
import { authTrace, isoTime } from './authLog';
import { getClientInstallationId } from './clientInstallationId';
import { type AuthCredentials, type AuthTokens, AuthTokensSchema, rotateCredentials } from './credentials';
import { credentialsFromHostRecord } from './hostAuthStore';
import { saveCredentials, saveCredentialsLocal } from './tokenStorage';

export const REFRESH_TIMEOUT_MS = 15_000;

/** The server's codes for a refresh token that will never be good again. */
const TERMINAL_CODES = [
  'refresh_token_invalid',
  'refresh_token_not_found',
  'refresh_token_revoked',
  'refresh_token_mismatch',
] as const;

/** Why a sign-in has ended for good. */
export type AuthExpiredReason = (typeof TERMINAL_CODES)[number];

export class AuthExpiredError extends Error {
  override name = 'AuthExpiredError';

  constructor(readonly reason: AuthExpiredReason) {
    super(`Auth expired: ${reason}`);
  }
}

/** "expired" can never succeed again; an "error" may pass. */
export type RefreshOutcome<T> =
  { kind: 'ok'; value: T } | { kind: 'expired'; reason: AuthExpiredReason } | { kind: 'error'; error: Error };

export type ExchangedTokens = { tokens: AuthTokens; installationId: string | undefined };

const RefusalSchema = z.object({ error: z.string().min(1) });

const TERMINAL_HOST_FAILURE =
  /refresh terminal:|auth store snapshot missing (access token|refresh token|user id|access expiry|refresh expiry) after refresh/i;

/** Requests new tokens from the server. Never rejects: network and server errors are outcomes, too. */
export async function exchangeRefreshToken(
  serverUrl: string,
  stored: AuthCredentials,
): Promise<RefreshOutcome<ExchangedTokens>> {
  const installationId = stored.machineId ?? (await getClientInstallationId()) ?? undefined;
  const ask = (machineId?: string) =>
    fetchWithTimeout(
      `${serverUrl}/v1/auth/refresh`,
      {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ refreshToken: stored.refreshToken, machineId }),
      },
      REFRESH_TIMEOUT_MS,
    );
  try {
    let response = await ask(installationId);
    let code = response.status === 401 ? await refusalCode(response) : null;
    if (code) {
      authTrace(
        `[auth-clear-trace] refresh 401 code=${code} refreshExpiresAt=${isoTime(stored.refreshExpiresAt)} now=${isoTime(Date.now())}`,
      );
    }
    if (code === 'refresh_token_mismatch' && installationId) {
      authTrace(`[auth] machine mismatch for installationId=${installationId}; retrying refresh without it`);
      response = await ask();
      code = response.status === 401 ? await refusalCode(response, code) : null;
    }
    if (code) {
      const reason = TERMINAL_CODES.find((known) => known === code);
      return reason ? { kind: 'expired', reason } : failed(`Refresh failed (401): ${code}`);
    }
    if (!response.ok) return failed(`Refresh failed (${response.status})`);
    const tokens = AuthTokensSchema.safeParse(await response.json()).data;
    return tokens
      ? { kind: 'ok', value: { tokens, installationId } }
      : failed('Refresh response missing tokens');
  } catch (error) {
    return { kind: 'error', error: error instanceof Error ? error : new Error(String(error)) };
  }
}

/** Builds and stores the renewed record. The waiting requests can use it even if it can't be stored. */
export async function persistRotated(
  stored: AuthCredentials,
  { tokens, installationId }: ExchangedTokens,
  isCurrent: () => boolean,
): Promise<AuthCredentials> {
  const rotated = rotateCredentials(stored, tokens);
  const renewed = { ...rotated, machineId: rotated.machineId ?? installationId };
  for (const save of [saveCredentials, saveCredentials, saveCredentialsLocal]) {
    if (!isCurrent()) break;
    try {
      await save(renewed);
      break;
    } catch (error) {
      authTrace(`[auth] renewed credentials not stored: ${errorText(error)}`);
    }
  }
  return renewed;
}

/** Asks the host to renew. The host stores the tokens itself, so only the app's copy in memory is updated. */
export async function refreshViaDaemon(
  stored: AuthCredentials,
  isCurrent: () => boolean,
): Promise<RefreshOutcome<AuthCredentials>> {
  let answer: unknown;
  try {
    answer = await withDeadline(
      async () => authHost()?.renew(stored.accessToken),
      REFRESH_TIMEOUT_MS,
      'Host token renewal',
    );
  } catch (error) {
    const text = errorText(error);
    if (!TERMINAL_HOST_FAILURE.test(text)) return failed(`Daemon refresh failed: ${text}`);
    authTrace(`[auth-clear-trace] daemon refresh terminal: ${text}`);
    return { kind: 'expired', reason: 'refresh_token_invalid' };
  }
  const renewed = credentialsFromHostRecord(answer);
  if (!renewed) return failed('Daemon refresh failed: answer without tokens');
  const credentials = { ...renewed, machineId: renewed.machineId ?? stored.machineId };
  if (!isCurrent()) {
    authTrace('[auth] discarding stale daemon refresh mirror: owner generation changed during flight');
    return { kind: 'ok', value: credentials };
  }
  try {
    await saveCredentialsLocal(credentials);
    return { kind: 'ok', value: credentials };
  } catch (error) {
    return failed(errorText(error));
  }
}

function failed(message: string): { kind: 'error'; error: Error } {
  return { kind: 'error', error: new Error(message) };
}

/** Fails when the body breaks off, which is a network error. Only a body that is no JSON gives the fallback. */
async function refusalCode(response: Response, fallback = 'refresh_token_invalid'): Promise<string> {
  const text = await response.text();
  return RefusalSchema.safeParse(parseJson(text)).data?.error ?? fallback;
}
