/** A decision card of a task, with a link to the thread that it came from. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { raisingThread } from '@/sync/tasks/taskDetail';
import type { TaskRow } from '@/sync/tasks/taskList';
import { taskThreadTitle } from '@/sync/tasks/taskTexts';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function TaskCardBody({
  task,
  cardId,
  renderCard,
  onCompleted,
  onOpenThread,
}: {
  task: TaskRow | null;
  cardId: string;
  renderCard: (cardId: string, onCompleted: () => void) => ReactNode;
  /** Called when the card no longer waits for an answer. */
  onCompleted: () => void;
  onOpenThread: (threadId: string, title: string) => void;
}) {
  const card = task?.cards.find((own) => own.cardId === cardId);
  const thread = card && raisingThread(task, card);
  const name = thread && taskThreadTitle(thread);
  return (
    <ScreenScroll keyboard style={styles.page} contentContainerStyle={styles.content}>
      <View style={styles.card}>{renderCard(cardId, onCompleted)}</View>
      {thread && name && (
        <ItemGroup>
          <Item
            title={t('i18nSession.progressCardFromThread', { name })}
            icon={<RowIcon name="git-branch-outline" />}
            onPress={() => onOpenThread(thread.threadId, name)}
            testID="task-card-thread"
          />
        </ItemGroup>
      )}
    </ScreenScroll>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.groupped.background },
  content: { paddingVertical: ui.space[4] },
  // Aligned with the rows below.
  card: { paddingHorizontal: ui.space[4] },
}));
