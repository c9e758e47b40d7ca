/** The server's requests for accounts with an e-mail address and a password. */
import type { AuthTokens } from '@/auth/credentials';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { getCurrentLanguage } from '@/text';
import { asJsonObject } from '@/utils/json';
import { isConnectionFailure } from '@/utils/loadError';
import { getLocalMachineIdForAuth } from './authBrowser';
import { authFailureFromResponse, normalizeEmailInput } from './emailInput';
import { type JsonAnswer, postJson, tokenBundle } from './tokenAnswer';

export async function checkEmailAccount(email: string): Promise<{ exists: boolean; hasPassword: boolean }> {
  const { ok, status, answer } = await postJson(`${requireServerUrl()}/v1/auth/check-email`, {
    email: normalizeEmailInput(email),
  });
  const { exists, hasPassword } = answer;
  if (ok && typeof exists === 'boolean' && typeof hasPassword === 'boolean') return { exists, hasPassword };
  throw authFailureFromResponse(answer, status, 'checkEmail');
}

export async function loginWithPassword(email: string, password: string): Promise<AuthTokens> {
  const server = requireServerUrl();
  return readTokens(await sendPassword(`${server}/v1/auth/login`, email, password), 'loginOperation');
}

export async function registerWithPassword(email: string, password: string): Promise<AuthTokens> {
  // Read before the first wait: the password belongs to the server that it was typed for.
  const server = requireServerUrl();
  const registering = sendPassword(`${server}/v1/auth/register`, email, password);
  // The account may exist though no answer says so. Another try would then find its address taken.
  const mayExist = await registering.then(({ status }) => status >= 500, isConnectionFailure);
  const signedIn = mayExist
    ? await sendPassword(`${server}/v1/auth/login`, email, password).catch(() => null)
    : null;
  return readTokens(signedIn?.ok ? signedIn : await registering, 'registration');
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

async function sendPassword(url: string, email: string, password: string): Promise<JsonAnswer> {
  const machineId = await getLocalMachineIdForAuth();
  return postJson(url, { email: normalizeEmailInput(email), password, machineId });
}

function readTokens(
  { ok, status, answer }: JsonAnswer,
  operation: 'loginOperation' | 'registration',
): AuthTokens {
  const tokens = ok ? normalizeAuthPayload(answer) : null;
  if (!tokens) throw authFailureFromResponse(answer, status, operation);
  return tokens;
}
