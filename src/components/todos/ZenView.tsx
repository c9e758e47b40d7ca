/** A todo, with actions to complete, rename and delete it, and links to its conversations. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { Button } from '@/components/ui/Button';
import { type ButtonVariant, buttonLook } from '@/components/ui/buttonLook';
import { TextField } from '@/components/ui/FormField';
import { touchGap } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { InteractiveSurface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import type { TodoItem } from '@/sync/account/todoState';
import { useTodo } from '@/sync/store/socialHooks';
import { deleteTodo, restoreTodo, toggleTodo, updateTodoTitle } from '@/sync/todos/todoOps';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { TodoCheckButton } from './TodoCheckButton';

const CHECK_SIZE = 28;
const TITLE_FIELD_MIN_HEIGHT = 60;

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
        <ScreenScroll
          contentContainerStyle={[
            contentColumnStyle(),
            styles.content,
            { paddingBottom: bottom + ui.space[5] },
          ]}
        >
          <TodoTitle key={todo.id} todo={todo} isDeleted={!listed} onEdited={setEdited} />
          <TodoActions id={todo.id} onRemove={() => setEdited(null)} />
          <LinkedConversations links={todo.linkedSessions} />
          <View style={styles.section}>
            <Text style={styles.hint}>{t('i18nAuth.editTaskHint')}</Text>
          </View>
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
        <TextField
          multiline
          value={edit.text}
          onChangeText={(text) => setEdit({ ...edit, text })}
          // Without this, the return key would insert a line break first.
          onSubmitEditing={save}
          onBlur={save}
          accessibilityLabel={title}
          autoFocus
          blurOnSubmit
          returnKeyType="done"
          containerStyle={styles.fieldFrame}
          style={styles.field}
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
  const { textSecondary } = useUnistyles().theme.colors;
  const newestFirst = Object.entries(links).sort(([, a], [, b]) => b.linkedAt - a.linkedAt);
  if (newestFirst.length === 0) return null;
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" aria-level={2} style={styles.heading}>
        {t('i18nAuth.linkedSessions')}
      </Text>
      {newestFirst.map(([sessionId, { title }]) => (
        <InteractiveSurface
          key={sessionId}
          tone="muted"
          padding={3}
          onPress={() => openConversation(sessionId)}
          style={styles.link}
          testID="zen-linked-session"
        >
          <Icon name="chatbubble-outline" size={18} color={textSecondary} />
          <Text numberOfLines={1} style={styles.linkTitle}>
            {title}
          </Text>
          <Icon name="chevron-forward" size={16} color={textSecondary} />
        </InteractiveSurface>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: { gap: ui.space[4], padding: ui.space[4] },
  main: { flexDirection: 'row', gap: ui.space[3] },
  check: { height: ui.control.large, justifyContent: 'center' },
  titleArea: { flex: 1, minHeight: ui.control.large, justifyContent: 'center' },
  title: { ...ui.type.title, color: theme.colors.text },
  doneTitle: { color: theme.colors.textSecondary, textDecorationLine: 'line-through', opacity: 0.6 },
  fieldFrame: { flex: 1, minHeight: TITLE_FIELD_MIN_HEIGHT },
  field: { ...ui.type.title, minHeight: TITLE_FIELD_MIN_HEIGHT, _web: { fieldSizing: 'content' } },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: touchGap(ui.control.compact, ui.space[2]),
  },
  section: {
    gap: ui.space[2],
    paddingTop: ui.space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  heading: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  link: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  linkTitle: { ...ui.type.body, flex: 1, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
