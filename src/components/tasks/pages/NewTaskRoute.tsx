/** The sheet for giving a persona a new task. */
import { useLocalSearchParams } from 'expo-router';
import { NavSheetFrame } from '@/components/shell/NavSheetFrame';
import { useNavBack } from '@/components/shell/navActions';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { TaskPageChrome } from './TaskPageChrome';
import { WobbaNewTaskPicker } from './WobbaNewTaskPicker';

export function NewTaskRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const wobba = useWobbaForMainThread(id);
  const machineId = useSessionMetadata(id)?.machineId;
  const fallback = { pathname: '/session/[id]', params: { id } } as const;
  const goBack = useNavBack(fallback);
  return (
    <NavSheetFrame kind="sheet" label={t('wobbaTask.menu')} fallback={fallback} testID="new-task-sheet">
      <TaskPageChrome kind="newTask" title={t('wobbaTask.menu')} onBack={goBack} onClose={goBack}>
        {wobba && machineId && (
          <WobbaNewTaskPicker
            wobba={wobba}
            machineId={machineId}
            onClose={goBack}
            // The sheet has closed by then, so this depends on where the user is at that moment.
            onCreated={(task) => openConversation(task.threadId, { ...task, machineId })}
          />
        )}
      </TaskPageChrome>
    </NavSheetFrame>
  );
}
