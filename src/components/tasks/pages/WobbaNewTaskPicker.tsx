/** Lets the user choose the project of a new task, and makes the machine start its thread there. */
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { DirectoryPickerModal } from '@/components/wobba/DirectoryPickerModal';
import { useAction } from '@/hooks/useAction';
import { startThread } from '@/sync/personas/startThread';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useDaemonCapabilityStatus, useMachine } from '@/sync/store/machineHooks';
import { useProjects } from '@/sync/store/projectHooks';
import {
  type CreatedTask,
  canCreateTask,
  taskProjectChoices,
  WOBBA_TASK_CAPABILITY,
} from '@/sync/tasks/createTask';
import { t } from '@/text';

export function WobbaNewTaskPicker({
  wobba,
  machineId,
  onClose,
  onCreated,
}: {
  wobba: WobbaRecord;
  machineId: string;
  onClose: () => void;
  onCreated: (task: CreatedTask) => void;
}) {
  const status = useDaemonCapabilityStatus(machineId, WOBBA_TASK_CAPABILITY);
  const homeDir = useMachine(machineId)?.metadata?.homeDir;
  const projects = useProjects();
  const [isBrowsing, setIsBrowsing] = useState(false);
  const creation = useAction();
  if (!canCreateTask(wobba, status)) return null;

  const pick = (projectDir: string) => {
    if (creation.busy) return;
    setIsBrowsing(false);
    void creation.run(() => startThread(machineId, wobba.id, projectDir), {
      failureTitle: t('wobbaTask.failedTitle'),
      onDone: (threadId) => onCreated({ threadId, wobbaId: wobba.id }),
    });
    // The picker closes before the answer arrives, so that the user can continue while the machine creates
    // the thread.
    onClose();
  };

  return (
    <ItemList testID="new-task-picker">
      <ItemGroup title={t('wobbaTask.chooseProject')}>
        {taskProjectChoices(
          wobba.workdir,
          projects.flatMap(({ key }) => (key.machineId === machineId ? [key.path] : [])),
        ).map((path, index) => {
          const isOwn = path === wobba.workdir?.trim();
          return (
            <Item
              key={path}
              title={isOwn ? t('wobbaTask.wobbaFolder') : (path.split('/').findLast(Boolean) ?? path)}
              subtitle={path}
              subtitleLines={1}
              icon={<RowIcon name={isOwn ? 'home-outline' : 'folder-outline'} />}
              showChevron={false}
              onPress={() => pick(path)}
              testID={`new-task-project-${index}`}
            />
          );
        })}
        <Item
          title={t('projects.browseOrCreateDirectory')}
          icon={<RowIcon name="folder-open-outline" />}
          showChevron={false}
          onPress={() => {
            Keyboard.dismiss();
            setIsBrowsing(true);
          }}
          testID="new-task-browse"
        />
      </ItemGroup>
      <DirectoryPickerModal
        visible={isBrowsing}
        machineId={machineId}
        homeDir={homeDir}
        initialPath={wobba.workdir || '~'}
        title={t('projects.selectDirectory')}
        onClose={() => setIsBrowsing(false)}
        onSelect={pick}
      />
    </ItemList>
  );
}
