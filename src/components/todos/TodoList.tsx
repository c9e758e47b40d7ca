/** The user's todos, which can be reordered by dragging. In browsers this works without the gesture library. */
import { memo, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { TodoView } from './TodoView';
import { createTodoBoard } from './todoBoard';
import { todoListStyles } from './todoListStyles';
import { listHeight } from './todoSlots';

export type ListedTodo = { id: string; title: string; done: boolean };

export type TodoListProps = {
  todos: readonly ListedTodo[];
  onToggleTodo?: (id: string) => void;
  /** Called once after a row was dropped in another slot. */
  onReorderTodo?: (id: string, slot: number) => void;
};

export function TodoList({ todos, onToggleTodo, onReorderTodo }: TodoListProps) {
  const list = useRef<View>(null);
  const board = useRef<ReturnType<typeof createTodoBoard>>(null);
  const moved = useEffectEvent((id: string, slot: number) => onReorderTodo?.(id, slot));

  useLayoutEffect(() => {
    const element: unknown = list.current;
    if (!(element instanceof HTMLElement)) return;
    const created = createTodoBoard(element, (id, slot) => moved(id, slot));
    board.current = created;
    return created.stop;
  }, []);

  useLayoutEffect(() => board.current?.arrange(todos), [todos]);

  return (
    <View
      ref={list}
      role="list"
      style={[todoListStyles.list, { height: listHeight(todos.length) }]}
      testID="todo-list"
    >
      {todos.map((todo) => (
        <TodoListRow key={todo.id} todo={todo} onToggleTodo={onToggleTodo} />
      ))}
    </View>
  );
}

/** `createTodoBoard` positions the row, so it has no offset of its own. */
const TodoListRow = memo(function TodoListRow({
  todo: { id, title, done },
  onToggleTodo,
}: Pick<TodoListProps, 'onToggleTodo'> & { todo: ListedTodo }) {
  return (
    <View role="listitem" style={todoListStyles.row} testID="todo-row">
      <TodoView id={id} value={title} done={done} onToggle={onToggleTodo && (() => onToggleTodo(id))} />
    </View>
  );
});
