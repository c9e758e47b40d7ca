/** A row in the todo list. Pressing it opens the todo, and its check box completes it. */
import { router } from 'expo-router';
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { TodoCheckButton } from './TodoCheckButton';
import { TODO_HEIGHT } from './todoSlots';

const CHECK_SIZE = 24;

type TodoViewProps = {
  id: string;
  done: boolean;
  /** The title. */
  value: string;
  onToggle?: () => void;
};

export const TodoView = memo(function TodoView({ id, done, value, onToggle }: TodoViewProps) {
  return (
    <View style={styles.row}>
      <PlainPressable
        feedback="fill"
        onPress={() => router.push({ pathname: '/zen/view', params: { id } })}
        style={styles.open}
        testID="todo-open"
      >
        <Text numberOfLines={1} style={[styles.title, done && styles.done]}>
          {value}
        </Text>
      </PlainPressable>
      {/* The check box is placed beside the button that opens the todo, since a button can't contain another one. */}
      <View style={styles.check}>
        <TodoCheckButton title={value} done={done} size={CHECK_SIZE} borderWidth={2} onToggle={onToggle} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  row: {
    height: TODO_HEIGHT,
    width: '100%',
    justifyContent: 'center',
    borderRadius: ui.radius.card,
    overflow: 'hidden',
    backgroundColor: theme.colors.groupped.card,
  },
  open: {
    height: TODO_HEIGHT,
    justifyContent: 'center',
    borderRadius: ui.radius.card,
    paddingLeft: ui.space[4] + CHECK_SIZE + ui.space[3],
    paddingRight: ui.space[4],
  },
  check: { position: 'absolute', left: ui.space[4] },
  title: { fontSize: 18, lineHeight: 24, color: theme.colors.text },
  done: { color: theme.colors.textSecondary, textDecorationLine: 'line-through', opacity: 0.6 },
}));
