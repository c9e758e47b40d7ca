/** Says in a list of personas or threads that it could not be read, with another try. Nothing while that isn't so. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { refreshWobbas, refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore, WOBBA_LIST } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** Says nothing where the shown persona's threads could not be read either: one notice serves for both. */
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

/** Holds back the words that there is none of something while the persona's threads, which may have some, aren't known. */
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
