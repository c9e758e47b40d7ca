import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore, WOBBA_LIST } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { useFreshWobbas } from '../useFreshWobbas';

/** Stands in the place of a persona's ideas while it isn't known whose they are. */
export function OwnerPending() {
  const machineId = useWobbaMachineId();
  useFreshWobbas(machineId, useWobbaCapability(machineId) === 'supported');
  const error = useWobbaStore(({ failures }) => failures.get(WOBBA_LIST));
  // The store tells of a failure.
  const reload = () => refreshWobbas(machineId).catch(() => {});
  if (error) return <LoadErrorState error={error} onRetry={reload} />;
  return (
    <CenteredNotice icon="bulb-outline" title={t('i18nWobba.ownerPending')}>
      {!!machineId && (
        <Button size="compact" variant="secondary" label={t('loadError.retry')} action={reload} />
      )}
    </CenteredNotice>
  );
}
