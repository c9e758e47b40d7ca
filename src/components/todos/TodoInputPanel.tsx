/** A summary of the agent's plan. Nothing shows it yet. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const SHOWN_TODOS = 6;

const STATUS_ICONS: Record<PlanItem['status'], IconName> = {
  completed: 'checkmark-circle',
  in_progress: 'radio-button-on',
  pending: 'ellipse-outline',
};

export function TodoInputPanel({ todos }: { todos: readonly PlanItem[] }) {
  const { textSecondary } = useUnistyles().theme.colors;
  if (todos.length === 0) return null;
  const done = todos.filter(({ status }) => status === 'completed').length;
  const hidden = todos.length - SHOWN_TODOS;
  return (
    <View style={styles.panel} testID="todo-panel">
      <View style={styles.row}>
        <View style={styles.badge}>
          <Icon name="list-outline" size={14} color={textSecondary} />
        </View>
        <Text numberOfLines={1} style={styles.title}>
          {t('i18nSession.todoList')}
        </Text>
        <Text style={styles.note}>{`${done}/${todos.length}`}</Text>
      </View>
      {todos.slice(0, SHOWN_TODOS).map((todo, index) => (
        <TodoRow key={todo.id || `${todo.content}-${index}`} todo={todo} />
      ))}
      {hidden > 0 && <Text style={styles.note}>{t('i18nSession.more', { count: hidden })}</Text>}
      {done === todos.length && <Text style={styles.note}>{t('i18nSession.allDone')}</Text>}
    </View>
  );
}

function TodoRow({ todo: { status, content } }: { todo: PlanItem }) {
  const { colors } = useUnistyles().theme;
  const iconColors = {
    completed: colors.success,
    in_progress: colors.status.default,
    pending: colors.textSecondary,
  };
  return (
    <View style={styles.row}>
      <Icon name={STATUS_ICONS[status]} size={16} color={iconColors[status]} />
      <Text numberOfLines={2} style={[styles.content, status === 'completed' && styles.done]}>
        {content}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  badge: {
    width: ui.space[6],
    height: ui.space[6],
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panel,
  },
  title: { ...ui.type.label, ...semiBoldText(), flex: 1, color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  content: { ...ui.type.label, flex: 1, color: theme.colors.text },
  done: { color: theme.colors.textSecondary, textDecorationLine: 'line-through' },
}));
