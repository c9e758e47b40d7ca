import { memo, useLayoutEffect } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { ListedTodo, TodoListProps } from './TodoList';
import { TodoView } from './TodoView';
import { todoListStyles } from './todoListStyles';
import {
  DRAGGED_OPACITY,
  DRAGGED_SCALE,
  getOrder,
  getPosition,
  HOLD_MS,
  listHeight,
  moveSlot,
  slotOf,
  slotsOf,
  type TodoSlots,
} from './todoSlots';

export type { ListedTodo, TodoListProps };

export function TodoList({ todos, onToggleTodo, onReorderTodo }: TodoListProps) {
  const slots = useSharedValue<TodoSlots>({});
  useLayoutEffect(() => slots.set(slotsOf(todos)), [todos, slots]);
  return (
    <View role="list" style={[todoListStyles.list, { height: listHeight(todos.length) }]} testID="todo-list">
      {todos.map((todo, index) => (
        <TodoListRow
          key={todo.id}
          todo={todo}
          index={index}
          slots={slots}
          onToggleTodo={onToggleTodo}
          onReorderTodo={onReorderTodo}
        />
      ))}
    </View>
  );
}

/** The row moves on the animation thread, so a drag renders nothing. */
const TodoListRow = memo(function TodoListRow({
  todo: { id, title, done },
  index,
  slots,
  onToggleTodo,
  onReorderTodo,
}: Omit<TodoListProps, 'todos'> & { todo: ListedTodo; index: number; slots: SharedValue<TodoSlots> }) {
  const isDragged = useSharedValue(false);
  const startOffset = useSharedValue(0);
  const dragOffset = useSharedValue(0);
  const scale = useSharedValue(1);
  const opacity = useSharedValue(1);

  const offset = useDerivedValue(() =>
    isDragged.get() ? dragOffset.get() : withSpring(getPosition(slotOf(slots.get(), id) ?? index)),
  );
  const moved = (slot: number) => onReorderTodo?.(id, slot);

  const drag = Gesture.Pan()
    .activateAfterLongPress(HOLD_MS)
    .onStart(() => {
      const start = getPosition(slotOf(slots.get(), id) ?? index);
      startOffset.set(start);
      dragOffset.set(start);
      isDragged.set(true);
      scale.set(withSpring(DRAGGED_SCALE));
      opacity.set(withSpring(DRAGGED_OPACITY));
    })
    .onUpdate(({ translationY }) => {
      dragOffset.set(startOffset.get() + translationY);
      const next = moveSlot(slots.get(), id, getOrder(dragOffset.get()));
      if (next !== slots.get()) slots.set(next);
    })
    .onFinalize((_, isDropped) => {
      if (!isDragged.get()) return;
      isDragged.set(false);
      scale.set(withSpring(1));
      opacity.set(withSpring(1));
      // If the system interrupts the gesture, for example for a call, the row isn't dropped.
      if (!isDropped) slots.set(moveSlot(slots.get(), id, index));
      const slot = slotOf(slots.get(), id) ?? index;
      if (slot !== index) scheduleOnRN(moved, slot);
    });

  const style = useAnimatedStyle(() => ({
    zIndex: isDragged.get() ? 1000 : 0,
    opacity: opacity.get(),
    transform: [{ translateY: offset.get() }, { scale: scale.get() }],
  }));

  return (
    <GestureDetector gesture={drag}>
      <Animated.View role="listitem" style={[todoListStyles.row, style]} testID="todo-row">
        <TodoView id={id} value={title} done={done} onToggle={onToggleTodo && (() => onToggleTodo(id))} />
      </Animated.View>
    </GestureDetector>
  );
});
