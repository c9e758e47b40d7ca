/** Signing in on a page of the server, which sends the browser back with a code to exchange for the account's tokens. */
import { getClientInstallationId } from '@/auth/clientInstallationId';
import type { AuthTokens } from '@/auth/credentials';
import { encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { pageOrigin } from '@/platform/runningApp';
import { listenAppLinks, openSignInBrowser } from '@/platform/signInBrowser';
import { trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { asJsonObject, textOf } from '@/utils/json';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { isTauri } from '@/utils/tauri';
import { normalizeEmailInput } from './emailInput';
import { waitForLoopbackOAuthCallback } from './loopbackWait';
import { AbandonedSignIn, LocalizedAuthError } from './presentationError';
import { noteServer } from './serverBoundSignIn';
import { postJson, refusalOf, tokenBundle } from './tokenAnswer';
import {
  type OAuthCallbackParams,
  readCallbackParams,
  startWebOAuth,
  WEB_OAUTH_CLIENT_ID,
  webOAuthRedirectUri,
} from './webOAuth';

export type AuthTokenBundle = AuthTokens;

type BrowserLoginOptions = {
  /** An outside identity provider, such as "google". */
  provider?: string;
  /** Cancels the attempt, since the app can't always detect that the browser was closed. */
  signal?: AbortSignal;
};

type ResolvedCallback =
  { handled: false } | { handled: true; code: string } | { handled: true; error: LocalizedAuthError };

const APP_CLIENT_ID = 'norvo-desktop';
const NATIVE_REDIRECT_URI = 'norvo://auth/callback';
const STATE_BYTES = 32;
/** Android may report the browser as dismissed before it delivers the link that closed it. */
const LATE_RETURN_GRACE_MS = 2000;

const NO_RETURN_REASONS = {
  cancel: 'loginCancelled',
  dismiss: 'loginCancelled',
  locked: 'loginBusy',
  other: 'noReturn',
} as const;

/** A web page navigates to the server's page, and the route "/oauth/callback" finishes the sign-in. */
export async function loginWithBrowserOAuth({ provider, signal }: BrowserLoginOptions = {}) {
  requireServerUrl();
  const state = generateBrowserOAuthState();
  const origin = isTauri() ? null : pageOrigin();
  if (origin !== null) {
    const url = startUrl(state, provider, webOAuthRedirectUri(origin), WEB_OAUTH_CLIENT_ID);
    return startWebOAuth(state, url, signal);
  }

  const serverChanged = noteServer();
  const { code, redirectUri } = isTauri()
    ? await waitForDesktopOAuthCallback(state, provider, signal)
    : { code: await waitForNativeOAuthCallback(state, provider), redirectUri: NATIVE_REDIRECT_URI };
  // The code is as good as the tokens: no other server may see it.
  if (serverChanged()) throw new AbandonedSignIn();
  return exchangeOAuthCodeForToken(code, redirectUri);
}

export function generateBrowserOAuthState(): string {
  return encodeBase64(secureRandomBytes(STATE_BYTES), 'base64url');
}

export function buildBrowserAuthorizeUrl(
  state: string,
  redirectUri = NATIVE_REDIRECT_URI,
  clientId = APP_CLIENT_ID,
): string {
  return serverPage('/oauth/authorize', { client_id: clientId, redirect_uri: redirectUri, state });
}

export function buildProviderOAuthStartUrl(
  provider: string,
  state: string,
  redirectUri = NATIVE_REDIRECT_URI,
  clientId = APP_CLIENT_ID,
): string {
  const query = { client_id: clientId, redirect_uri: redirectUri, state, provider };
  return serverPage('/v1/oauth/provider/start', query);
}

export async function waitForNativeOAuthCallback(state: string, provider?: string): Promise<string> {
  let link: string | undefined;
  let endGrace = () => {};
  const stopListening = listenAppLinks((url) => {
    if (!parseOAuthCallback(url)) return;
    link = url;
    endGrace();
  });
  try {
    const outcome = await openSignInBrowser(startUrl(state, provider), NATIVE_REDIRECT_URI);
    if (outcome.type === 'success') return codeOfReturn(outcome.url, state);
    if (link === undefined) {
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, LATE_RETURN_GRACE_MS);
        endGrace = () => resolve(clearTimeout(timer));
      });
    }
    if (link === undefined) throw new LocalizedAuthError(NO_RETURN_REASONS[outcome.type]);
    return codeOfReturn(link, state);
  } finally {
    stopListening();
  }
}

/** Null for any address whose path is not "/callback". */
export function parseOAuthCallback(url: string): OAuthCallbackParams | null {
  try {
    const { pathname, searchParams } = new URL(url, 'http://loopback.invalid');
    return trimTrailingSlashes(pathname) === '/callback' ? readCallbackParams(searchParams) : null;
  } catch {
    return null;
  }
}

/** With `strict`, the answer to another attempt counts as a forgery; otherwise it is ignored. */
export function resolveOAuthCallback(url: string, expectedState: string, strict: boolean): ResolvedCallback {
  const { code, state, error } = parseOAuthCallback(url) ?? {};
  if (error) return { handled: true, error: new LocalizedAuthError('denied') };
  if (!code || !state) return { handled: false };
  if (state === expectedState) return { handled: true, code };
  return strict ? { handled: true, error: new LocalizedAuthError('securityFailed') } : { handled: false };
}

export async function exchangeOAuthCodeForToken(
  code: string,
  redirectUri = NATIVE_REDIRECT_URI,
  clientId = APP_CLIENT_ID,
): Promise<AuthTokenBundle> {
  const { ok, status, answer, machineId } = await postOAuthCode(
    requireServerUrl(),
    code,
    redirectUri,
    clientId,
  );
  if (!ok) throw refusalOf(textOf(answer.error), 'tokenExchange', status);
  const bundle = normalizeOAuthResponse(answer);
  if (!bundle) throw new LocalizedAuthError('noToken');
  return machineId === undefined ? bundle : { ...bundle, machineId };
}

/** Sends the code to the server. Resolves to the answer and the installation for which the tokens were requested. */
export async function postOAuthCode(
  serverUrl: string,
  code: string,
  redirectUri: string,
  clientId: string,
  headers?: Record<string, string>,
) {
  const machineId = await getLocalMachineIdForAuth();
  const body = {
    code,
    client_id: clientId,
    redirect_uri: redirectUri,
    grant_type: 'authorization_code',
    machineId,
  };
  return { ...(await postJson(`${serverUrl}/v1/oauth/token`, body, headers)), machineId };
}

export function normalizeOAuthResponse(answer: unknown): AuthTokenBundle | null {
  const body = asJsonObject(answer);
  return tokenBundle({
    accessToken: body.accessToken ?? body.access_token ?? body.token,
    refreshToken: body.refreshToken ?? body.refresh_token,
    expiresIn: body.expiresIn ?? body.expires_in,
    refreshExpiresIn: body.refreshExpiresIn ?? body.refresh_expires_in,
    userId: body.userId,
  });
}

export async function getLocalMachineIdForAuth(): Promise<string | undefined> {
  return (await getClientInstallationId()) ?? undefined;
}

export function buildLandingForgotPasswordUrl(typedEmail = ''): string {
  const email = normalizeEmailInput(typedEmail);
  return serverPage('/reset-password', email ? { email } : undefined);
}

export function buildLandingRegisterUrl(): string {
  return serverPage('/register');
}

export function buildLandingPrivacyUrl(): string {
  return serverPage('/privacy');
}

export function buildLandingTermsUrl(): string {
  return serverPage('/terms');
}

async function waitForDesktopOAuthCallback(state: string, provider?: string, signal?: AbortSignal) {
  const { redirectUri, callbackUrl } = await waitForLoopbackOAuthCallback(
    (redirectUri) => openExternalUrl(startUrl(state, provider, redirectUri)),
    signal,
  );
  return { code: codeOfReturn(callbackUrl, state), redirectUri };
}

function codeOfReturn(url: string, state: string): string {
  const resolved = resolveOAuthCallback(url, state, true);
  if (!resolved.handled) throw new LocalizedAuthError('noCode');
  if ('error' in resolved) throw resolved.error;
  return resolved.code;
}

function startUrl(state: string, provider?: string, redirectUri?: string, clientId?: string): string {
  return provider
    ? buildProviderOAuthStartUrl(provider, state, redirectUri, clientId)
    : buildBrowserAuthorizeUrl(state, redirectUri, clientId);
}

function serverPage(path: string, query?: Record<string, string>): string {
  return requireServerUrl() + path + (query ? `?${new URLSearchParams(query)}` : '');
}
