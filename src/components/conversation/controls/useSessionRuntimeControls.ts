/**
 * The settings of a machine's agent that the user can change while a conversation runs: its model, permissions and
 * sandbox.
 */
import { useEffect } from 'react';
import { create } from 'zustand';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { RuntimeControlCapability } from '@/sync/ops/runtimeControls';
import type { VendorMeta } from '@/sync/ops/vendors';
import { storage, useStorage } from '@/sync/store/storage';
import { firstScreen } from '@/utils/firstScreen';
import { createKeyQueue } from '@/utils/keyQueue';

/** The only vendor whose controls are known. */
const OWN_VENDOR = 'norvo';

export type SessionRuntimeControls = {
  /** Null while the vendor is unknown. */
  vendor: typeof OWN_VENDOR | null;
  model: RuntimeControlCapability;
  permissionMode: RuntimeControlCapability;
  sandboxPolicySupported: boolean;
  loaded: boolean;
};

/**
 * The known vendors, by machine and name. All screens share them, so that the next one can show its controls at once.
 */
const useVendors = create<ReadonlyMap<string, VendorMeta>>(() => new Map());

const keyOf = (machineId: string | undefined, vendor: string) => `${machineId || 'global'}:${vendor}`;

/** Null for any other vendor. */
export function recognizedVendor(vendor: string | null | undefined): typeof OWN_VENDOR | null {
  return vendor?.trim().toLowerCase() === OWN_VENDOR ? OWN_VENDOR : null;
}

export function assembleRuntimeControls({
  vendor,
  machineId,
  record,
}: {
  vendor: typeof OWN_VENDOR | null;
  machineId: string | undefined;
  record: VendorMeta | undefined;
}): SessionRuntimeControls {
  const capabilities = vendor ? record?.capabilities : undefined;
  const unsupported: RuntimeControlCapability = {
    outcome: 'unsupported',
    reason: reasonWithoutVendor(vendor, machineId),
  };
  return {
    vendor,
    model: capabilities?.runtimeControls.model ?? unsupported,
    permissionMode: capabilities?.runtimeControls.permissionMode ?? unsupported,
    sandboxPolicySupported: capabilities?.setSandboxPolicy === true,
    loaded: !!capabilities,
  };
}

function reasonWithoutVendor(vendor: string | null, machineId: string | undefined): string | null {
  if (vendor) return null;
  return machineId
    ? 'Resolving runtime controls from the attached machine.'
    : 'This session does not expose an executor vendor.';
}

export function useSessionRuntimeControls(sessionId: string | undefined): SessionRuntimeControls {
  const metadata = useStorage((state) => (sessionId ? state.sessions.get(sessionId)?.metadata : null));
  const machineId = metadata?.machineId;
  const sessionVendor = recognizedVendor(metadata?.vendor);
  const fetched = useKeyedLoad(
    !sessionVendor && machineId && sessionId ? [machineId, sessionId] : null,
    fetchVendor,
  );
  const vendor = sessionVendor ?? fetched.data ?? null;
  const record = useVendors((vendors) => (vendor ? vendors.get(keyOf(machineId, vendor)) : undefined));
  const learn = () => {
    if (vendor) void learnVendors(machineId).catch(() => {});
  };
  useEffect(() => {
    if (vendor) void learnVendors(machineId).catch(() => {});
  }, [machineId, vendor]);
  useMachineReturn(machineId, learn);
  return assembleRuntimeControls({ vendor, machineId, record });
}

const reads = createKeyQueue();

/**
 * For a choice, which the user may make before the machine has said what it can change. Two choices get their answers in
 * their order, so that the last one wins.
 */
export const readRuntimeControls = (sessionId: string): Promise<SessionRuntimeControls> =>
  reads.run(sessionId, async () => {
    const { machineId, vendor: named } = storage.getState().sessions.get(sessionId)?.metadata ?? {};
    let vendor = recognizedVendor(named);
    if (!vendor && machineId) vendor = await fetchVendor([machineId, sessionId]).catch(() => null);
    const key = vendor ? keyOf(machineId, vendor) : '';
    if (key && !useVendors.getState().has(key)) await learnVendors(machineId).catch(() => {});
    return assembleRuntimeControls({ vendor, machineId, record: useVendors.getState().get(key) });
  });

async function fetchVendor([machineId, sessionId]: readonly [string, string]) {
  const { machineGetSession } = await import('@/sync/ops/sessionLists');
  return recognizedVendor((await machineGetSession(machineId, sessionId))?.metadata?.vendor);
}

async function learnVendors(machineId: string | undefined): Promise<void> {
  await firstScreen();
  const { listAvailableVendors, listAvailableVendorsStrict } = await import('@/sync/ops/vendors');
  const keep = (vendors: readonly VendorMeta[], mayReplace: boolean) => {
    const learned = vendors.map((vendor) => [keyOf(machineId, vendor.name), vendor] as const);
    useVendors.setState(
      (current) => new Map(mayReplace ? [...current, ...learned] : [...learned, ...current]),
      true,
    );
  };
  try {
    if (machineId) return keep(await listAvailableVendorsStrict(machineId), true);
  } catch {
    // The cached vendors of the machine stay. If there are none, all settings count as changeable.
  }
  keep(await listAvailableVendors(null), false);
}
