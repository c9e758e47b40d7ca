/** The browser sign-in of a web page, which is unloaded meanwhile: the attempt is kept in the session storage of its tab. */
import { getServerUrl } from '@/sync/server/serverConfig';
import { AbandonedSignIn, LocalizedAuthError } from './presentationError';
import { safeWebReturnTo, WEB_CALLBACK_PATH, webAppUrl } from './webPaths';

export const WEB_OAUTH_CLIENT_ID = 'norvo-web';

const STATE_KEY = 'norvo.web.oauthState';
const RETURN_TO_KEY = 'norvo.web.oauthReturnTo';
const SERVER_KEY = 'norvo.web.oauthServer';

export type WebOAuthAttempt = { state: string | null; returnTo: string };

export type OAuthCallbackParams = { code?: string; state?: string; error?: string };

export type WebOAuthVerdict =
  { kind: 'ok'; code: string } | { kind: 'error'; error: LocalizedAuthError; readonly message: string };

/**
 * Leaves the page. Rejects when the user cancels, or comes back to this page through the browser's history, which also
 * counts as cancelling.
 */
export function startWebOAuth(state: string, startUrl: string, signal?: AbortSignal): Promise<never> {
  rememberWebOAuthAttempt(state, location.pathname + location.search + location.hash);
  location.assign(startUrl);
  return new Promise((_, reject) => {
    const giveUp = () => {
      removeEventListener('pageshow', onPageShow);
      reject(new AbandonedSignIn());
    };
    const onPageShow = ({ persisted }: PageTransitionEvent) => persisted && giveUp();
    addEventListener('pageshow', onPageShow);
    signal?.addEventListener('abort', giveUp, { once: true });
  });
}

export function rememberWebOAuthAttempt(state: string, returnTo: string): void {
  try {
    sessionStorage.setItem(SERVER_KEY, getServerUrl());
    sessionStorage.setItem(STATE_KEY, state);
    sessionStorage.setItem(RETURN_TO_KEY, safeWebReturnTo(returnTo));
  } catch {
    // The callback then finds no attempt, and shows an error.
  }
}

/**
 * An attempt can be read once, and only with the server at which it began: the user may have chosen another while the page
 * was slow to leave, and that server must not see the code.
 */
export function consumeWebOAuthAttempt(): WebOAuthAttempt {
  try {
    const sameServer = sessionStorage.getItem(SERVER_KEY) === getServerUrl();
    const state = sameServer ? sessionStorage.getItem(STATE_KEY) : null;
    const returnTo = safeWebReturnTo(sessionStorage.getItem(RETURN_TO_KEY) ?? '/');
    for (const key of [STATE_KEY, RETURN_TO_KEY, SERVER_KEY]) sessionStorage.removeItem(key);
    return { state, returnTo };
  } catch {
    return { state: null, returnTo: '/' };
  }
}

export function verifyWebOAuthCallback(
  { code, state, error }: OAuthCallbackParams,
  storedState: string | null,
): WebOAuthVerdict {
  if (error) return refusal(new LocalizedAuthError('denied'));
  if (!code) return refusal(new LocalizedAuthError('noCode'));
  if (!storedState) return refusal(new LocalizedAuthError('lostState'));
  return state === storedState ? { kind: 'ok', code } : refusal(new LocalizedAuthError('securityFailed'));
}

export function readCallbackParams(query: URLSearchParams): OAuthCallbackParams {
  const read = (name: string) => query.get(name) ?? undefined;
  return { code: read('code'), state: read('state'), error: read('error') };
}

export function codeFromRedirectTo(url: string): string | null {
  try {
    return new URL(url, 'http://redirect.invalid').searchParams.get('code');
  } catch {
    return null;
  }
}

export function webOAuthRedirectUri(origin: string): string {
  return webAppUrl(WEB_CALLBACK_PATH, origin);
}

function refusal(error: LocalizedAuthError): WebOAuthVerdict {
  return {
    kind: 'error',
    error,
    get message() {
      return error.message;
    },
  };
}
