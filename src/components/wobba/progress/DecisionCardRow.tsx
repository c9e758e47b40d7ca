/**
 * A decision card listed with the work that it belongs to. It can be answered in place while it is open, and
 * is a single line afterwards.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { awaitingCards } from '@/attention/decisionViews';
import { HideWorkItemTagContext } from '@/components/decisions/DecisionWorkItemTag';
import { useDecisionView } from '@/components/decisions/useDecisionViews';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { formatFileSize } from '@/components/fileCards/fileCardText';
import { touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { cardLabel, humanizeIds, type IdNames } from '@/sync/personas/activity/readableIds';
import type { WorkItemAttachment, WorkItemCard } from '@/sync/tasks/workItemRecords';
import { ui } from '@/theme/sizeTokens';
import type { ProgressScope } from './progressPieces';

type DecisionCardRowProps = Pick<
  ProgressScope,
  'mainSessionId' | 'machineId' | 'liveById' | 'onOpenAttachment'
> & {
  card: WorkItemCard;
  /** Label of the thread that asks. */
  fromThread?: string | null;
};

const NO_NAMES: IdNames = new Map();

export function DecisionCardRow({
  card,
  mainSessionId,
  machineId,
  liveById,
  fromThread,
  onOpenAttachment,
}: DecisionCardRowProps) {
  const { warningCritical, textSecondary } = useUnistyles().theme.colors;
  const { cardId, open, attachments } = card;
  const sourceMachineId = machineId || null;
  const awaiting = awaitingCards(useDecisionView(mainSessionId, sourceMachineId));
  return (
    <View style={styles.row} testID={`progress-card-${cardId}`}>
      {fromThread && (
        <View style={styles.line}>
          <Icon name="git-branch-outline" size={ui.space[3]} color={textSecondary} />
          <Text numberOfLines={1} style={styles.note}>
            {fromThread}
          </Text>
        </View>
      )}
      {open && awaiting.some(({ id }) => id === cardId) ? (
        <HideWorkItemTagContext value={true}>
          <WobbaPendingCards wobbaId={mainSessionId} sourceMachineId={sourceMachineId} requestId={cardId} />
        </HideWorkItemTagContext>
      ) : (
        <View style={styles.line}>
          <Icon
            name={open ? 'hourglass-outline' : 'checkmark-circle-outline'}
            size={ui.space[4]}
            color={open ? warningCritical : textSecondary}
          />
          <Text numberOfLines={2} style={styles.label}>
            {cardLabel(card, liveById.get(cardId))}
          </Text>
        </View>
      )}
      {attachments.length > 0 && (
        <View style={styles.attachments}>
          {attachments.map((attachment) => (
            <AttachmentRow key={attachment.path} attachment={attachment} onOpen={onOpenAttachment} />
          ))}
        </View>
      )}
    </View>
  );
}

function AttachmentRow({
  attachment: { path, name, size },
  onOpen,
}: {
  attachment: WorkItemAttachment;
  onOpen?: (path: string) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      disabled={!onOpen}
      onPress={() => onOpen?.(path)}
      feedback="fill"
      style={styles.attachment}
    >
      <Icon name="attach-outline" size={ui.space[4]} color={textSecondary} />
      <Text numberOfLines={1} style={styles.label}>
        {humanizeIds(name, NO_NAMES)}
      </Text>
      <Text style={styles.note}>{formatFileSize(size)}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { gap: ui.space[1], paddingVertical: ui.space[1] },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], paddingHorizontal: ui.space[2] },
  label: { ...ui.type.bodySmall, flexShrink: 1, minWidth: 0, color: theme.colors.text },
  note: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  attachments: { paddingLeft: ui.space[4] },
  attachment: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
}));
