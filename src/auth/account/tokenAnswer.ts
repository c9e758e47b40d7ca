/** Requests the server's tokens and reads its answers, for all ways of signing in. */
import type { AuthTokens } from '@/auth/credentials';
import { type PublicFetchOptions, publicFetch } from '@/net/publicFetch';
import { asJsonObject, parseJson, textOf } from '@/utils/json';
import { type AuthOperation, LocalizedAuthError } from './presentationError';

const DEFAULT_ACCESS_SECONDS = 3600;
const DEFAULT_REFRESH_SECONDS = 5_184_000;

export type SignInFetch = (url: string, options: PublicFetchOptions) => Promise<Response>;

export type JsonAnswer = {
  ok: boolean;
  status: number;
  /** Empty when the body is no JSON object. */
  answer: Record<string, unknown>;
  text: string;
};

/** Fails only when no complete answer arrived. */
export async function postJson(
  url: string,
  body: object,
  headers?: Record<string, string>,
  fetch: SignInFetch = publicFetch,
): Promise<JsonAnswer> {
  const response = await fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });
  return readJsonAnswer(response);
}

export async function readJsonAnswer(response: Response): Promise<JsonAnswer> {
  const text = await response.text();
  return { ok: response.ok, status: response.status, answer: asJsonObject(parseJson(text)), text };
}

/** Uses the server's own text, if it sent one. */
export function refusalOf(said: string, operation: AuthOperation, status: number): Error {
  return said ? new Error(said) : new LocalizedAuthError('httpError', { operation, status });
}

/** Null without an access token; everything else has a default. */
export function tokenBundle(fields: Partial<Record<keyof AuthTokens, unknown>>): AuthTokens | null {
  const accessToken = textOf(fields.accessToken);
  if (!accessToken) return null;
  return {
    accessToken,
    refreshToken: textOf(fields.refreshToken),
    expiresIn: toPositiveNumber(fields.expiresIn) ?? DEFAULT_ACCESS_SECONDS,
    refreshExpiresIn: toPositiveNumber(fields.refreshExpiresIn) ?? DEFAULT_REFRESH_SECONDS,
    userId: textOf(fields.userId),
  };
}

export function toPositiveNumber(value: unknown): number | null {
  const number = typeof value === 'string' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) && number > 0 ? number : null;
}
