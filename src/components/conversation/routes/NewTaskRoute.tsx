/** The sheet for giving a persona a new task. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useNavBack } from '@/components/navigation/navActions';
import { type IsStillHere, notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { TaskPageChrome } from '@/components/tasks/pages/TaskPageChrome';
import { WobbaNewTaskPicker } from '@/components/tasks/pages/WobbaNewTaskPicker';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { NavSheetFrame } from './NavSheetFrame';

export function NewTaskRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const wobba = useWobbaForMainThread(id);
  const machineId = useSessionMetadata(id)?.machineId;
  const fallback = { pathname: '/session/[id]', params: { id } } as const;
  const goBack = useNavBack(fallback);
  // The sheet closes while the machine creates the task, and the user may go on elsewhere.
  const isStillHere = useRef<IsStillHere>(null);
  useEffect(
    () => () => {
      // The sheet unmounts before the app's route changes to that of the page below it.
      setTimeout(() => {
        isStillHere.current = notePlace();
      });
    },
    [],
  );
  return (
    <NavSheetFrame kind="sheet" label={t('wobbaTask.menu')} fallback={fallback} testID="new-task-sheet">
      <TaskPageChrome kind="newTask" title={t('wobbaTask.menu')} onBack={goBack} onClose={goBack}>
        {wobba && machineId && (
          <WobbaNewTaskPicker
            wobba={wobba}
            machineId={machineId}
            onClose={goBack}
            onCreated={(task) => {
              if (isStillHere.current?.() !== false) openConversation(task.threadId, { ...task, machineId });
            }}
          />
        )}
      </TaskPageChrome>
    </NavSheetFrame>
  );
}
