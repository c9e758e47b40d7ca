import { expect, test } from 'vitest';
import { resolveVendorMeta, type VendorMeta } from '@/sync/ops/vendors';
import { assembleRuntimeControls, recognizedVendor } from './useSessionRuntimeControls';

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
