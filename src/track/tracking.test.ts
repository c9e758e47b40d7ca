/*
 * Runs the tracking module against two mocked channels: authedFetch receives the app's own event
 * batches, and the global fetch receives the analytics posts. Each test imports the module anew
 * through startApp, signs users in and out, and then reads the recorded requests. Interval time is
 * moved by hand, while settle lets pending promises finish.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildCrashRecord, saveCrash } from './crashCapture';

/**
 * Vitest lifts vi.mock above the imports, so a variable that a factory uses has to be created by
 * vi.hoisted.
 */
const authedFetch = vi.hoisted(() => vi.fn());
vi.mock('@/sync/api/authedFetch', () => ({ authedFetch }));
vi.mock('@/sync/server/serverConfig', () => ({ requireServerUrl: () => 'https://server.test' }));
// Without a key no analytics service would be opened and tracking would be null.
vi.mock('@/config/appConfig', () => ({ config: { postHogKey: 'project' } }));

const analyticsFetch = vi.fn(async (_url: string, _request: { body: string }) => new Response());
/**
 * setImmediate fires after the queued promise callbacks have run. It stays real because only
 * setInterval is faked.
 */
const settle = () => new Promise<void>((resolve) => setImmediate(resolve));
const answer = (status: number) => new Response(null, { status });

/** A freshly started app. */
async function startApp(variant = '') {
  // Set before the import, because the analytics service is opened or refused while its module
  // loads.
  vi.stubEnv('NORVO_BUILD_VARIANT', variant);
  // Without this the import would return the module of the previous test, with its user, opt-out
  // and buffer.
  vi.resetModules();
  return import('./tracking');
}

function sent(): { user?: string; names: string[] }[] {
  return authedFetch.mock.calls.map(([url, { body }]) => {
    expect(url).toBe('https://server.test/v1/client-events');
    const { user, events } = JSON.parse(body);
    return { user, names: events.map(({ name }: { name: string }) => name) };
  });
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval'] });
  vi.stubGlobal('fetch', analyticsFetch);
  // The reset also removes answers that an earlier test has set, so every test begins with a
  // server that accepts.
  authedFetch.mockReset().mockImplementation(async () => answer(200));
  analyticsFetch.mockClear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

// The sign-in sends the waiting event together with its own at once; the message then waits for
// the interval.
test('events wait for the sign-in and then go out every 30 seconds', async () => {
  const app = await startApp();
  app.trackEvent({ name: 'early' });
  vi.advanceTimersByTime(30_000);
  expect(sent()).toEqual([]);
  app.initializeTracking('ann');
  await settle();
  app.trackMessageSent();
  vi.advanceTimersByTime(30_000);
  await settle();
  expect(sent()).toEqual([
    { user: 'ann', names: ['early', 'app.signed_in'] },
    { user: 'ann', names: ['message.sent'] },
  ]);
});

// The server's 404 discards the event, while a 500 returns it to the buffer for another try.
test.each([
  { status: 404, waiting: 0 },
  { status: 500, waiting: 1 },
])('an answer $status leaves $waiting event waiting', async ({ status, waiting }) => {
  const app = await startApp();
  authedFetch.mockResolvedValue(answer(status));
  app.initializeTracking('ann');
  await settle();
  expect(app.clientEvents.pending()).toBe(waiting);
});

test('the last events leave under their user, whose late end does not touch the next sign-in', async () => {
  const app = await startApp();
  app.initializeTracking('ann');
  await settle();
  // Holds the logout request open, so that bob signs in while ann's last batch is still under way.
  let answerLast = (_response: Response) => {};
  authedFetch.mockReturnValueOnce(
    new Promise<Response>((resolve) => {
      answerLast = resolve;
    }),
  );
  app.trackLogout();
  app.initializeTracking('bob');
  answerLast(answer(200));
  await settle();
  app.trackEvent({ name: 'later' });
  await app.clientEvents.flush();
  // The first request, ann's sign-in, is skipped. The three others show that no batch mixes the
  // two users.
  expect(sent().slice(1)).toEqual([
    { user: 'ann', names: ['auth.logout'] },
    { user: 'bob', names: ['app.signed_in'] },
    { user: 'bob', names: ['later'] },
  ]);

  app.trackLogout();
  await settle();
  app.trackEvent({ name: 'signed-out' });
  vi.advanceTimersByTime(30_000);
  // After the logout the interval sends nothing, so the event stays in the buffer.
  expect(app.clientEvents.pending()).toBe(1);
});

test('an opt-out that is set before the start keeps both channels silent', async () => {
  const app = await startApp();
  app.trackEvent({ name: 'early' });
  app.setAnalyticsOptOut(true);
  app.initializeTracking('ann');
  app.trackMessageSent();
  await settle();
  expect([sent(), analyticsFetch.mock.calls]).toEqual([[], []]);
  // The analytics client has remembered ann despite the opt-out, so opting in introduces her
  // first. Events from before are not made up for: only the new message is pending.
  app.setAnalyticsOptOut(false);
  app.trackMessageSent();
  expect(app.clientEvents.pending()).toBe(1);
  expect(analyticsFetch.mock.calls.map(([, { body }]) => JSON.parse(body))).toMatchObject([
    { event: '$identify', distinct_id: 'ann' },
    { event: 'Application Opened' },
    { event: 'message_sent', distinct_id: 'ann' },
  ]);
});

// Only the latest screen is remembered while the user is unknown, so 'login' is not sent. The
// second sign-in identifies ann again but does not repeat the opening or its screen.
test('the screen that the app started on is reported once the user is known', async () => {
  const app = await startApp();
  app.tracking?.screen('login');
  app.tracking?.screen('session/[id]');
  app.initializeTracking('ann');
  app.initializeTracking('ann');
  const events = analyticsFetch.mock.calls.map(([, { body }]) => JSON.parse(body));
  expect(events.filter(({ event }) => event === '$screen')).toMatchObject([
    { distinct_id: 'ann', properties: { $screen_name: 'session/[id]' } },
  ]);
});

// The project key is present here too, so tracking is null because this edition has telemetry
// switched off.
test('a private edition records nothing and has no analytics client', async () => {
  const app = await startApp('tulv');
  app.initializeTracking('ann');
  app.trackMessageSent();
  await settle();
  expect([app.tracking, app.clientEvents.pending(), sent(), analyticsFetch.mock.calls]).toEqual([
    null,
    0,
    [],
    [],
  ]);
});

test('a crash is reported once, at the next start', async () => {
  const app = await startApp();
  // Imported after startApp has reset the modules, so that the test and the app share one instance
  // of the store module.
  const { openKeyValueStore } = await import('@/platform/keyValueStore');
  saveCrash(openKeyValueStore('crash-capture'), buildCrashRecord('boom', true, '/inbox', 5));
  app.initializeTracking('ann');
  app.initializeTracking('ann');
  await settle();
  const events = authedFetch.mock.calls.flatMap(([, { body }]) => JSON.parse(body).events);
  // A thrown string has no stack, so nothing follows the @. The time stays 5, that of the crash
  // and not of the report.
  expect(events.filter(({ name }) => name === 'app.crash')).toEqual([
    { name: 'app.crash', ok: false, error: 'boom @ ', screen: '/inbox', props: { fatal: true }, at: 5 },
  ]);
});

// Comparing with toBe proves that the very same error object is passed on, not a wrapped one. Both
// steps finish before the sign-in, so they wait in the buffer and lead the first batch.
test('a tracked step gives back what the step gave, also its failure', async () => {
  const app = await startApp();
  expect(await app.trackStep('card.open', async () => 'card')).toBe('card');
  const failure = new Error('no card');
  await expect(app.trackStep('card.answer', () => Promise.reject(failure), { kind: 'plan' })).rejects.toBe(
    failure,
  );
  app.initializeTracking('ann');
  const [, { body }] = authedFetch.mock.calls[0] ?? [];
  expect(JSON.parse(body).events).toMatchObject([
    { name: 'card.open', ok: true },
    { name: 'card.answer', ok: false, error: 'message=no card', props: { kind: 'plan' } },
    { name: 'app.signed_in' },
  ]);
});
