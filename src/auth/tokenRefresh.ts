/**
 * Keeps the access token usable. At most one renewal runs for an owner: a refresh token is good for one
 * use, and a second renewal with it would end the sign-in.
 */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isServerAvailable, requireServerUrl } from '@/sync/server/serverConfig';
import { errorText } from '@/utils/errorText';
import { authTrace, isoTime } from './authLog';
import { currentAuthStorageKey } from './authScope';
import { clearCredentials } from './clearCredentials';
import { type AuthCredentials, accessRemainingMs } from './credentials';
import {
  AuthExpiredError,
  type AuthExpiredReason,
  exchangeRefreshToken,
  persistRotated,
  type RefreshOutcome,
  refreshViaDaemon,
} from './refreshExchange';
import { credentialsRenewedElsewhere, getAuthOwnerGeneration, loadCredentials } from './tokenStorage';

const RENEW_BELOW_MS = 60_000;
const PAUSE_AFTER_FAILURE_MS = 30_000;
const PAUSE_AFTER_FORCED_MS = 10_000;

export type FreshOptions = {
  /** Renew at once: the server has just refused the token. */
  force?: boolean;
  thresholdMs?: number;
};

type Renewed = {
  credentials: AuthCredentials | null;
  /** False when these are merely the stored ones. */
  rotated: boolean;
};

type Renewal = { owner: string; forced: boolean; result: Promise<Renewed> };

type Mark = { owner: string; at: number };

let inFlight: Renewal | null = null;
let lastFailure: Mark | null = null;
let lastForced: Mark | null = null;
const expiryListeners = new Set<(reason: AuthExpiredReason) => void>();

/** The access token to send, renewed first when it is about to expire; null without credentials. */
export async function ensureFreshAccess(options?: FreshOptions): Promise<string | null> {
  return (await ensureFreshCredentials(options))?.accessToken ?? null;
}

/** For a caller whose token was refused. Gives the stored credentials when they could not be renewed. */
export function forceRefresh(): Promise<AuthCredentials | null> {
  return ensureFreshCredentials({ force: true });
}

/** The listener hears why a sign-in has ended for good, once its credentials are wiped. */
export function onAuthExpired(listener: (reason: AuthExpiredReason) => void): () => void {
  expiryListeners.add(listener);
  return () => {
    expiryListeners.delete(listener);
  };
}

export async function ensureFreshCredentials({
  force = false,
  thresholdMs = RENEW_BELOW_MS,
}: FreshOptions = {}): Promise<AuthCredentials | null> {
  for (;;) {
    const running = inFlight;
    if (running && running.owner === currentOwner()) {
      const { credentials, rotated } = await running.result;
      // A refused token is not settled by an unforced renewal that brought nothing new.
      if (rotated || !force || running.forced) return credentials;
      if (running.owner !== currentOwner()) return loadCredentials();
    }
    const stored = await loadCredentials();
    if (!stored) return null;
    // Another caller may have begun a renewal during the load.
    if (inFlight?.owner === currentOwner()) continue;
    return startRenewal(stored, force, thresholdMs);
  }
}

/** One renewal, through the host where one holds the refresh token. */
export async function refreshTokens(
  serverUrl: string,
  stored: AuthCredentials,
  isCurrent: () => boolean,
): Promise<RefreshOutcome<AuthCredentials>> {
  if (hasLocalDaemon()) return refreshViaDaemon(stored, isCurrent);
  const outcome = await exchangeRefreshToken(serverUrl, stored);
  if (outcome.kind !== 'ok') return outcome;
  return { kind: 'ok', value: await persistRotated(stored, outcome.value, isCurrent) };
}

/** Runs without a wait until the renewal stands in its slot, so that no second one can begin beside it. */
async function startRenewal(
  stored: AuthCredentials,
  forced: boolean,
  thresholdMs: number,
): Promise<AuthCredentials | null> {
  const owner = currentOwner();
  const now = Date.now();
  if (forced && isWithin(PAUSE_AFTER_FORCED_MS, lastForced, owner, now)) return stored;
  if (!forced && accessRemainingMs(stored, now) > thresholdMs) return stored;

  const hasExpired = stored.refreshExpiresAt <= now;
  if (hasExpired) {
    authTrace(
      `[auth-clear-trace] local-expiry now=${isoTime(now)} refreshExpiresAt=${isoTime(stored.refreshExpiresAt)}`,
    );
  } else if (!forced && isWithin(PAUSE_AFTER_FAILURE_MS, lastFailure, owner, now)) {
    return stored;
  }
  if (!hasExpired && !isServerAvailable()) return stored;

  const result = hasExpired
    ? endSignIn('refresh_token_expired_local')
    : renew(requireServerUrl(), stored, owner, forced);
  const renewal: Renewal = { owner, forced, result };
  inFlight = renewal;
  try {
    return (await result).credentials;
  } finally {
    // This wait began first, so whoever shares the result finds the slot free.
    if (inFlight === renewal) inFlight = null;
  }
}

async function renew(
  serverUrl: string,
  stored: AuthCredentials,
  owner: string,
  forced: boolean,
): Promise<Renewed> {
  const isCurrent = () => currentOwner() === owner;
  const outcome = await inOneWindow(async () => {
    const elsewhere = credentialsRenewedElsewhere(stored);
    if (elsewhere && accessRemainingMs(elsewhere) > RENEW_BELOW_MS) return { kind: 'ok', value: elsewhere };
    return refreshTokens(serverUrl, elsewhere ?? stored, isCurrent);
  });
  if (!isCurrent()) {
    if (outcome.kind === 'expired') {
      authTrace(
        `[auth-clear-trace] suppressed stale terminal clear (${outcome.reason}): owner generation changed`,
      );
    }
    return { credentials: await loadCredentials(), rotated: false };
  }
  switch (outcome.kind) {
    case 'ok':
      lastFailure = null;
      if (forced) lastForced = { owner, at: Date.now() };
      return { credentials: outcome.value, rotated: true };
    case 'expired':
      return endSignIn(outcome.reason);
    case 'error':
      authTrace(`[auth] refresh failed: ${errorText(outcome.error)}`);
      lastFailure = { owner, at: Date.now() };
      return { credentials: stored, rotated: false };
  }
}

/** The windows of a browser share one refresh token, so they renew one after the other. */
function inOneWindow(
  attempt: () => Promise<RefreshOutcome<AuthCredentials>>,
): Promise<RefreshOutcome<AuthCredentials>> {
  const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
  return locks ? locks.request('token-renewal', attempt) : attempt();
}

/** The sign-in can't be saved: wipes what it left, tells the listeners and fails. */
async function endSignIn(reason: AuthExpiredReason): Promise<never> {
  try {
    await clearCredentials();
  } catch (error) {
    authTrace(`[auth] expired credentials not wiped everywhere: ${errorText(error)}`);
  }
  for (const listener of [...expiryListeners]) {
    try {
      listener(reason);
    } catch (error) {
      authTrace(`[auth] expiry listener failed: ${errorText(error)}`);
    }
  }
  throw new AuthExpiredError(reason);
}

/** Tokens belong to one account on one server: neither may have changed when a result is used. */
function currentOwner(): string {
  return `${getAuthOwnerGeneration()} ${currentAuthStorageKey()}`;
}

/** A clock that was set back holds nothing off. */
function isWithin(pauseMs: number, mark: Mark | null, owner: string, now: number): boolean {
  return mark?.owner === owner && now >= mark.at && now - mark.at < pauseMs;
}
