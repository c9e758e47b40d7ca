/** The server's requests for accounts with an e-mail address and a password. */
import type { AuthTokens } from '@/auth/credentials';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { getCurrentLanguage } from '@/text';
import { asJsonObject } from '@/utils/json';
import { isConnectionFailure } from '@/utils/loadError';
import { getLocalMachineIdForAuth } from './authBrowser';
import { authFailureFromResponse, normalizeEmailInput } from './emailInput';
import { postJson, tokenBundle } from './tokenAnswer';

export async function checkEmailAccount(email: string): Promise<{ exists: boolean; hasPassword: boolean }> {
  const { ok, status, answer } = await postJson(`${requireServerUrl()}/v1/auth/check-email`, {
    email: normalizeEmailInput(email),
  });
  const { exists, hasPassword } = answer;
  if (ok && typeof exists === 'boolean' && typeof hasPassword === 'boolean') return { exists, hasPassword };
  throw authFailureFromResponse(answer, status, 'checkEmail');
}

export function loginWithPassword(email: string, password: string): Promise<AuthTokens> {
  return requestTokens('/v1/auth/login', 'loginOperation', email, password);
}

export async function registerWithPassword(email: string, password: string): Promise<AuthTokens> {
  try {
    return await requestTokens('/v1/auth/register', 'registration', email, password);
  } catch (error) {
    if (!isConnectionFailure(error)) throw error;
    // The account may exist although the answer was lost. Another try would find its address taken.
    return loginWithPassword(email, password).catch(() => {
      throw error;
    });
  }
}

/** The server writes its e-mail in the language of the interface. */
export async function requestPasswordReset(email: string): Promise<void> {
  const { ok, status, answer } = await postJson(
    `${requireServerUrl()}/v1/auth/request-password-reset`,
    { email: normalizeEmailInput(email) },
    { 'Accept-Language': getCurrentLanguage() },
  );
  if (!ok) throw authFailureFromResponse(answer, status, 'passwordResetOperation');
}

export function normalizeAuthPayload(answer: unknown): AuthTokens | null {
  const fields = asJsonObject(answer);
  return tokenBundle({ ...fields, accessToken: fields.accessToken ?? fields.token });
}

async function requestTokens(
  path: string,
  operation: 'loginOperation' | 'registration',
  email: string,
  password: string,
): Promise<AuthTokens> {
  // Read before the first wait: the password belongs to the server that it was typed for.
  const url = requireServerUrl() + path;
  const machineId = await getLocalMachineIdForAuth();
  const { ok, status, answer } = await postJson(url, {
    email: normalizeEmailInput(email),
    password,
    machineId,
  });
  const tokens = ok ? normalizeAuthPayload(answer) : null;
  if (!tokens) throw authFailureFromResponse(answer, status, operation);
  return tokens;
}
