/**
 * Keeps the access token usable. At most one renewal runs for an owner: a refresh token is good for one
 * use, and a second renewal with it would end the sign-in.
 */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isServerAvailable, requireServerUrl } from '@/sync/server/serverConfig';
import { recordsOwner } from '@/sync/settings/recordsOwner';
import { elapsedSince } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { authTrace } from './authLog';
import { currentAuthStorageKey } from './authScope';
import { clearCredentials } from './clearCredentials';
import { type AuthCredentials, accessRemainingMs } from './credentials';
import { reloadForOtherWindow } from './otherWindows';
import {
  AuthExpiredError,
  type AuthExpiredReason,
  exchangeRefreshToken,
  persistRotated,
  type RefreshOutcome,
  refreshViaDaemon,
} from './refreshExchange';
import { getAuthOwnerGeneration, loadCredentials, sharedCredentials } from './tokenStorage';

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

/** "ended-elsewhere": another window has signed out, or signed another user in. */
type RenewalOutcome = RefreshOutcome<AuthCredentials> | { kind: 'ended-elsewhere' };

type Renewal = { owner: string; forced: boolean; result: Promise<Renewed> };

type Mark = { owner: string; at: number };

let inFlight: Renewal | null = null;
let lastFailure: Mark | null = null;
let lastForced: Mark | null = null;
const expiryListeners = createListeners<[AuthExpiredReason]>('sign-in expiry');

/** The access token to send, renewed first when it is about to expire; null without credentials. */
export async function ensureFreshAccess(options?: FreshOptions): Promise<string | null> {
  return (await ensureFreshCredentials(options))?.accessToken ?? null;
}

/** For a caller whose token was refused. Resolves to the stored credentials when they can't be renewed. */
export function forceRefresh(): Promise<AuthCredentials | null> {
  return ensureFreshCredentials({ force: true });
}

/** Calls the listener with the reason when a sign-in has ended for good and its credentials are wiped. */
export function onAuthExpired(listener: (reason: AuthExpiredReason) => void): () => void {
  return expiryListeners.subscribe(listener);
}

export async function ensureFreshCredentials(options?: FreshOptions): Promise<AuthCredentials | null> {
  const credentials = await freshCredentials(options);
  return credentials && isOfThisWindow(credentials) ? credentials : null;
}

async function freshCredentials({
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

/** One renewal, through the host if it keeps the refresh token. */
export async function refreshTokens(
  serverUrl: string,
  stored: AuthCredentials,
  isCurrent: () => boolean,
): Promise<RenewalOutcome> {
  if (hasLocalDaemon()) return refreshViaDaemon(stored, isCurrent);
  const before = sharedCredentials(stored);
  if (!before) return { kind: 'ended-elsewhere' };
  if (before !== stored && accessRemainingMs(before) > RENEW_BELOW_MS) return { kind: 'ok', value: before };

  const outcome = await exchangeRefreshToken(serverUrl, before);
  // Signing in and out doesn't wait for a renewal, so its answer must neither replace nor end a sign-in that another window
  // made meanwhile.
  const after = isCurrent() ? sharedCredentials(before) : before;
  if (!after) return { kind: 'ended-elsewhere' };
  if (after !== before) return { kind: 'ok', value: after };
  if (outcome.kind !== 'ok') return outcome;
  return { kind: 'ok', value: await persistRotated(before, outcome.value, isCurrent) };
}

/**
 * Sets `inFlight` before its first `await`, so that no second renewal can begin. Only the server can tell that a sign-in has
 * ended: this device's clock may be months ahead.
 */
async function startRenewal(
  stored: AuthCredentials,
  forced: boolean,
  thresholdMs: number,
): Promise<AuthCredentials | null> {
  const owner = currentOwner();
  if (forced && isWithin(PAUSE_AFTER_FORCED_MS, lastForced, owner)) return stored;
  if (!forced) {
    if (accessRemainingMs(stored) > thresholdMs) return stored;
    if (isWithin(PAUSE_AFTER_FAILURE_MS, lastFailure, owner)) return stored;
  }
  if (!isServerAvailable()) return stored;

  const result = renew(requireServerUrl(), stored, owner, forced);
  const renewal: Renewal = { owner, forced, result };
  inFlight = renewal;
  try {
    return (await result).credentials;
  } finally {
    // This `await` began first, so callers that share the result find `inFlight` cleared.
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
  const outcome = await inOneWindow(() => refreshTokens(serverUrl, stored, isCurrent));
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
    case 'ended-elsewhere':
      reloadForOtherWindow();
      return { credentials: null, rotated: false };
    case 'error':
      authTrace(`[auth] refresh failed: ${errorText(outcome.error)}`);
      lastFailure = { owner, at: Date.now() };
      return { credentials: stored, rotated: false };
  }
}

/** The windows of a browser share one refresh token, so they renew one after the other. */
function inOneWindow(attempt: () => Promise<RenewalOutcome>): Promise<RenewalOutcome> {
  const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
  return locks ? locks.request('token-renewal', attempt) : attempt();
}

/** Ends a sign-in that can't be renewed: wipes its data, notifies the listeners and fails. */
async function endSignIn(reason: AuthExpiredReason): Promise<never> {
  try {
    await clearCredentials();
  } catch (error) {
    authTrace(`[auth] expired credentials not wiped everywhere: ${errorText(error)}`);
  }
  expiryListeners.emit(reason);
  throw new AuthExpiredError(reason);
}

/**
 * False in a window that is about to reload for another account: it still has the data of the previous one, and must not
 * send it under the new one.
 */
function isOfThisWindow({ userId }: AuthCredentials): boolean {
  const owner = recordsOwner();
  return !userId || !owner?.userId || owner.userId === userId;
}

/** Tokens belong to one account on one server: neither may have changed when a result is used. */
function currentOwner(): string {
  return `${getAuthOwnerGeneration()} ${currentAuthStorageKey()}`;
}

function isWithin(pauseMs: number, mark: Mark | null, owner: string): boolean {
  return mark?.owner === owner && elapsedSince(mark.at) < pauseMs;
}
