/** Decides whether an update is required before the app can be used. */
import type { OtaState } from '@/sync/ota/otaStore';
import type { NativeUpdateStatus } from '@/sync/store/updateStatus';

export type ForcedUpdate =
  | { kind: 'native'; url: string; version: string | null }
  | { kind: 'ota-ready' | 'ota-downloading'; message: string | null }
  | { kind: 'none' };

export function resolveForcedUpdate({
  native,
  ota,
}: {
  native: NativeUpdateStatus | null;
  ota: Pick<OtaState, 'updateAvailable' | 'mandatory' | 'mandatoryPending' | 'message'>;
}): ForcedUpdate {
  // Without an address, the user would be locked out.
  if (native?.available && native.force && native.updateUrl) {
    return {
      kind: 'native',
      url: native.updateUrl,
      version: native.minVersion || native.latestVersion || null,
    };
  }
  if (ota.mandatory && ota.updateAvailable) return { kind: 'ota-ready', message: ota.message };
  return ota.mandatoryPending ? { kind: 'ota-downloading', message: ota.message } : { kind: 'none' };
}
