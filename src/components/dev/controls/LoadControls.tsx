/** A small page in the standard structure: a keyed load, its view, actions on rows and pull to refresh. */
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { Item } from '@/components/ui/Item';
import { LoadedView } from '@/components/ui/LoadedView';
import { useAction } from '@/hooks/useAction';
import { usePullToRefresh } from '@/hooks/usePullToRefresh';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

const MACHINES = ['Answers', 'Empty', 'Offline', 'Fails on reload'] as const;
const travel = () => new Promise((resolve) => setTimeout(resolve, 800));

type Machine = (typeof MACHINES)[number];

async function listTasks(machine: Machine, isReload: boolean): Promise<string[]> {
  await travel();
  if (machine === 'Offline') throw new Error('Target socket disconnected');
  if (machine === 'Fails on reload' && isReload) throw new Error('Request timeout');
  return machine === 'Empty' ? [] : ['Morning summary', 'Weekly backup', 'Protected task'];
}

async function deleteTask(task: string) {
  await travel();
  return task === 'Protected task' ? { success: false, error: 'This task is protected.' } : { success: true };
}

export function LoadControls() {
  const [machine, setMachine] = useState<Machine>('Answers');
  const tasks = useKeyedLoad(machine, (key, { force }) => listTasks(key, force));
  const action = useAction({ key: machine });
  const { refreshControl, refreshButton } = usePullToRefresh(tasks.reload);

  const remove = (task: string) =>
    void action.run(() => deleteTask(task), {
      row: task,
      failureTitle: 'Delete failed',
      onDone: () => tasks.update((current) => current.filter((other) => other !== task)),
    });

  return (
    <ControlSection title="Loading and acting">
      <ControlRow>
        {MACHINES.map((name) => (
          <ChoicePill key={name} label={name} selected={name === machine} onPress={() => setMachine(name)} />
        ))}
        {refreshButton}
      </ControlRow>
      <ScrollView
        style={styles.page}
        contentContainerStyle={styles.content}
        refreshControl={refreshControl}
        nestedScrollEnabled
        testID="load-sample"
      >
        <LoadedView
          load={tasks}
          waitingText="Loading tasks…"
          empty={<CenteredNotice icon="time-outline" title="No tasks" />}
        >
          {(rows) =>
            rows.map((task) => (
              <Item
                key={task}
                title={task}
                rightElement={
                  <Button
                    size="compact"
                    variant="secondary"
                    label="Delete"
                    loading={action.isBusy(task)}
                    disabled={action.busy}
                    onPress={() => remove(task)}
                  />
                }
              />
            ))
          }
        </LoadedView>
      </ScrollView>
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { height: 360, borderRadius: ui.radius.card, backgroundColor: theme.colors.surface },
  content: { flexGrow: 1, padding: ui.space[3] },
}));
