/** The front of telemetry: what happens in the app is recorded here and goes to the server in batches. */
import { currentEditionNetwork } from '@/config/editions';
import { watchAppState } from '@/platform/appState';
import { authedFetch } from '@/sync/api/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { tracking } from './analytics';
import { clientApp } from './clientApp';
import { type ClientEventBatch, type ClientEventReport, ClientEvents } from './clientEvents';
import { takeSavedCrash } from './nativeCrashCapture';
import { describeError } from './redact';

export { describeError, tracking };

const FLUSH_EVERY_MS = 30_000;

const { telemetryEnabled } = currentEditionNetwork;

/** A new object for each sign-in, which distinguishes a sign-in from a later one with the same id. */
let user: { id: string } | null = null;
let optedOut = false;
let isFlushLoopRunning = false;

export const clientEvents = new ClientEvents(clientApp, {
  send: postClientEvents,
  enabled: () => telemetryEnabled && !optedOut,
  user: () => user?.id ?? null,
});

/** Never throws. */
export function trackEvent(event: ClientEventReport): void {
  try {
    startFlushLoop();
    clientEvents.track(event);
  } catch {
    // A failed report must not stop the reported work.
  }
}

export async function trackStep<T>(
  name: string,
  step: () => Promise<T>,
  props?: ClientEventReport['props'],
): Promise<T> {
  const startedAt = Date.now();
  try {
    const result = await step();
    trackEvent({ name, ok: true, ms: Date.now() - startedAt, props });
    return result;
  } catch (failure) {
    trackEvent({ name, ok: false, ms: Date.now() - startedAt, error: describeError(failure), props });
    throw failure;
  }
}

/** Starts to send events. A stored opt-out must be set before. */
export function initializeTracking(userId: string): void {
  user = { id: userId };
  tracking?.identify(userId, { name: userId });
  trackEvent({ name: 'app.signed_in' });
  reportSavedCrash();
  void clientEvents.flush();
}

export function setAnalyticsOptOut(isOptedOut: boolean): void {
  optedOut = isOptedOut;
  if (isOptedOut) {
    clientEvents.clear();
    tracking?.optOut();
  } else {
    tracking?.optIn();
  }
}

/** Call it while the credentials still stand: the last events are sent with them. */
export function trackLogout(): void {
  const leaving = user;
  trackEvent({ name: 'auth.logout' });
  tracking?.reset();
  void clientEvents.finishFlush().then(() => {
    if (user === leaving) user = null;
  });
}

export function trackMessageSent(): void {
  trackEvent({ name: 'message.sent' });
  tracking?.capture('message_sent');
}

export function trackFriendsConnect(): void {
  trackEvent({ name: 'friends.connect' });
  tracking?.capture('friends_connect');
}

export function trackWhatsNewClicked(): void {
  trackEvent({ name: 'whats_new.clicked' });
  tracking?.capture('whats_new_clicked');
}

async function postClientEvents(batch: ClientEventBatch): Promise<void> {
  const { status, ok } = await authedFetch(`${requireServerUrl()}/v1/client-events`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(batch),
  });
  // A server without this endpoint will not gain it while the events wait.
  if (!ok && status !== 404) throw new Error(`client-events ${status}`);
}

function reportSavedCrash(): void {
  const crash = takeSavedCrash();
  if (!crash) return;
  const { at, message, stack, route, fatal } = crash;
  trackEvent({
    name: 'app.crash',
    ok: false,
    at,
    error: `${message} @ ${stack}`,
    screen: route,
    props: { fatal },
  });
}

function startFlushLoop(): void {
  if (isFlushLoopRunning || !telemetryEnabled) return;
  isFlushLoopRunning = true;
  const flush = () => {
    if (user) void clientEvents.flush();
  };
  setInterval(flush, FLUSH_EVERY_MS);
  watchAppState((active) => {
    if (!active) flush();
  });
}
