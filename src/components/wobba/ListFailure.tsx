/** Reports in a list of personas or threads that it failed to load, and offers another try. Shows nothing otherwise. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { refreshWobbas, refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore, WOBBA_LIST } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** Shows nothing if the threads of the current persona failed to load too: a single notice is enough. */
export function WobbasFailure({ machineId, wobbaId }: { machineId: string; wobbaId: string | null }) {
  const error = useWobbaStore(({ failures }) =>
    wobbaId && failures.has(wobbaId) ? null : failures.get(WOBBA_LIST),
  );
  const retry = () => refreshWobbas(machineId);
  return error ? <Notice error={error} humanMessage={t('wobbaUi.wobbasFailed')} onRetry={retry} /> : null;
}

export function ThreadsFailure({ machineId, wobbaId }: { machineId: string; wobbaId: string }) {
  const error = useWobbaStore(({ failures }) => failures.get(wobbaId));
  const retry = () => Promise.all([refreshWobbaThreads(machineId, wobbaId), refreshWobbas(machineId)]);
  return error ? <Notice error={error} humanMessage={t('wobbaUi.threadsFailed')} onRetry={retry} /> : null;
}

/** For a text such as "No threads yet", which is true only once the persona's threads have loaded. */
export function OnceThreadsKnown({
  children,
  ...persona
}: {
  machineId: string;
  wobbaId: string;
  children: ReactNode;
}) {
  const isKnown = useWobbaStore(({ threadsByWobba }) => threadsByWobba.has(persona.wobbaId));
  return isKnown ? children : <ThreadsFailure {...persona} />;
}

function Notice(failure: { error: unknown; humanMessage: string; onRetry: () => Promise<unknown> }) {
  return (
    <View style={styles.notice}>
      <LoadErrorState variant="banner" {...failure} />
    </View>
  );
}

const styles = StyleSheet.create({ notice: { padding: ui.space[2] } });
