/** The user's todos, which are the same on all devices of the account. */
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useOpenTodos } from '@/sync/store/socialHooks';
import { useStorage } from '@/sync/store/storage';
import { useTodosFailure } from '@/sync/todos/todoList';
import { refreshTodos, reorderTodos, toggleTodo } from '@/sync/todos/todoOps';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { TodoList } from './TodoList';
import { ZenHeader } from './ZenHeader';

export function ZenHome() {
  const { bottom } = useSafeAreaInsets();
  const signedIn = useIsSignedIn();
  const todos = useOpenTodos();
  const lastFailure = useTodosFailure().error;
  const hasLoaded = useStorage((state) => state.todosLoaded);
  const firstLoad = useKeyedLoad(signedIn && !hasLoaded ? 'todos' : null, refreshTodos);
  const error = lastFailure ?? firstLoad.error;

  const toggle = (id: string) => {
    if (signedIn) void toggleTodo(id);
  };
  const reorder = (id: string, slot: number) => {
    if (signedIn) void reorderTodos(id, slot, 'undone');
  };

  return (
    <View style={styles.page} testID="screen-zen">
      <ZenHeader />
      <VoiceAssistantStatusBar variant="full" />
      <ScrollView
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + ui.space[5] }]}
      >
        <View style={[contentColumnStyle(), styles.column]}>
          {todos.length === 0 && error ? (
            <LoadErrorState variant="banner" error={error} onRetry={refreshTodos} />
          ) : todos.length === 0 && firstLoad.loading ? (
            <CenteredNotice testID="load-waiting" />
          ) : todos.length === 0 ? (
            <Text style={styles.none}>{t('i18nAuth.noTasks')}</Text>
          ) : (
            <TodoList todos={todos} onToggleTodo={toggle} onReorderTodo={reorder} />
          )}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  scroll: { flex: 1 },
  content: { paddingTop: ui.space[5] },
  // Together with the list's own inset, this aligns its cards with those of other pages.
  column: { paddingHorizontal: ui.space[2] },
  none: { ...ui.type.body, padding: ui.space[6], textAlign: 'center', color: theme.colors.textSecondary },
}));
