/** The scheduled tasks of one machine, as a settings page and as a tab of the phone's home. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { SETTINGS_DESTINATIONS } from '@/components/navigation/settingsDestinations';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { DetailBackBar, PageTopBar } from '@/components/ui/page/PageTopBar';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { useMachineDetail } from '@/hooks/useMachineDetail';
import { usePageMachine } from '@/hooks/usePageMachine';
import { pushRouteDetail, type RouteDetail, useCloseOnce } from '@/hooks/useRouteDetail';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { openRunConversation } from './openRunConversation';
import { ScheduledTaskDetailPanel } from './ScheduledTaskDetailPanel';
import { ScheduledTasksList } from './ScheduledTasksList';
import { useScheduledTasks } from './useScheduledTasks';

const DETAIL_PARAM = 'task';

export function ScheduledTasksScreen() {
  return <MachineTasks {...useMachineDetail(DETAIL_PARAM)} />;
}

/** The details open on the settings page, since a new entry of the home would mount a second one. */
export function ScheduledTasksTab() {
  const machineId = usePageMachine(useWobbaMachineId());
  const { path } = SETTINGS_DESTINATIONS['scheduled-tasks'];
  const open = (id: string) => pushRouteDetail(path, DETAIL_PARAM, id, { machineId });
  return <MachineTasks machineId={machineId} detail={{ id: null, open, close: () => {} }} />;
}

function MachineTasks({ machineId, detail }: { machineId: string | undefined; detail: RouteDetail }) {
  const operations = useScheduledTasks({ machineId });
  const { tasks, loading, loadedOnce } = operations;
  const task = tasks.find(({ id }) => id === detail.id);
  const closeDetail = useCloseOnce(detail, !task && loadedOnce && !loading);

  if (!machineId) {
    return (
      <View style={styles.page} testID="screen-scheduled-tasks">
        <PageTopBar />
        <OnceMachinesKnown>
          <CenteredNotice icon={null} title={t('settingsScheduledTasks.noMachineAvailable')} />
        </OnceMachinesKnown>
      </View>
    );
  }
  return task ? (
    <TaskPage key={task.id} task={task} machineId={machineId} operations={operations} onClose={closeDetail} />
  ) : (
    <View style={styles.page} testID="screen-scheduled-tasks">
      <ScheduledTasksList {...operations} machineId={machineId} onOpen={detail.open} />
    </View>
  );
}

function TaskPage({
  task,
  machineId,
  operations,
  onClose,
}: {
  task: ScheduledTask;
  machineId: string;
  operations: ReturnType<typeof useScheduledTasks>;
  onClose: () => void;
}) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.page} testID="scheduled-task-page">
      <DetailBackBar title={task.name} onBack={onClose} testID="scheduled-task-back" />
      <ScreenScroll keyboard contentContainerStyle={{ paddingBottom: bottom + ui.space[8] }}>
        <ContentColumn style={styles.detail}>
          <OtherMachineName machineId={machineId} />
          <ScheduledTaskDetailPanel
            task={task}
            machineId={machineId}
            onToggle={operations.toggleTask}
            onSetStatus={operations.setTaskStatus}
            onDelete={operations.deleteTask}
            onUpdate={operations.updateTask}
            onRunNow={operations.runTaskNow}
            onViewSession={(sessionId) => void openRunConversation(machineId, sessionId)}
            onDeleted={onClose}
          />
        </ContentColumn>
      </ScreenScroll>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  detail: { gap: ui.space[5], paddingTop: ui.space[3] },
}));
