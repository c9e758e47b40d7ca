import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { useWobbaSupported } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore, WOBBA_LIST } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { useFreshWobbas } from '../useFreshWobbas';

/** Replaces the ideas until the persona that they belong to has loaded. */
export function OwnerPending() {
  const machineId = useWobbaMachineId();
  useFreshWobbas(machineId, useWobbaSupported());
  const error = useWobbaStore(({ failures }) => failures.get(WOBBA_LIST));
  // The store records a failure.
  const reload = () => refreshWobbas(machineId).catch(() => {});
  if (error) return <LoadErrorState error={error} onRetry={reload} />;
  return (
    <CenteredNotice icon={null} title={t('i18nWobba.ownerPending')}>
      {!!machineId && (
        <Button size="compact" variant="secondary" label={t('loadError.retry')} action={reload} />
      )}
    </CenteredNotice>
  );
}
