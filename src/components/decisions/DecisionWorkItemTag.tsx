/** Names the task to which a decision card belongs, beside the card's title. */
import { createContext, use, useMemo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DecisionCard } from '@/attention/decisionCard';
import { Text } from '@/components/ui/Text';
import { useWobbaForMainThread, useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useWobbaWorkItems } from '@/sync/tasks/useWobbaWorkItems';
import { workItemTitleForCard } from '@/sync/tasks/workItemProgress';
import type { WobbaWorkItemsResponse } from '@/sync/tasks/workItemRecords';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

type WorkItemLookup = (cardId: string) => string | null;

/** True below a view that lists the cards under their tasks already. */
export const HideWorkItemTagContext = createContext(false);

export function DecisionWorkItemTag({ card }: { card: DecisionCard }) {
  // What is hidden must not keep the work items fresh either.
  return use(HideWorkItemTagContext) ? null : <FoundWorkItemTag card={card} />;
}

export function WorkItemTag({ title }: { title: string | null }) {
  const shown = title?.trim();
  if (!shown) return null;
  return (
    <View style={styles.tag} testID="decision-card-work-item">
      <Text numberOfLines={1} style={styles.title} testID="decision-card-work-item-title">
        {shown}
      </Text>
    </View>
  );
}

/** Null while the work items of the card's persona can't be had. */
export function useCardWorkItemLookup(
  card: Pick<DecisionCard, 'wobbaId' | 'sourceMachineId'>,
): WorkItemLookup | null {
  const shownMachineId = useWobbaMachineId();
  const wobba = useWobbaForMainThread(card.wobbaId);
  const workItems = useWobbaWorkItems(card.sourceMachineId || shownMachineId, wobba?.id);
  const data = workItems.mode === 'ok' ? workItems.data : null;
  return useMemo(() => workItemTitleLookup(data), [data]);
}

export function workItemTitleLookup(data: WobbaWorkItemsResponse | null): WorkItemLookup | null {
  return data && ((cardId) => workItemTitleForCard(data, cardId));
}

function FoundWorkItemTag({ card }: { card: DecisionCard }) {
  const lookUp = useCardWorkItemLookup(card);
  return <WorkItemTag title={lookUp?.(card.id) ?? null} />;
}

const styles = StyleSheet.create((theme) => ({
  tag: {
    // As wide as its words, also in a column.
    alignSelf: 'flex-start',
    flexShrink: 1,
    maxWidth: '50%',
    paddingHorizontal: ui.space[2],
    paddingVertical: 1,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfacePressed,
  },
  title: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
}));
