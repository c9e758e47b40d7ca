/** The progress of a persona with fixed data: deadlines, many groups, and work in many folders. */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { WobbaProgressTab, type WobbaProgressTabProps } from '@/components/wobba/progress/WobbaProgressTab';
import { buildProgressModel } from '@/sync/tasks/workItemProgress';
import { parseWobbaWorkItems, type WobbaWorkItemsResponse } from '@/sync/tasks/workItemRecords';
import {
  DEV_HOME_DIR,
  DEV_MAIN_ID,
  DEV_WOBBA_ID,
  deadlineWorkItems,
  repositoryWorkItems,
} from './fixtures/progressAnswers';
import { realShapeWorkItems } from './fixtures/realShapeWorkItems';

const MACHINE_ID = 'dev';

const ignore = () => {};

export function ProgressDeadlineDev() {
  const data = useAnswer(deadlineWorkItems);
  return (
    <Progress
      data={data}
      initialExpanded={data?.items.map(({ todoId }) => todoId)}
      testID="dev-progress-deadline"
    />
  );
}

/** With the parameter `expand`, it scrolls to what waits for the user and expands the first running item. */
export function ProgressGroupsDev() {
  const { expand } = useLocalSearchParams<{ expand?: string }>();
  const data = useAnswer(realShapeWorkItems);
  const active = data && buildProgressModel(data).groups.find(({ id }) => id === 'active')?.items[0];
  return (
    <Progress
      data={data}
      focus={expand ? 'waiting' : null}
      initialExpanded={expand && active ? [active.item.todoId] : []}
      testID="dev-progress-groups"
    />
  );
}

export function ProgressRepoFilterDev() {
  return (
    <Progress
      data={useAnswer(repositoryWorkItems)}
      localMachineId={MACHINE_ID}
      homeDir={DEV_HOME_DIR}
      testID="dev-progress-repo-filter"
    />
  );
}

/** The data is created once, since its times are relative to the opening of the screen. */
function useAnswer(make: (now: number) => unknown) {
  const [data] = useState(() => parseWobbaWorkItems(make(Date.now())));
  return data;
}

function Progress({
  data,
  testID,
  ...tab
}: Partial<Omit<WobbaProgressTabProps, 'data'>> & { data: WobbaWorkItemsResponse | null; testID: string }) {
  return (
    <View style={styles.page} testID={testID}>
      {data && (
        <WobbaProgressTab
          data={data}
          wobbaId={DEV_WOBBA_ID}
          mainSessionId={DEV_MAIN_ID}
          machineId={MACHINE_ID}
          onOpenThread={ignore}
          onOpenAttachment={ignore}
          {...tab}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
