/** Redirects older links to a conversation's details. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { MissingSessionState } from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useSession } from '@/sync/store/sessionHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { detailsHref } from './detailRoutes';
import { isDetailSection } from './detailSections';

export function SessionInfoRoute() {
  const { id, machineId, section } = useLocalSearchParams<{
    id: string;
    machineId?: string;
    section?: string;
  }>();
  const session = useSession(id);
  const isReady = useIsDataReady();
  const { view, retry } = useMissingSessionResolver(id, session);
  const isFound = !!session;

  useEffect(() => {
    if (!isFound) return;
    router.replace(detailsHref(id, { machineId, section: isDetailSection(section) ? section : undefined }));
  }, [isFound, id, machineId, section]);

  if (!isReady && !isFound) return <CenteredNotice icon="hourglass-outline" hint={t('common.loading')} />;
  return isFound ? null : <MissingSessionState view={view} onRetry={retry} />;
}
