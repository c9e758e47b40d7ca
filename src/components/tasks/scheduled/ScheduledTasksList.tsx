/** Lists and filters the tasks of a machine, and creates new ones. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageSearchBar, PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { ScrollingTabs } from '@/components/ui/SegmentedTabs';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { keptForm } from '@/hooks/keptForm';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ScheduledTaskCard } from './ScheduledTaskCard';
import { EMPTY_TASK_DRAFT, ScheduledTaskComposer } from './ScheduledTaskComposer';
import {
  partitionScheduledTasks,
  type ScheduledTaskFilter,
  scheduledTaskCounts,
  visibleScheduledTasks,
} from './scheduledTaskList';
import type { useScheduledTasks } from './useScheduledTasks';

const useTaskDraft = keptForm(EMPTY_TASK_DRAFT);

type ScheduledTasksListProps = Pick<
  ReturnType<typeof useScheduledTasks>,
  'tasks' | 'loading' | 'loadedOnce' | 'error' | 'refresh' | 'createTask'
> & {
  machineId: string;
  onOpen: (taskId: string) => void;
};

export function ScheduledTasksList({
  machineId,
  tasks,
  loading,
  loadedOnce,
  error,
  refresh,
  createTask,
  onOpen,
}: ScheduledTasksListProps) {
  const [filter, setFilter] = useState<ScheduledTaskFilter>('all');
  const [search, setSearch] = useState('');
  const [draft, setDraft] = useTaskDraft();
  const [isComposing, setComposing] = useState(draft !== EMPTY_TASK_DRAFT);
  const bottom = useListEndInset();
  const { scheduled, legacy } = partitionScheduledTasks(tasks);
  const visible = visibleScheduledTasks(scheduled, filter, search);
  const counts = scheduledTaskCounts(scheduled);

  const otherMachine = useOtherMachineName(machineId);

  const isWaiting = loading && !loadedOnce;
  // Neither a spinner nor an error may replace a task that is being written.
  if (tasks.length === 0 && !isComposing && (isWaiting || error)) {
    return (
      <>
        <PageTopBar />
        <ContentColumn>
          <OtherMachineName machineId={machineId} />
        </ContentColumn>
        {isWaiting ? (
          <CenteredNotice testID="load-waiting" />
        ) : (
          <LoadErrorState error={error} onRetry={refresh} />
        )}
      </>
    );
  }
  return (
    <>
      <PageTopBar />
      <ScreenScroll keyboard contentContainerStyle={{ paddingBottom: bottom + ui.space[8] }}>
        <ContentColumn style={styles.column}>
          <PageTitleBlock
            title={t('settingsScheduledTasks.title')}
            subtitle={otherMachine ?? t('settingsScheduledTasks.subtitle')}
          />
          {error && <LoadErrorState variant="banner" error={error} onRetry={refresh} retrying={loading} />}
          <View style={styles.tools}>
            <View style={styles.search}>
              <PageSearchBar
                value={search}
                onChangeText={setSearch}
                found={visible.length}
                placeholder={t('settingsScheduledTasks.searchPlaceholder')}
                testID="scheduled-tasks-search"
              />
            </View>
            <Button
              label={t('settingsScheduledTasks.newTask')}
              onPress={() => setComposing(!isComposing)}
              testID="scheduled-tasks-new"
            />
          </View>
          {isComposing && (
            <ScheduledTaskComposer
              draft={draft}
              onChange={setDraft}
              onCreate={createTask}
              onCreated={() => {
                setDraft(EMPTY_TASK_DRAFT);
                setComposing(false);
              }}
            />
          )}
          <ScrollingTabs
            items={[
              { key: 'all', label: t('settingsScheduledTasks.filterAll') },
              { key: 'active', label: t('settingsScheduledTasks.filterEnabled'), count: counts.active },
              { key: 'paused', label: t('settingsScheduledTasks.filterPaused'), count: counts.paused },
              { key: 'done', label: t('settingsScheduledTasks.filterDone'), count: counts.done },
            ]}
            active={filter}
            onChange={setFilter}
            equalWidth
            testIdPrefix="scheduled-tasks-filter"
          />
          {legacy.length > 0 && (
            <LegacyTasks key={machineId} machineId={machineId} tasks={legacy} onOpen={onOpen} />
          )}
          {scheduled.length === 0 ? (
            loadedOnce &&
            !error && (
              <CenteredNotice
                icon={null}
                title={t('settingsScheduledTasks.emptyTitle')}
                hint={t('settingsScheduledTasks.emptySubtitle')}
              />
            )
          ) : visible.length > 0 ? (
            <TaskCards machineId={machineId} tasks={visible} onOpen={onOpen} />
          ) : (
            <CenteredNotice icon={null} title={t('settingsScheduledTasks.noResultsForFilter')} />
          )}
        </ContentColumn>
      </ScreenScroll>
    </>
  );
}

type TaskCardsProps = {
  machineId: string;
  tasks: readonly ScheduledTask[];
  onOpen: (taskId: string) => void;
};

/** These tasks are neither filtered nor searched. */
function LegacyTasks({ machineId, tasks, onOpen }: TaskCardsProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.legacy}>
      <DisclosureRow
        label={t('common.withNote', { text: t('settingsScheduledTasks.legacyTasks'), note: tasks.length })}
        isOpen={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.legacyHead}
        labelStyle={styles.legacyTitle}
        testID="scheduled-tasks-legacy"
      />
      <Text style={styles.hint}>{t('settingsScheduledTasks.legacyTasksHint')}</Text>
      {isOpen && <TaskCards machineId={machineId} tasks={tasks} onOpen={onOpen} />}
    </View>
  );
}

function TaskCards({ machineId, tasks, onOpen }: TaskCardsProps) {
  return (
    <Surface tone="grouped" padding={0} style={styles.cards}>
      {tasks.map((task, index) => (
        <View key={task.id} style={index > 0 && styles.divided}>
          <ScheduledTaskCard task={task} machineId={machineId} onViewDetails={() => onOpen(task.id)} />
        </View>
      ))}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { gap: ui.space[4] },
  tools: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  search: { flex: 1, minWidth: 0 },
  legacy: { gap: ui.space[2], marginBottom: ui.space[2] },
  // The pressed background extends beyond the text, which stays aligned with the content below.
  legacyHead: { alignSelf: 'flex-start', marginHorizontal: -ui.space[2] },
  legacyTitle: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  // The pressed background of the line above ends here.
  hint: { ...ui.type.secondary, marginTop: -ui.space[2], color: theme.colors.textSecondary },
  cards: { overflow: 'hidden' },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
}));
