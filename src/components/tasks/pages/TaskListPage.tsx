/** The tasks of a conversation, grouped by what they need. Finished tasks are collapsed. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { RequestsElsewhere } from '@/components/decisions/RequestsElsewhere';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { rowValueStyles } from '@/components/ui/page/rowValueStyles';
import { ChoiceMenu } from '@/components/ui/popover/ChoiceMenu';
import type { TaskGroupKey, TaskList, TaskRow } from '@/sync/tasks/taskList';
import { moreLabel } from '@/sync/tasks/taskTexts';
import { t } from '@/text';
import { TaskItem } from './taskItems';

export type TaskListPageProps = {
  /** The conversation whose tasks these are. */
  sessionId: string;
  list: TaskList;
  /** The open tasks of all projects. */
  openTasks: readonly TaskRow[];
  /** The chosen project; null for all. */
  repoKey: string | null;
  onRepoKey: (repoKey: string | null) => void;
  onOpenTask: (taskId: string) => void;
  onNew?: () => void;
  newBusy?: boolean;
  /** Set if there are finished tasks that haven't loaded. `count` is their number. */
  doneMore?: { count: number; loading: boolean; failed: boolean };
  onLoadMoreDone?: () => void;
  onRemove?: (row: TaskRow) => void;
};

export function TaskListPage({
  sessionId,
  list,
  openTasks,
  repoKey,
  onRepoKey,
  onOpenTask,
  onNew,
  newBusy,
  doneMore,
  onLoadMoreDone,
  onRemove,
}: TaskListPageProps) {
  const [isDoneOpen, setIsDoneOpen] = useState(false);
  const rows = (tasks: readonly TaskRow[]) =>
    tasks.map((row) => <TaskItem key={row.taskId} row={row} onOpen={onOpenTask} onRemove={onRemove} />);

  return (
    <ItemList testID="task-list">
      <ItemGroup>
        <ProjectItem list={list} repoKey={repoKey} onRepoKey={onRepoKey} />
        {onNew && (
          <Item
            title={t('i18nSession.taskNew')}
            icon={<RowIcon name="add-circle-outline" />}
            showChevron={false}
            disabled={newBusy}
            loading={newBusy}
            onPress={onNew}
            testID="task-new"
          />
        )}
      </ItemGroup>
      <RequestsElsewhere mainThreadId={sessionId} openTasks={openTasks} />
      {list.open.length === 0 && list.done.length === 0 && (
        <ItemGroup>
          <Item title={t('i18nSession.taskEmpty')} icon={<RowIcon name="checkbox-outline" />} />
        </ItemGroup>
      )}
      {list.groups.map((group) => (
        <ItemGroup key={group.key} title={groupTitle(group.key)} testID={`task-group-${group.key}`}>
          {rows(group.rows)}
        </ItemGroup>
      ))}
      {(list.done.length > 0 || doneMore) && (
        <ItemGroup testID="task-group-done">
          <Item
            title={t('i18nSession.progressDone')}
            icon={<RowIcon name="checkmark-done-outline" />}
            expanded={isDoneOpen}
            onPress={() => setIsDoneOpen(!isDoneOpen)}
            testID="task-done-toggle"
          />
          {isDoneOpen && rows(list.done)}
          {isDoneOpen && doneMore && (
            <Item
              title={moreLabel(doneMore.count, doneMore)}
              icon={<RowIcon name="time-outline" />}
              loading={doneMore.loading}
              onPress={onLoadMoreDone}
              testID="task-done-more"
            />
          )}
        </ItemGroup>
      )}
    </ItemList>
  );
}

function ProjectItem({
  list: { repos },
  repoKey,
  onRepoKey,
}: Pick<TaskListPageProps, 'list' | 'repoKey' | 'onRepoKey'>) {
  const anchor = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  const chosen = repos.find(({ key }) => key === repoKey);
  const all = { key: null, label: t('i18nSession.taskAllProjects') };
  return (
    <View ref={anchor}>
      <Item
        title={t('i18nSession.taskProject')}
        icon={<RowIcon name="folder-outline" />}
        detail={chosen?.name ?? all.label}
        detailStyle={rowValueStyles.value}
        onPress={() => setIsOpen(true)}
        testID="task-project"
      />
      <ChoiceMenu
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setIsOpen(false)}
        choices={[all, ...repos.map(({ key, name }) => ({ key, label: name }))]}
        chosen={repoKey}
        onChoose={onRepoKey}
        testID="task-project-menu"
      />
    </View>
  );
}

function groupTitle(key: TaskGroupKey): string {
  switch (key) {
    case 'needsYou':
      return t('i18nSession.taskGroupNeedsYou');
    case 'active':
      return t('i18nSession.taskGroupActive');
    case 'review':
      return t('i18nSession.taskGroupReview');
    case 'external':
      return t('i18nSession.taskGroupExternal');
    case 'todo':
      return t('i18nSession.taskGroupTodo');
  }
}
