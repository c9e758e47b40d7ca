/** The plan of a conversation: what is at work, what comes next, and on request what is done. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { groupWobbaTodos } from '@/components/wobba/wobbaTabStore';
import { useSetting } from '@/sync/store/settingsHooks';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SectionLabel } from '../detail/detailParts';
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
  /** Those that are still open. */
  todos: readonly PlanItem[] | null;
  completed: CompletedTodoPages;
  emptyText: string;
}) {
  // Those who have long lists folded see what is at work, and open the rest.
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
    return <CenteredNotice icon="checkmark-done-outline" hint={emptyText} testID="todos-empty" />;
  }
  return (
    <ScreenScroll contentContainerStyle={styles.page} testID="todos-tab">
      {inProgress.length > 0 && (
        <>
          <SectionLabel text={`${t('i18nWobba.inProgress')} ${inProgress.length}`} />
          <TodoCard todos={inProgress} />
        </>
      )}
      {pending.length > 0 && (
        <>
          {startsExpanded ? (
            <SectionLabel text={pendingLabel} />
          ) : (
            <SectionToggle
              label={pendingLabel}
              isOpen={isPendingOpen}
              onPress={() => setPendingOpen(!isPendingOpen)}
              testID="todos-pending"
            />
          )}
          {(startsExpanded || isPendingOpen) && <TodoCard todos={pending} />}
        </>
      )}
      {count !== 0 && (
        <SectionToggle
          label={`${t('i18nWobba.completed')} ${count ?? t('i18nWobba.countUnverified')}`}
          isOpen={isOpen}
          onPress={toggle}
          testID="todos-completed"
        />
      )}
      {isOpen && (
        <>
          {rows.length > 0 && <TodoCard todos={rows} />}
          {error !== null && (
            <Text role="alert" style={styles.failure}>
              {error}
            </Text>
          )}
          {nextOffset !== null && (
            <PlainPressable
              feedback="fill"
              disabled={loading}
              onPress={loadMore}
              style={styles.more}
              testID="todos-more"
            >
              <Text style={styles.moreText}>
                {loading ? t('i18nWobba.loading') : t('i18nWobba.moreCompleted')}
              </Text>
            </PlainPressable>
          )}
        </>
      )}
    </ScreenScroll>
  );
}

function SectionToggle({
  label,
  isOpen,
  onPress,
  testID,
}: {
  label: string;
  isOpen: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      feedback="fill"
      aria-expanded={isOpen}
      onPress={onPress}
      style={styles.header}
      testID={testID}
    >
      <Text style={styles.headerText}>{label}</Text>
      <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={textSecondary} />
    </PlainPressable>
  );
}

function TodoCard({ todos }: { todos: readonly PlanItem[] }) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  return (
    <Surface border padding={0}>
      {todos.map(({ id, content, status }, index) => (
        // Agents number the steps of each plan anew, so that two pages may hold the same id.
        <View
          key={`${index}-${id}`}
          style={[styles.todo, index > 0 && styles.divided]}
          testID={`todo-${status}`}
        >
          <View style={styles.mark}>
            <Icon name={ICONS[status]} size={18} color={status === 'in_progress' ? text : textSecondary} />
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
      ))}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { paddingHorizontal: ui.space[4], paddingBottom: ui.space[6] },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: ui.control.input,
    marginVertical: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
  },
  headerText: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.textSecondary },
  todo: {
    flexDirection: 'row',
    gap: ui.space[3],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
  },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
  /** As high as a line of text. */
  mark: { height: ui.type.bodySmall.lineHeight, justifyContent: 'center' },
  content: { ...ui.type.bodySmall, flex: 1, color: theme.colors.text },
  current: semiBoldText(),
  done: { color: theme.colors.textSecondary, textDecorationLine: 'line-through' },
  failure: { ...ui.type.caption, padding: ui.space[3], color: theme.colors.textDestructive },
  more: {
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: ui.control.input,
    marginTop: ui.space[2],
    borderRadius: ui.radius.control,
  },
  moreText: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textLink },
}));
