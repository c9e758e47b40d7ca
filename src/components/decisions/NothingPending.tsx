/** Stands in place of the requests. It says that there are none only once their machine has answered. */
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { syncMachineCards } from '@/attention/decisionLoads';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { LOAD_ERROR_VIEWS } from '@/components/ui/loadErrorViews';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { classifyLoadError } from '@/utils/loadError';

export function NothingPending({
  machineId,
  dense,
}: {
  /** As in `WobbaPendingCards`: undefined stands for all machines. */
  machineId: string | null | undefined;
  dense: boolean;
}) {
  const error = useDecisionDockStore(({ errors }) => errors.get(machineId ?? ''));
  if (machineId && error === undefined) return null;
  if (!machineId || !error) return <Text style={dockStyles.hint}>{t('i18nWobba.nothingPending')}</Text>;
  return dense ? (
    <Text style={dockStyles.hint}>{t(LOAD_ERROR_VIEWS[classifyLoadError(error)].title)}</Text>
  ) : (
    <LoadErrorState variant="banner" error={error} onRetry={() => syncMachineCards(machineId)} />
  );
}
