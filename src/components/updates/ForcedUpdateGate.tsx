/** Blocks the app while an update is required. While mounted, it also checks for newer script bundles. */
import { onDemand } from '@/components/ui/onDemand';
import { useOtaStore } from '@/sync/ota/otaStore';
import { useOtaUpdateCadence } from '@/sync/ota/useOtaUpdateCadence';
import { useStorage } from '@/sync/store/storage';
import { resolveForcedUpdate } from './forcedUpdate';

const ForcedUpdateDialog = onDemand(() =>
  import('./ForcedUpdateDialog').then((dialog) => dialog.ForcedUpdateDialog),
);

export function ForcedUpdateGate() {
  useOtaUpdateCadence();
  const native = useStorage((state) => state.nativeUpdateStatus);
  const ota = useOtaStore();
  const update = resolveForcedUpdate({ native, ota });
  return update.kind === 'none' ? null : <ForcedUpdateDialog update={update} checking={ota.checking} />;
}
