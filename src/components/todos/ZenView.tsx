/** A todo, with actions to complete, rename and delete it, and links to its conversations. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { Button } from '@/components/ui/Button';
import { type ButtonVariant, buttonLook } from '@/components/ui/buttonLook';
import { GrowingTextInput } from '@/components/ui/GrowingTextInput';
import { touchGap } from '@/components/ui/hitArea';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { layout } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import type { TodoItem } from '@/sync/account/todoState';
import { useTodo } from '@/sync/store/socialHooks';
import { deleteTodo, restoreTodo, toggleTodo, updateTodoTitle } from '@/sync/todos/todoOps';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { TodoCheckButton } from './TodoCheckButton';
import { todoInputStyles } from './todoInputStyles';

const CHECK_SIZE = 28;

export function ZenView() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { bottom } = useSafeAreaInsets();
  const listed = useTodo(id);
  /** The todo as it was when the user began to edit it. It stays on screen until the end of that, even if another device deletes it. */
  const [edited, setEdited] = useState<TodoItem | null>(null);
  const todo = listed ?? edited;
  return (
    <KeyboardAvoidingView behavior="height" style={styles.page} testID="screen-zen-view">
      {todo && (
        <ScreenScroll contentContainerStyle={{ paddingBottom: bottom + ui.space[4] }}>
          <ItemGroup footer={t('i18nAuth.editTaskHint')}>
            <TodoTitle key={todo.id} todo={todo} isDeleted={!listed} onEdited={setEdited} />
          </ItemGroup>
          <TodoActions id={todo.id} onRemove={() => setEdited(null)} />
          <LinkedConversations links={todo.linkedSessions} />
        </ScreenScroll>
      )}
    </KeyboardAvoidingView>
  );
}

function TodoTitle({
  todo,
  isDeleted,
  onEdited,
}: {
  todo: TodoItem;
  isDeleted: boolean;
  /** Called with the todo when the user begins to edit it, and with null at the end. */
  onEdited: (todo: TodoItem | null) => void;
}) {
  const { id, title, done } = todo;
  const signedIn = useIsSignedIn();
  /** The title when the user began to edit it, and the edited text. */
  const [edit, setEdit] = useState<{ from: string; text: string } | null>(null);

  const save = () => {
    if (!edit) return;
    setEdit(null);
    onEdited(null);
    const text = edit.text.trim();
    // Another device may have renamed it meanwhile, which an unchanged text must not undo.
    if (!text || edit.text === edit.from || !signedIn) return;
    void (isDeleted ? restoreTodo({ ...todo, title: text }) : updateTodoTitle(id, text));
  };
  // A field that unmounts with its screen gets no blur event.
  const saveOnLeaving = useEffectEvent(save);
  useEffect(() => () => saveOnLeaving(), []);

  return (
    <View style={styles.main}>
      <View style={styles.check}>
        <TodoCheckButton
          title={title}
          done={done}
          size={CHECK_SIZE}
          borderWidth={StyleSheet.hairlineWidth}
          onToggle={() => {
            if (signedIn) void toggleTodo(id);
          }}
        />
      </View>
      {edit ? (
        <GrowingTextInput
          value={edit.text}
          onChangeText={(text) => setEdit({ ...edit, text })}
          // Without this, the return key would insert a line break first.
          onSubmitEditing={save}
          onBlur={save}
          accessibilityLabel={title}
          autoFocus
          blurOnSubmit
          returnKeyType="done"
          style={[todoInputStyles.input, styles.field]}
          testID="zen-title-input"
        />
      ) : (
        <PlainPressable
          onPress={() => {
            setEdit({ from: title, text: title });
            onEdited(todo);
          }}
          style={styles.titleArea}
          testID="zen-title"
        >
          <Text style={[styles.title, done && styles.doneTitle]}>{title}</Text>
        </PlainPressable>
      )}
    </View>
  );
}

function TodoActions({ id, onRemove }: { id: string; onRemove: () => void }) {
  const { colors } = useUnistyles().theme;
  const signedIn = useIsSignedIn();
  const goHome = () => router.dismissTo('/');
  const remove = () => {
    if (!signedIn) return;
    onRemove();
    void deleteTodo(id);
    // After a reload, only the home lies beneath this page.
    router.dismissTo('/zen');
  };
  const icon = (name: IconName, variant: ButtonVariant) => (
    <Icon name={name} size={16} color={buttonLook(colors, variant).label} />
  );
  return (
    <View style={styles.actions}>
      <Button
        label={t('i18nAuth.workOnTask')}
        leading={icon('hammer-outline', 'primary')}
        size="compact"
        onPress={goHome}
        testID="zen-work"
      />
      <Button
        label={t('i18nAuth.clarify')}
        leading={icon('sparkles-outline', 'secondary')}
        variant="secondary"
        size="compact"
        onPress={goHome}
        testID="zen-clarify"
      />
      <Button
        label={t('i18nAuth.delete')}
        leading={icon('trash-outline', 'destructive')}
        variant="destructive"
        size="compact"
        onPress={remove}
        testID="zen-delete"
      />
    </View>
  );
}

function LinkedConversations({ links }: { links: TodoItem['linkedSessions'] }) {
  const newestFirst = Object.entries(links).sort(([, a], [, b]) => b.linkedAt - a.linkedAt);
  if (newestFirst.length === 0) return null;
  return (
    <ItemGroup title={t('i18nAuth.linkedSessions')}>
      {newestFirst.map(([sessionId, { title }]) => (
        <Item
          key={sessionId}
          title={title}
          titleLines={1}
          icon={<RowIcon name="chatbubble-outline" />}
          onPress={() => openConversation(sessionId)}
          testID="zen-linked-session"
        />
      ))}
    </ItemGroup>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  main: {
    flexDirection: 'row',
    gap: ui.space[3],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[1],
  },
  check: { height: ui.control.large, justifyContent: 'center' },
  titleArea: { flex: 1, minHeight: ui.control.large, justifyContent: 'center' },
  title: { ...ui.type.title, color: theme.colors.text },
  doneTitle: { color: theme.colors.textSecondary, textDecorationLine: 'line-through', opacity: 0.6 },
  field: { ...ui.type.title, flex: 1 },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: touchGap(ui.control.compact, ui.space[2]),
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[2],
  },
}));
