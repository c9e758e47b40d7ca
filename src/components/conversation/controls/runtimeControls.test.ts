import { expect, test, vi } from 'vitest';
import { listAvailableVendorsStrict, resolveVendorMeta, type VendorMeta } from '@/sync/ops/vendors';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { firstScreenStands } from '@/utils/firstScreen';
import { pause } from '@/utils/pause';
import { assembleRuntimeControls, readRuntimeControls, recognizedVendor } from './useSessionRuntimeControls';

vi.mock(import('@/sync/ops/vendors'), async (load) => ({
  ...(await load()),
  listAvailableVendorsStrict: vi.fn(),
}));

const RESTART = { outcome: 'restart_required', reason: 'Start anew' } as const;
const APPLIED = { outcome: 'applied', reason: null } as const;
const RECORD: VendorMeta = resolveVendorMeta({
  name: 'norvo',
  available: true,
  capabilities: {
    setModel: true,
    setPermissionMode: true,
    setSandboxPolicy: true,
    abort: true,
    compact: true,
    runtimeControls: { model: RESTART, permissionMode: APPLIED },
  },
});

const refused = (reason: string | null) => {
  const control = { outcome: 'unsupported', reason };
  return { model: control, permissionMode: control, sandboxPolicySupported: false };
};

test.each([
  [' NORVO ', 'm', RECORD, { model: RESTART, permissionMode: APPLIED, sandboxPolicySupported: true }],
  ['norvo', 'm', undefined, refused(null)],
  ['claude', 'm', RECORD, refused('Resolving runtime controls from the attached machine.')],
  [undefined, undefined, undefined, refused('This session does not expose an executor vendor.')],
])('the vendor %s on the machine %s', (vendor, machineId, record, offered) => {
  const controls = assembleRuntimeControls({ vendor: recognizedVendor(vendor), machineId, record });
  expect(controls).toMatchObject(offered);
});

test('of two choices that wait for the machine, the last one is made last', async () => {
  firstScreenStands();
  const metadata = { path: '/work', host: 'desk', machineId: 'm', vendor: 'norvo' };
  storage.getState().applySessions([sessionRow({ id: 's', metadata })]);
  const slowly = () => pause(50).then(() => [RECORD]);
  vi.mocked(listAvailableVendorsStrict).mockImplementationOnce(slowly).mockResolvedValue([RECORD]);
  const made: string[] = [];
  const choose = async (mode: string) => {
    const { permissionMode } = await readRuntimeControls('s');
    made.push(`${mode} ${permissionMode.outcome}`);
  };
  await Promise.all([choose('bypassPermissions'), choose('default')]);
  expect(made).toEqual(['bypassPermissions applied', 'default applied']);
});
