/** One todo: complete it, rename it, delete it, and reach the conversations that belong to it. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { type ButtonVariant, buttonLook } from '@/components/ui/buttonLook';
import { GrowingTextInput } from '@/components/ui/GrowingTextInput';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { InteractiveSurface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import type { TodoItem } from '@/sync/account/todoState';
import { useTodo } from '@/sync/store/socialHooks';
import { deleteTodo, toggleTodo, updateTodoTitle } from '@/sync/todos/todoOps';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { TodoCheckButton } from './TodoCheckButton';
import { todoInputStyles } from './todoInputStyles';

const CHECK_SIZE = 28;

export function ZenView() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { bottom } = useSafeAreaInsets();
  const todo = useTodo(id);
  return (
    <KeyboardAvoidingView behavior="height" style={styles.page} testID="screen-zen-view">
      {todo && (
        <ScreenScroll contentContainerStyle={{ paddingBottom: bottom + ui.space[5] }}>
          <View style={[contentColumnStyle(), styles.content]}>
            <TodoTitle key={todo.id} todo={todo} />
            <TodoActions id={todo.id} />
            <LinkedConversations links={todo.linkedSessions} />
            <View style={styles.divider} />
            <Text style={styles.hint}>{t('i18nAuth.editTaskHint')}</Text>
          </View>
        </ScreenScroll>
      )}
    </KeyboardAvoidingView>
  );
}

function TodoTitle({ todo: { id, title, done } }: { todo: TodoItem }) {
  const signedIn = useIsSignedIn();
  /** The text as it was when the user began to edit it, and as it is now. */
  const [edit, setEdit] = useState<{ from: string; text: string } | null>(null);

  const save = () => {
    if (!edit) return;
    setEdit(null);
    const text = edit.text.trim();
    // Another device may have renamed it meanwhile: a text that wasn't touched must not undo that.
    if (text && edit.text !== edit.from && signedIn) void updateTodoTitle(id, text);
  };
  // A field that goes with its screen is not told that it loses the focus.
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
          // Without it, the return key would first break the line.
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
          onPress={() => setEdit({ from: title, text: title })}
          style={styles.titleArea}
          testID="zen-title"
        >
          <Text style={[styles.title, done && styles.doneTitle]}>{title}</Text>
        </PlainPressable>
      )}
    </View>
  );
}

function TodoActions({ id }: { id: string }) {
  const { colors } = useUnistyles().theme;
  const signedIn = useIsSignedIn();
  const goHome = () => router.dismissTo('/');
  const remove = () => {
    if (!signedIn) return;
    void deleteTodo(id);
    // After a reload, only the home lies below this page.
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
    <>
      <View style={styles.divider} />
      <Text accessibilityRole="header" style={styles.heading}>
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
          <Icon name="chatbubble-outline" size={20} color={textSecondary} />
          <Text numberOfLines={1} style={styles.linkTitle}>
            {title}
          </Text>
          <Icon name="chevron-forward" size={16} color={textSecondary} />
        </InteractiveSurface>
      ))}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: { padding: ui.space[5], gap: ui.space[4] },
  main: { flexDirection: 'row', gap: ui.space[3] },
  check: { height: ui.control.large, justifyContent: 'center' },
  titleArea: { flex: 1, minHeight: ui.control.large, justifyContent: 'center' },
  title: { ...ui.type.title, color: theme.colors.text },
  doneTitle: { color: theme.colors.textSecondary, textDecorationLine: 'line-through', opacity: 0.6 },
  field: { ...ui.type.title, flex: 1 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  divider: { height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.divider },
  heading: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
  link: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  linkTitle: { ...ui.type.body, flex: 1, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
