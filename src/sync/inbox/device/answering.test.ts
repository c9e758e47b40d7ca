/*
 * Puts requests to a fake phone through answering and draining, with calls to the machine replaced
 * by one spy, and checks what runs on the phone and what is sent back. The last two tests read and
 * grant permissions through the same spy. The ids that answering remembers live in its module and
 * outlast a test, so each test has request ids of its own; a reused id would be refused as
 * answered already.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { answerDeviceToolRequest, drainPendingDeviceToolRequests } from './answering';
import { deviceConnectorId } from './connectorIdentity';
import { getGrantMode } from './grantModes';
import { allowCapability, buildSyncGrants, deviceGrantsStore } from './grants';
import { createPhone } from './phone.fixture';
import { parseDeviceToolRequest } from './toolRequest';

/**
 * Each recorded call holds the machine, the method and the parameters in that order, hence index 1
 * for the method here and index 2 for the parameters below.
 */
const machine = vi.spyOn(apiSocket, 'machineRPC');
const sent = (method: string) => machine.mock.calls.filter((call) => call[1] === method);

beforeEach(() => {
  // Drops the calls of the test before, so that the counts below concern one test alone.
  machine.mockReset();
  machine.mockResolvedValue({ success: true });
});

/**
 * A request in its raw form, addressed to this phone so that it passes the first check. `more`
 * comes last and can override each field.
 */
const waiting = (requestId: string, more = {}) => ({
  requestId,
  deviceId: deviceConnectorId(),
  capability: 'calendar',
  op: 'create_event',
  args: { title: 'Dentist', start: '2026-11-03' },
  ...more,
});
const request = (requestId: string, more = {}) =>
  parseDeviceToolRequest(waiting(requestId, more)) ?? expect.fail('was not accepted');

test('a request that comes twice at once, and again later, is run once', async () => {
  // Does nothing until `createEvent` is called and puts its own `resolve` here.
  let finish = (_id: string) => {};
  const createEvent = vi.fn(() => new Promise<string>((resolve) => (finish = resolve)));
  const phone = createPhone({ createEvent });
  // Not awaited: the id enters `running` before the first pause, so the second call finds it there
  // while the event is still being made.
  const first = answerDeviceToolRequest('home', request('twice'), phone);
  expect(await answerDeviceToolRequest('home', request('twice'), phone)).toBe(false);
  // Calling `finish` any earlier would reach the empty placeholder, and `first` would never
  // resolve.
  await vi.waitFor(() => expect(createEvent).toHaveBeenCalled());
  finish('e1');
  expect(await first).toBe(true);
  // The first run has left `running` by now; this time the id is found in `answered`.
  expect(await answerDeviceToolRequest('home', request('twice'), phone)).toBe(false);
  expect(createEvent).toHaveBeenCalledOnce();
  expect(sent('device-tool-result')[0]?.[2]).toMatchObject({
    requestId: 'twice',
    deviceId: deviceConnectorId(),
    ok: true,
    data: { id: 'e1' },
  });
  // Grants are sent only after a delivered answer, so the two refused calls add none.
  expect(sent('device-connector-sync')).toHaveLength(1);
});

test('a lost answer is sent again, and the event is not made again', async () => {
  const createEvent = vi.fn(async () => 'e1');
  const phone = createPhone({ createEvent });
  // Fails just the first call, which delivers the result; later calls get the default success
  // again.
  machine.mockResolvedValueOnce({ success: false });
  await expect(answerDeviceToolRequest('home', request('lost'), phone)).rejects.toThrow(
    'device-tool-result failed',
  );
  // The result is taken from `undelivered`, so the request is not handled a second time.
  expect(await answerDeviceToolRequest('home', request('lost'), phone)).toBe(true);
  const [lost, delivered] = sent('device-tool-result');
  expect(delivered).toEqual(lost);
  expect(createEvent).toHaveBeenCalledOnce();
});

test('what is meant for others is neither answered nor remembered', async () => {
  const phone = createPhone();
  expect(await answerDeviceToolRequest('home', request('mine', { deviceId: 'other' }), phone)).toBe(false);
  expect(await answerDeviceToolRequest('home', request('mine', { machineId: 'laptop' }), phone)).toBe(false);
  expect(machine).not.toHaveBeenCalled();
  // The same id is accepted now, which shows that the two refusals left no trace of it.
  expect(await answerDeviceToolRequest('home', request('mine', { machineId: 'home' }), phone)).toBe(true);
});

test('what waits on the machine is answered in its order, up to the first failure', async () => {
  const events: string[] = [];
  const createEvent = async ({ title }: { title: string }) => {
    events.push(title);
    return title;
  };
  const titled = (title: string) => waiting(`drain-${title}`, { args: { title, start: '2026-11-03' } });
  machine.mockImplementation(async (_machine, method, params) => {
    if (method === 'device-tool-pending') {
      // The second entry is no complete request; parsing rejects it and the drain goes on to `b`.
      return {
        success: true,
        data: { requests: [titled('a'), { capability: 'camera' }, titled('b'), titled('c')] },
      };
    }
    // Fails once only: `events` holds a and b at the first attempt, and the push makes it three
    // long, so the retry gets through.
    if (method === 'device-tool-result' && params.requestId === 'drain-b' && events.length === 2) {
      events.push('fails');
      throw new Error('offline');
    }
    return { success: true };
  });
  const phone = createPhone({ createEvent });
  await expect(drainPendingDeviceToolRequests('home', phone)).rejects.toThrow('offline');
  expect(events).toEqual(['a', 'b', 'fails']);
  // The machine lists all of them again: `a` is answered already, `b` is sent from the kept result
  // and `c` runs for the first time, which makes 2.
  expect(await drainPendingDeviceToolRequests('home', phone)).toBe(2);
  expect(events).toEqual(['a', 'b', 'fails', 'c']);

  machine.mockResolvedValue({ success: true, data: {} });
  expect(await drainPendingDeviceToolRequests('home', phone)).toBe(0);
});

test('one ability that cannot be read hides no other', async () => {
  const permission = async (capability: string) => {
    if (capability === 'location') throw new Error('no service');
    return 'granted' as const;
  };
  // The states follow the order of `ALL_CAPABILITIES`, where location is the fourth.
  const grants = await buildSyncGrants({ permission }, () => 'on-first-use');
  expect(grants.map(({ state }) => state)).toEqual([
    'granted',
    'granted',
    'granted',
    'unsupported',
    'granted',
    'granted',
    'granted',
  ]);
});

test('what the user allows ahead of its use stays allowed, whatever the system says and whether or not the machine can be reached', async () => {
  const requestPermission = vi.fn(async () => 'denied' as const);
  const explainBeforePrompt = vi.fn(async () => true);
  const phone = createPhone({ permission: async () => 'denied', requestPermission, explainBeforePrompt });
  machine.mockRejectedValue(new Error('offline'));
  // `explained` goes straight to the system's prompt. The mode is stored before that, and the
  // grants are in the store before the sync to the machine rejects.
  const allowing = allowCapability('home', 'My phone', 'health', phone, { explained: true });
  await expect(allowing).rejects.toThrow('offline');
  expect(explainBeforePrompt).not.toHaveBeenCalled();
  expect(requestPermission).toHaveBeenCalledWith('health');
  expect(getGrantMode('health')).toBe('now');
  expect(deviceGrantsStore.getState()).toMatchObject({ loaded: true });
  expect(deviceGrantsStore.getState().grants).toContainEqual({
    capability: 'health',
    state: 'denied',
    mode: 'now',
  });
});
