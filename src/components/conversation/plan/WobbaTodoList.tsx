/** The plan of a conversation: the steps in progress, the pending ones, and on request the completed ones. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { groupWobbaTodos } from '@/components/navigation/wobbaTabStore';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { MoreRow } from '@/components/ui/MoreRow';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useSetting } from '@/sync/store/settingsHooks';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { CompletedTodoPages } from './useCompletedTodoPages';

const ICONS: Record<PlanItem['status'], IconName> = {
  in_progress: 'ellipse-outline',
  pending: 'square-outline',
  completed: 'checkmark-circle',
};

export function WobbaTodoList({
  todos,
  completed,
  emptyText,
}: {
  /** The steps that are still open. */
  todos: readonly PlanItem[] | null;
  completed: CompletedTodoPages;
  emptyText: string;
}) {
  // If the user prefers collapsed lists, only the steps in progress show at first.
  const startsExpanded = useSetting('expandTodos');
  const [isPendingOpen, setPendingOpen] = useState(false);
  const [openScope, setOpenScope] = useState<CompletedTodoPages['scope'] | null>(null);
  const { inProgress, pending } = groupWobbaTodos(todos);
  const { scope, rows, count, loading, error, nextOffset, loadMore } = completed;
  const isOpen = openScope === scope;
  const pendingLabel = `${t('i18nWobba.notStarted')} ${pending.length}`;

  const toggle = () => {
    if (!isOpen && rows.length === 0) loadMore();
    setOpenScope(isOpen ? null : scope);
  };

  if (inProgress.length === 0 && pending.length === 0 && count === 0) {
    return <CenteredNotice icon="checkmark-done-outline" title={emptyText} testID="todos-empty" />;
  }
  return (
    <ItemList testID="todos-tab">
      {inProgress.length > 0 && (
        <ItemGroup title={`${t('i18nWobba.inProgress')} ${inProgress.length}`}>
          <Todos todos={inProgress} />
        </ItemGroup>
      )}
      {pending.length > 0 && (
        <ItemGroup title={startsExpanded ? pendingLabel : undefined}>
          {!startsExpanded && (
            <Item
              title={pendingLabel}
              expanded={isPendingOpen}
              onPress={() => setPendingOpen(!isPendingOpen)}
              testID="todos-pending"
            />
          )}
          {(startsExpanded || isPendingOpen) && <Todos todos={pending} />}
        </ItemGroup>
      )}
      {count !== 0 && (
        <ItemGroup>
          <Item
            title={`${t('i18nWobba.completed')} ${count ?? t('i18nWobba.countUnverified')}`}
            expanded={isOpen}
            onPress={toggle}
            testID="todos-completed"
          />
          {isOpen && <Todos todos={rows} />}
          {isOpen && error && (
            <FailureText color="textDestructive" style={styles.failure}>
              {failureWords(error)}
            </FailureText>
          )}
          {isOpen && nextOffset !== null && (
            <MoreRow
              label={loading ? t('i18nWobba.loading') : t('i18nWobba.moreCompleted')}
              loading={loading}
              onPress={loadMore}
              testID="todos-more"
            />
          )}
        </ItemGroup>
      )}
    </ItemList>
  );
}

function Todos({ todos }: { todos: readonly PlanItem[] }) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  return todos.map(({ id, content, status }, index) => (
    // The ids alone aren't unique, since agents number the steps of each plan from the start.
    <View key={`${index}-${id}`} style={styles.todo} testID={`todo-${status}`}>
      <View style={styles.mark}>
        <Icon name={ICONS[status]} size={20} color={status === 'in_progress' ? text : textSecondary} />
      </View>
      <Text
        style={[
          styles.content,
          status === 'in_progress' && styles.current,
          status === 'completed' && styles.done,
        ]}
      >
        {content}
      </Text>
    </View>
  ));
}

const styles = StyleSheet.create((theme) => ({
  todo: {
    flexDirection: 'row',
    gap: ui.space[3],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
  },
  /** Centers the icon on the first line of text. */
  mark: { height: ui.type.body.lineHeight, justifyContent: 'center' },
  content: { ...ui.type.body, flex: 1, color: theme.colors.text },
  current: semiBoldText(),
  done: { color: theme.colors.textSecondary, textDecorationLine: 'line-through' },
  failure: { paddingVertical: ui.space[2], paddingHorizontal: ui.space[4] },
}));
