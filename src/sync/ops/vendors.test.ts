import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { listAvailableVendors, probeVendorConnection, resolveVendorMeta } from './vendors';

const call = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  call.mockReset();
});

const applied = { outcome: 'applied', reason: null };
const unsupported = { outcome: 'unsupported', reason: null };
const never = { state: 'unknown', checkedAtUnixMs: 0 };

test('reports of all daemons read alike', async () => {
  const older = {
    name: 'older',
    logged_in: true,
    capabilities: {
      setModel: true,
      abort: 'yes',
      runtime_controls: { permission_mode: { outcome: 'restart_required', reason: 'Start anew' } },
    },
    status: { install_state: 'installed', machine_authenticated: true, connection: { state: 'connected' } },
    connection: { state: 'asleep', checked_at_unix_ms: 5, latency_ms: 7 },
  };
  const bare = { name: 'bare', available: false, status: { authState: 'loggedOut' } };
  call.mockResolvedValueOnce({ vendors: [older, bare, { available: true }] }).mockResolvedValueOnce([bare]);

  const vendors = await listAvailableVendors('m');
  expect(vendors).toEqual([
    {
      name: 'older',
      available: true,
      installed: true,
      loggedIn: true,
      capabilities: {
        setModel: true,
        setPermissionMode: false,
        setSandboxPolicy: false,
        abort: false,
        compact: false,
        runtimeControls: {
          model: applied,
          permissionMode: { outcome: 'restart_required', reason: 'Start anew' },
        },
      },
      status: {
        installState: 'installed',
        authState: 'loggedIn',
        machineAuthenticated: true,
        connection: { state: 'unknown', checkedAtUnixMs: 5, latencyMs: 7 },
      },
    },
    {
      name: 'bare',
      available: false,
      installed: false,
      loggedIn: false,
      capabilities: {
        setModel: false,
        setPermissionMode: false,
        setSandboxPolicy: false,
        abort: false,
        compact: false,
        runtimeControls: { model: unsupported, permissionMode: unsupported },
      },
      status: { installState: 'notInstalled', authState: 'loggedOut', connection: never },
    },
  ]);
  expect(await listAvailableVendors('m')).toEqual(vendors.slice(1));
  expect(vendors.map(resolveVendorMeta)).toEqual(vendors);
});

test('a machine that gives no list has the own vendor', async () => {
  call.mockResolvedValueOnce({ success: true }).mockRejectedValueOnce(new Error('offline'));
  for (const machineId of [null, 'm', 'm']) {
    expect(await listAvailableVendors(machineId)).toMatchObject([{ name: 'norvo', available: true }]);
  }
});

test.each([
  ['an envelope', { success: true, connection: { state: 'connected', checkedAtUnixMs: 5 } }, 'connected', 5],
  ['a bare connection', { state: 'failed', reason: 'no route', checked_at_unix_ms: 5 }, 'failed', 5],
  ['an envelope without a connection', { success: true }, 'unknown', 0],
  ['nothing', null, 'unknown', 0],
])('a probe is read from %s', async (_, answer, state, checkedAtUnixMs) => {
  call.mockResolvedValue(answer);
  expect(await probeVendorConnection('m', 'norvo')).toMatchObject({ state, checkedAtUnixMs });
});

test('a refused probe and one without a machine fail', async () => {
  call.mockResolvedValue({ success: false });
  await expect(probeVendorConnection('m', 'norvo')).rejects.toThrow('Failed to probe norvo connection');
  await expect(probeVendorConnection(null, 'norvo')).rejects.toThrow(
    'Local NorvoHost machine identity not available',
  );
});
