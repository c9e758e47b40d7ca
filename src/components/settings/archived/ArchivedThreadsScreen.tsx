/** The archived conversations of one machine by project. They can be restored or deleted for good. */

import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { IconButton } from '@/components/ui/IconButton';
import { LoadedView } from '@/components/ui/LoadedView';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PageSearchBar, pageBodyStyle } from '@/components/ui/page/PageTitleBlock';
import { useSettingsDetailEmbedded } from '@/components/ui/page/settingsEmbedding';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { usePageMachine } from '@/hooks/usePageMachine';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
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
  if (machineId) return <Archive machineId={machineId} />;
  return (
    <OnceMachinesKnown>
      <CenteredNotice icon={null} title={t('settingsArchivedThreads.noMachineAvailable')} />
    </OnceMachinesKnown>
  );
}

function Archive({ machineId }: { machineId: string }) {
  const { list, busy, isBusy, unarchive, deleteThread, deleteGroup } = useArchivedThreads(machineId);
  const [search, setSearch] = useState('');
  const embedded = useSettingsDetailEmbedded();
  const { bottom } = useSafeAreaInsets();
  const homeDir = useMachine(machineId)?.metadata?.homeDir;
  const shown = filterArchivedThreads(list.data ?? [], search);

  const head = (
    <>
      {!embedded && (
        <Column>
          <View style={styles.bar}>
            <IconButton
              icon="refresh"
              label={t('i18nSettings.refresh')}
              disabled={list.loading}
              onPress={() => void list.reload()}
              testID="archived-threads-refresh"
            />
          </View>
          {/* The header above already names the page, so this is no first-level heading. */}
          <Text accessibilityRole="header" aria-level={2} style={styles.title}>
            {t('settingsArchivedThreads.title')}
          </Text>
          <Text style={styles.subtitle}>{t('settingsArchivedThreads.subtitle')}</Text>
        </Column>
      )}
      <Column style={styles.head}>
        <PageMachineName machineId={machineId} />
        <PageSearchBar
          value={search}
          onChangeText={setSearch}
          found={list.data && shown.length}
          placeholder={t('settingsArchivedThreads.searchPlaceholder')}
          testID="archived-threads-search"
        />
        <LoadedView
          load={list}
          waitingText={t('settingsArchivedThreads.loading')}
          empty={
            <CenteredNotice
              icon={null}
              title={t('settingsArchivedThreads.emptyTitle')}
              hint={t('settingsArchivedThreads.emptySubtitle')}
            />
          }
        >
          {() =>
            shown.length > 0 ? (
              <Text style={styles.count}>{t('settingsArchivedThreads.count', { count: shown.length })}</Text>
            ) : (
              <CenteredNotice icon={null} title={t('settingsArchivedThreads.noResults')} />
            )
          }
        </LoadedView>
      </Column>
    </>
  );

  const renderRow = ({ group, thread }: ListRow) => {
    const isGroupDeleted = isBusy(groupRowId(group));
    return (
      <Column style={thread && isGroupDeleted && styles.fading}>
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
      </Column>
    );
  };

  return (
    <View style={styles.page} testID="screen-settings-archived-threads">
      <VirtualList
        rows={rowsOf(groupArchivedThreads(shown, homeDir))}
        keyOf={({ group, thread }) => thread?.id ?? groupRowId(group)}
        kindOf={({ thread }) => (thread ? 'thread' : 'group')}
        renderRow={renderRow}
        estimatedRowHeight={76}
        header={head}
        footer={<View style={{ height: bottom + ui.space[8] }} />}
      />
    </View>
  );
}

function Column({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const { gutter } = useContentWidth();
  return (
    <View style={{ paddingHorizontal: gutter }}>
      <View style={[pageBodyStyle, style]}>{children}</View>
    </View>
  );
}

function rowsOf(groups: readonly ArchivedGroup[]): ListRow[] {
  return groups.flatMap((group) => [{ group }, ...group.threads.map((thread) => ({ group, thread }))]);
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  head: { gap: ui.space[3] },
  bar: { alignItems: 'flex-end', paddingTop: ui.space[3], paddingBottom: ui.space[2] },
  title: { ...ui.type.display, ...semiBoldText(), marginBottom: ui.space[1], color: theme.colors.text },
  subtitle: { ...ui.type.body, marginBottom: ui.space[5], color: theme.colors.textSecondary },
  count: { ...ui.type.caption, color: theme.colors.textSecondary, paddingLeft: ui.space[3] },
  fading: { opacity: 0.5 },
}));
