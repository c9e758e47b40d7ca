/*
 * Runs the opener on a fake clock, with a mocked machine and a router that notes its calls as
 * text. The tests choose when the machines connect, when the router reports a place and how long a
 * lookup takes, and then compare the noted calls and their order. Since taps open one after
 * another, the time that a test lets pass must include the 500 ms that the opener may wait after a
 * navigation.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { openRequest } from '@/components/navigation/openRequest';
import { notingRouter } from '@/components/navigation/router.fixture';
import {
  connectMachines,
  ROOT,
  resetStores,
  storeSessions,
  THREADS,
  XENA,
} from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { pause } from '@/utils/pause';
import { PushOpener } from './PushOpener';
import { resolvePushTargetSessionId } from './runPushOpen';

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that its factories use must exist that
 * early too.
 */
const { machine, resolveCardPush, alert } = vi.hoisted(() => ({
  machine: { machineWobbaList: vi.fn(), machineWobbaOpen: vi.fn(), machineWobbaThreads: vi.fn() },
  resolveCardPush: vi.fn(),
  alert: vi.fn(),
}));
vi.mock('@/sync/ops/wobbas', () => machine);
vi.mock('@/modal', () => ({ Modal: { alert } }));
// Replaces the lookup alone. `pushCardId`, which the opener also imports from there, stays real.
vi.mock('@/attention/cardPush', async (original) => ({ ...(await original<object>()), resolveCardPush }));

const PHONE = { pathname: '/', selectedSession: '', wide: false };
/**
 * `JSON.stringify` leaves out an undefined machine, so `shows('')` expects `setParams
 * {"session":""}`. The texts are compared whole, so the order of the keys counts: `navigate` puts
 * `machineId` first.
 */
const shows = (session: string, machineId?: string) => `setParams ${JSON.stringify({ machineId, session })}`;
const ownPage = (cardId: string) => `push /interact?machine=m&request=${cardId}`;
/**
 * Even with 0 ms this lets pending promises settle, which is enough where no timer is involved.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const after = (ms: number, answer: unknown) => () =>
  pause(ms, new AbortController().signal).then(() => answer);

let router = notingRouter();
let opener = new PushOpener(router);
/**
 * A test that starts another opener must store its stop function here, because `afterEach` stops
 * whatever this holds.
 */
let stop = () => {};

beforeEach(() => {
  vi.useFakeTimers();
  // This also removes the answers of the mocks, so the default answers must be set after it.
  vi.resetAllMocks();
  machine.machineWobbaList.mockResolvedValue([ROOT, XENA]);
  machine.machineWobbaThreads.mockImplementation(async (_machineId, id) => ({ threads: THREADS.get(id) }));
  resetStores();
  router = notingRouter();
  opener = new PushOpener(router);
  stop = opener.start();
  opener.setPlace(PHONE);
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

test('a tap that starts the app waits for the router and the machine, and loads its data only once', async () => {
  opener.setPlace(null);
  opener.tap({ sessionId: 'xena-alias' });
  await pass(1_000);
  // Now there is a place, but no machine has connected, so the decision still has to wait.
  opener.setPlace({ ...PHONE, wide: true });
  await pass(1_000);
  expect(router.calls).toEqual([]);

  connectMachines();
  await pass();
  expect(router.calls).toEqual(['push /wobba/xena']);
  expect(useWobbaStore.getState().openThread).toEqual({ wobbaId: 'xena', threadId: 'xena-task' });
  // Store changes make the opener decide again and again, yet the list is requested once, and the
  // threads once for each of the two personas.
  expect(machine.machineWobbaList).toHaveBeenCalledTimes(1);
  expect(machine.machineWobbaThreads).toHaveBeenCalledTimes(2);
});

test('a plain conversation opens after 15 seconds without an answer, and at once after a refusal', async () => {
  opener.tap({ sessionId: 'xena-alias', machineId: 'm' });
  await pass(14_999);
  expect(router.calls).toEqual([]);
  // One millisecond reaches the limit of 15 seconds. The other 500 let the wait for the router's
  // new place run out, so the next tap isn't held up.
  await pass(501);
  expect(router.calls).toEqual([shows('xena-alias', 'm')]);

  connectMachines();
  machine.machineWobbaList.mockRejectedValue(new Error('away'));
  opener.tap({ sessionId: 'xena-old' });
  // No time passes here: the refusal itself ends the wait.
  await pass();
  expect(router.calls.at(-1)).toBe(shows('xena-old'));
});

test('the last of several taps ends up on screen, even if it was visible before or the router has thrown', async () => {
  connectMachines();
  // The first tap, `root-task`, hits this error. It leaves no call behind, and the two other taps
  // still open.
  vi.spyOn(router, 'setParams').mockImplementationOnce(() => {
    throw new Error('not now');
  });
  for (const sessionId of ['root-task', 'xena-main', 'root-main']) opener.tap({ sessionId });
  await pass(500);
  // The last tap, `root-main`, was visible at the starting place. It opens because it is judged by
  // this new place, where `xena-main` is selected.
  opener.setPlace({ ...PHONE, selectedSession: 'xena-main' });
  await pass();
  expect(router.calls).toEqual([shows('xena-main'), shows('')]);
});

test('a conversation of another machine opens there, though the notification does not name it', async () => {
  connectMachines();
  storeSessions({ id: 'far', metadata: { path: '/', host: 'laptop', machineId: 'other' } });
  opener.tap({ sessionId: 'far' });
  await pass();
  expect(router.calls).toEqual([shows('far', 'other')]);
});

test('a card keeps its place in the queue, and is looked up only after the machines have loaded', async () => {
  resolveCardPush.mockImplementation(
    after(3_000, { kind: 'card', sessionId: 'xena', machineId: 'm', cardId: 'c' }),
  );
  opener.tap({ cardId: 'c', machineId: 'm' });
  opener.tap({ sessionId: 'root-task' });
  // The lookup starts after 1 second, when the machines connect, and answers at 4 seconds, within
  // the 10 that a card may take. `root-task` follows at 4.5 seconds, after the wait for a new
  // place.
  await pass(1_000);
  connectMachines();
  await pass(3_500);
  expect(resolveCardPush.mock.lastCall?.[1]).toEqual(['m', 'other']);
  // The machine keeps no work items, so there are no details that could show the card, and it opens on a page
  // of its own.
  expect(router.calls).toEqual([shows('xena-main'), ownPage('c'), shows('root-task')]);
});

test('a card found too late opens nothing, a missing one shows the reason, and a report opens the default persona', async () => {
  connectMachines();
  opener.setPlace({ ...PHONE, selectedSession: 'chat' });
  machine.machineWobbaOpen.mockResolvedValue(ROOT);
  // The three lookups start together, in the order of the taps. The first answers 1 ms after its
  // slot has ended, so its result is ignored.
  resolveCardPush
    .mockImplementationOnce(
      after(10_001, { kind: 'card', sessionId: 'late', machineId: 'm', cardId: 'late' }),
    )
    .mockRejectedValueOnce(new Error('Not here yet'))
    .mockResolvedValueOnce({ kind: 'report', machineId: null });
  for (const cardId of ['late', 'lost', 'rp_1']) opener.tap({ cardId });
  await pass(20_000);
  expect(router.calls).toEqual([shows('')]);
  expect(alert).toHaveBeenCalledExactlyOnceWith(expect.any(String), 'Not here yet');
});

test('only the last request opened without a handler is kept, and a waiting tap is dropped with its handler', async () => {
  opener.tap({ sessionId: 'root-task' });
  stop();
  openRequest({ machineId: 'm', requestId: 'first', ownerSessionId: 'root-task' });
  openRequest({ machineId: 'm', requestId: 'second', promptId: 'password', ownerSessionId: 'xena-task' });
  expect(secretAttentionStore.getState().pendingFocus).toMatchObject({
    requestId: 'second',
    promptId: 'password',
  });

  connectMachines();
  const next = new PushOpener(router);
  // Starting hands over the kept request before there is a place, so it waits in the queue until
  // the next line.
  stop = next.start();
  next.setPlace(PHONE);
  await pass(20_000);
  // The conversation had time to show the request.
  expect(router.calls).toEqual([shows('xena-task'), ownPage('second')]);
});

// The first id is decoded and loses its query. The second is no valid escape and stays as it is.
// The third path names no conversation, so the tapped one counts.
test.each([
  ['/session/a%20b?machineId=m', 'a b'],
  ['/session/100%', '100%'],
  ['/elsewhere', 'tapped'],
])('the conversation that shows at %s is "%s"', (href, sessionId) => {
  expect(resolvePushTargetSessionId({ kind: 'session', href }, 'tapped')).toBe(sessionId);
});
