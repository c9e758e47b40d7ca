/** The archived conversations of one machine by project. They can be restored or deleted for good. */

import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { IconButton } from '@/components/ui/IconButton';
import { LoadedView } from '@/components/ui/LoadedView';
import { PageSearchBar } from '@/components/ui/page/PageTitleBlock';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { useSettingsSidebarShell } from '@/components/wobba/desktop/desktopShellState';
import { usePageMachine } from '@/hooks/usePageMachine';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ArchivedGroupHeader, ArchivedThreadRow } from './ArchivedThreadRow';
import {
  type ArchivedGroup,
  type ArchivedThread,
  filterArchivedThreads,
  groupArchivedThreads,
} from './archivedGroups';
import { groupRowId, useArchivedThreads } from './useArchivedThreads';

type ListRow = { group: ArchivedGroup; thread?: ArchivedThread };

export function ArchivedThreadsScreen() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const machineId = usePageMachine(routeMachineId);
  const archive = useArchivedThreads(machineId);
  const [search, setSearch] = useState('');
  const besideSidebar = useSettingsSidebarShell();

  if (!machineId) {
    return (
      <OnceMachinesKnown>
        <CenteredNotice icon="desktop-outline" title={t('settingsArchivedThreads.noMachineAvailable')} />
      </OnceMachinesKnown>
    );
  }
  return (
    <View style={styles.page} testID="screen-settings-archived-threads">
      <View style={[styles.column, styles.head]}>
        <PageMachineName machineId={machineId} />
        {!besideSidebar && <Text style={styles.subtitle}>{t('settingsArchivedThreads.subtitle')}</Text>}
        <View style={styles.tools}>
          <View style={styles.search}>
            <PageSearchBar
              value={search}
              onChangeText={setSearch}
              found={archive.list.data && filterArchivedThreads(archive.list.data, search).length}
              placeholder={t('settingsArchivedThreads.searchPlaceholder')}
              testID="archived-threads-search"
            />
          </View>
          {!besideSidebar && (
            <IconButton
              icon="refresh"
              label={t('i18nSettings.refresh')}
              disabled={archive.list.loading}
              onPress={() => void archive.list.reload()}
              testID="archived-threads-refresh"
            />
          )}
        </View>
      </View>
      <LoadedView
        load={archive.list}
        waitingText={t('settingsArchivedThreads.loading')}
        empty={
          // Directly below the search, as on other pages without content.
          <View>
            <CenteredNotice
              icon="archive-outline"
              title={t('settingsArchivedThreads.emptyTitle')}
              hint={t('settingsArchivedThreads.emptySubtitle')}
            />
          </View>
        }
      >
        {(threads) => <Groups threads={threads} search={search} machineId={machineId} archive={archive} />}
      </LoadedView>
    </View>
  );
}

function Groups({
  threads,
  search,
  machineId,
  archive: { busy, isBusy, unarchive, deleteThread, deleteGroup },
}: {
  threads: readonly ArchivedThread[];
  search: string;
  machineId: string;
  archive: ReturnType<typeof useArchivedThreads>;
}) {
  const { bottom } = useSafeAreaInsets();
  const homeDir = useMachine(machineId)?.metadata?.homeDir;
  const shown = filterArchivedThreads(threads, search);
  const rows = rowsOf(groupArchivedThreads(shown, homeDir));

  const renderRow = ({ group, thread }: ListRow) => {
    const isGroupDeleted = isBusy(groupRowId(group));
    return (
      <View style={[styles.column, thread && isGroupDeleted && styles.fading]}>
        {thread ? (
          <ArchivedThreadRow
            thread={thread}
            place={{ isFirst: thread === group.threads[0], isLast: thread === group.threads.at(-1) }}
            working={isBusy(thread.id)}
            disabled={busy && !isBusy(thread.id)}
            onUnarchive={() => void unarchive(thread)}
            onDelete={() => void deleteThread(thread)}
          />
        ) : (
          <ArchivedGroupHeader
            group={group}
            deleting={isGroupDeleted}
            disabled={busy}
            onDeleteAll={() => void deleteGroup(group)}
          />
        )}
      </View>
    );
  };

  return (
    <>
      {shown.length > 0 && (
        <View style={styles.column}>
          <Text style={styles.count}>{t('settingsArchivedThreads.count', { count: shown.length })}</Text>
        </View>
      )}
      <VirtualList
        rows={rows}
        keyOf={({ group, thread }) => thread?.id ?? groupRowId(group)}
        kindOf={({ thread }) => (thread ? 'thread' : 'group')}
        renderRow={renderRow}
        estimatedRowHeight={76}
        empty={<CenteredNotice icon="search" title={t('settingsArchivedThreads.noResults')} />}
        footer={<View style={{ height: bottom + ui.space[8] }} />}
      />
    </>
  );
}

function rowsOf(groups: readonly ArchivedGroup[]): ListRow[] {
  return groups.flatMap((group) => [{ group }, ...group.threads.map((thread) => ({ group, thread }))]);
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  column: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
  },
  head: { gap: ui.space[3], paddingTop: ui.space[4], paddingBottom: ui.space[2] },
  tools: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  search: { flex: 1 },
  count: { ...ui.type.caption, color: theme.colors.textSecondary, paddingLeft: ui.space[3] },
  subtitle: { ...ui.type.body, color: theme.colors.textSecondary },
  fading: { opacity: 0.5 },
}));
