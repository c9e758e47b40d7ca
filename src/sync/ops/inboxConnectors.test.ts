/*
 * Checks what the connector operations make of raw machine answers: a delete, the state of group
 * chats and an export. The socket's machineRPC is a spy, so the operations run their own code down
 * to that call. Answers queued with mockResolvedValueOnce are used up in the order of the calls,
 * so each is queued just before the operation that takes it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { exportConnectorSource } from './connectorExport';
import {
  machineInboxConnectorDeletePreflight,
  machineInboxDeleteConnector,
  machineInboxGroupState,
} from './inboxConnectors';

const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  machine.mockReset();
});

test('a connector is deleted only as the user saw it', async () => {
  const state = { source: 's', displayName: 'Mail', updatedAt: 7, sessionId: 'a', canDelete: true };
  machine.mockResolvedValueOnce({ success: true, data: state });
  const preflight = await machineInboxConnectorDeletePreflight('m', 's');
  if (!preflight.success) throw new Error(preflight.error);
  machine.mockResolvedValueOnce({ success: false, error: 'changed since' });
  expect(await machineInboxDeleteConnector('m', preflight.data)).toEqual({
    success: false,
    error: 'changed since',
  });
  // Call 1 is the delete, after the preflight as call 0, and index 2 holds its parameters. Only
  // the preflight's time and session go back as expectations.
  expect(machine.mock.calls[1]?.[2]).toEqual({
    source: 's',
    expectedUpdatedAt: 7,
    expectedSessionId: 'a',
  });
  // Success without data still counts as a failure, and since the answer brings no error, the
  // fallback text is returned.
  machine.mockResolvedValueOnce({ success: true });
  expect(await machineInboxDeleteConnector('m', preflight.data)).toEqual({
    success: false,
    error: 'Connector delete failed',
  });
});

// The first row is smart although its tier says mention, since capture "all" with route "decision"
// outranks the tier. Without a default room the tier is mention.
test.each([
  [{ capture: 'all', route: 'decision', tier: 'mention', focus: 'orders' }, 'smart', 'orders'],
  [{ capture: 'all', route: 'direct', tier: 'silent' }, 'silent', ''],
  [null, 'mention', ''],
])('groups follow the rules of the default room %j; all rooms count', async (rules, tier, focus) => {
  // Received adds up to 3 + 2 = 5, while "many" is no number and counts as 0. The tier of g1 has
  // no effect, because only room "*" sets the default.
  const rooms = [
    { routeKey: 'g1', tier: 'other', smartToday: { received: 3, woken: 1 } },
    { routeKey: 'g2', smartToday: { received: 2, noted: 'many' } },
    { routeKey: 'g3' },
  ];
  const standard = rules ? [{ ...rules, routeKey: '*', smartToday: { ignored: 4 } }] : [];
  machine.mockResolvedValue({ data: { rooms: [...rooms, ...standard], fullGroupSupported: 'yes' } });
  expect(await machineInboxGroupState('m', 's')).toEqual({
    fullGroupSupported: false,
    decisionModelReady: false,
    sourceDefaultTier: tier,
    focus,
    today: { received: 5, woken: 1, noted: 0, ignored: rules ? 4 : 0, unavailable: 0 },
  });
});

test('a package without a list of connectors is one connector itself', async () => {
  const own = { source: 's', platform: 'mail', external_id: 'ada@x', connector_credential: 'sealed' };
  const connector = { source: 's', platform: 'mail', externalId: 'ada@x', connectorCredential: 'sealed' };
  machine.mockResolvedValueOnce({ success: true, data: { ...own, connectors: [], package_b64: 'AA==' } });
  expect(await exportConnectorSource('m', 's')).toMatchObject({
    success: true,
    ...connector,
    localProfileId: null,
    packageB64: 'AA==',
    connectors: [{ ...connector, displayName: null, vaultLocked: false }],
  });
  // A list that isn't empty is expected to be used as it is, with no extra entry for the package
  // itself.
  machine.mockResolvedValueOnce({
    success: true,
    data: { ...own, connectors: [{ source: 't', display_name: 'T', vault_locked: true }] },
  });
  expect(await exportConnectorSource('m', 's')).toMatchObject({
    connectors: [{ source: 't', displayName: 'T', vaultLocked: true }],
  });
  machine.mockResolvedValueOnce({ success: true });
  expect(await exportConnectorSource('m', 's')).toEqual({ success: false, message: 'export failed' });
});

test('while moving is switched off, an export says so and asks nobody', async () => {
  expect(await exportConnectorSource('m', 's')).toEqual({ success: false, message: '迁移功能暂时停用' });
});
