/** Signing in with e-mail and password. */
import { getClientInstallationId } from '@/auth/clientInstallationId';
import type { AuthTokens } from '@/auth/credentials';
import { publicFetch } from '@/net/publicFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';

const DEFAULT_ACCESS_SECONDS = 3600;
const DEFAULT_REFRESH_SECONDS = 5_184_000;

/** Fails with the server's own words, or with an empty message when it gave none. */
export async function loginWithPassword(email: string, password: string): Promise<AuthTokens> {
  const response = await publicFetch(`${requireServerUrl()}/v1/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      email: email.trim(),
      password,
      machineId: (await getClientInstallationId()) ?? undefined,
    }),
  });
  const body = asRecord(await response.json().catch(() => null));
  const tokens = response.ok ? normalizeAuthPayload(body) : null;
  if (tokens) return tokens;
  throw new Error(textOf(body.message) || textOf(body.error));
}

export function normalizeAuthPayload(answer: unknown): AuthTokens | null {
  const body = asRecord(answer);
  const accessToken = body.accessToken ?? body.token;
  if (typeof accessToken !== 'string' || !accessToken) return null;
  return {
    accessToken,
    refreshToken: textOf(body.refreshToken),
    expiresIn: toPositiveNumber(body.expiresIn) ?? DEFAULT_ACCESS_SECONDS,
    refreshExpiresIn: toPositiveNumber(body.refreshExpiresIn) ?? DEFAULT_REFRESH_SECONDS,
    userId: textOf(body.userId),
  };
}

export function toPositiveNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) && number > 0 ? number : null;
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

function asRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? { ...value } : {};
}
