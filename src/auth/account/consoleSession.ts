/** Signs a user who is signed in on the site's landing pages into the web app, without another form. */
import { pageOrigin } from '@/platform/runningApp';
import { textOf } from '@/utils/json';
import { postOAuthCode } from './authBrowser';
import { type JsonAnswer, postJson } from './tokenAnswer';
import { codeFromRedirectTo, WEB_OAUTH_CLIENT_ID, webOAuthRedirectUri } from './webOAuth';

/** A missing token is an empty string. */
export type LandingSession = { accessToken: string; refreshToken: string };

type Failed = { kind: 'failed'; reason: string };

export type ConsoleAdoption =
  { kind: 'none' } | Failed | { kind: 'adopted'; payload: Record<string, unknown>; machineId?: string };

type Consent = { kind: 'code'; code: string } | { kind: 'unauthorized' } | Failed;

const HANDOFF_STATE = 'console-handoff';
const REASON_TEXT_MAX_CHARS = 200;
const ACCEPT_JSON = { Accept: 'application/json' };

/** The landing tokens belong to the page's site: `serverUrl` is its origin, never a server that the user chose. */
export async function adoptConsoleSession(serverUrl: string): Promise<ConsoleAdoption> {
  const origin = pageOrigin();
  if (origin === null || !serverUrl) return { kind: 'none' };
  const { accessToken, refreshToken } = readLandingSession();
  const redirectUri = webOAuthRedirectUri(origin);

  let consent = await requestConsent(serverUrl, accessToken, redirectUri);
  if (consent.kind === 'unauthorized' && refreshToken) {
    const renewal = await postJson(`${serverUrl}/v1/auth/refresh`, { refreshToken }, ACCEPT_JSON);
    consent = await requestConsent(
      serverUrl,
      renewal.ok ? textOf(renewal.answer.accessToken) : '',
      redirectUri,
    );
  }
  if (consent.kind === 'unauthorized') return { kind: 'none' };
  if (consent.kind === 'failed') return consent;

  const exchange = await postOAuthCode(
    serverUrl,
    consent.code,
    redirectUri,
    WEB_OAUTH_CLIENT_ID,
    ACCEPT_JSON,
  );
  if (!exchange.ok) return refused('token exchange', exchange);
  if (!exchange.answer.accessToken)
    return { kind: 'failed', reason: 'token exchange returned no access token' };
  return { kind: 'adopted', payload: exchange.answer, machineId: exchange.machineId };
}

export function readLandingSession(): LandingSession {
  return {
    accessToken: readToken('norvo.landing.token', 'norvo_landing_token'),
    refreshToken: readToken('norvo.landing.refreshToken', 'norvo_landing_refresh'),
  };
}

export function readCookie(name: string, cookies: string): string {
  const start = `${encodeURIComponent(name)}=`;
  const pair = cookies
    .split(';')
    .map((text) => text.trim())
    .find((text) => text.startsWith(start));
  return orEmpty(() => pair && decodeURIComponent(pair.slice(start.length)));
}

async function requestConsent(serverUrl: string, accessToken: string, redirectUri: string): Promise<Consent> {
  if (!accessToken) return { kind: 'unauthorized' };
  const reply = await postJson(
    `${serverUrl}/v1/oauth/authorize/consent`,
    { client_id: WEB_OAUTH_CLIENT_ID, redirect_uri: redirectUri, state: HANDOFF_STATE },
    { ...ACCEPT_JSON, Authorization: `Bearer ${accessToken}` },
  );
  if (reply.status === 401 || reply.status === 403) return { kind: 'unauthorized' };
  if (!reply.ok) return refused('consent', reply);
  const code = codeFromRedirectTo(textOf(reply.answer.redirectTo));
  if (!code) return { kind: 'failed', reason: 'consent response carried no authorization code' };
  return { kind: 'code', code };
}

function refused(step: string, { status, text }: JsonAnswer): Failed {
  return { kind: 'failed', reason: `${step} ${status} ${text.slice(0, REASON_TEXT_MAX_CHARS)}` };
}

function readToken(storageKey: string, cookieName: string): string {
  const values = [
    orEmpty(() => localStorage.getItem(storageKey)),
    orEmpty(() => readCookie(cookieName, document.cookie)),
  ];
  // The landing pages have stored missing tokens as these words.
  return values.map((value) => value.trim()).find((value) => !/^(undefined|null|)$/.test(value)) ?? '';
}

/** There may be no page, it may be denied its storage, and a cookie may not decode. */
function orEmpty(read: () => string | null | undefined): string {
  try {
    return read() ?? '';
  } catch {
    return '';
  }
}
