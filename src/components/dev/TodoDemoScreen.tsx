/** The todo list with todos that are not stored: dragging moves the rows on screen, and changes no data. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { type ListedTodo, TodoList } from '@/components/todos/TodoList';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { layout } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { ui } from '@/theme/sizeTokens';
import { randomUUID } from '@/utils/randomUUID';

export function TodoDemoScreen() {
  const [text, setText] = useState('');
  const [todos, setTodos] = useState<readonly ListedTodo[]>([]);
  return (
    <ScreenScroll style={styles.page} contentContainerStyle={styles.column} testID="todo-demo">
      <View style={styles.form}>
        <TextField
          value={text}
          onChangeText={setText}
          placeholder="Todo"
          containerStyle={styles.field}
          testID="todo-demo-text"
        />
        <Button
          label="Add"
          onPress={() => setTodos([{ id: randomUUID(), title: text, done: false }, ...todos])}
        />
        <Button label="Shuffle" variant="secondary" onPress={() => setTodos(shuffled(todos))} />
      </View>
      <TodoList todos={todos} />
    </ScreenScroll>
  );
}

/** All orders are equally likely. */
function shuffled<Entry>(entries: readonly Entry[]): Entry[] {
  const order = [...entries];
  for (let rest = order.length; rest > 1; rest--) {
    order.push(...order.splice(Math.floor(Math.random() * rest), 1));
  }
  return order;
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.groupped.background },
  column: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    gap: ui.space[4],
    paddingVertical: ui.space[4],
  },
  form: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], paddingHorizontal: ui.space[2] },
  field: { flex: 1 },
}));
