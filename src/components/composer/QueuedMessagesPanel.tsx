/** The messages that wait until the agent is free, or until its computer can be reached. */
import { memo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea, touchGap, touchSize } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { answerStart } from '@/utils/hiddenValues';
import { ComposerThumbnail } from './ComposerThumbnail';
import { QUEUED_EXPANDED_MAX_HEIGHT, queuedMessagePreview, queuedPanelLayout } from './queuedMessages';

type Actions = {
  onEdit: (id: string) => void;
  onDelete: (id: string) => void;
  onSteer?: (id: string) => void;
};

const VISIBLE_IMAGES = 4;
const ACTION_SIZE = 26;
const ACTION_SLOP = 8;

export const QueuedMessagesPanel = memo(function QueuedMessagesPanel({
  messages,
  ...actions
}: Actions & { messages: readonly OutboxMessage[] }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [expanded, setExpanded] = useState(false);
  const layout = queuedPanelLayout(messages.length, expanded);
  if (expanded && !layout.showToggle) setExpanded(false);
  if (messages.length === 0) return null;

  const shown = messages.slice(0, layout.visibleCount);
  const toggle = () => {
    hapticsLight();
    setExpanded(!expanded);
  };

  return (
    <View style={styles.panel} testID="queued-messages-panel">
      {/* In a low window, folded rows scroll too. */}
      <ScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="always"
        style={[styles.scroll, layout.scrollable && styles.unfolded]}
        testID={layout.scrollable ? 'queued-messages-scroll' : undefined}
      >
        <View style={styles.rows}>
          {shown.map((message) => (
            <QueuedMessage key={message.id} message={message} {...actions} />
          ))}
        </View>
      </ScrollView>
      {layout.showToggle && (
        <PlainPressable
          accessibilityLabel={t(expanded ? 'i18nSession.collapseQueued' : 'i18nSession.expandQueued')}
          aria-expanded={expanded}
          feedback="fill"
          onPress={toggle}
          style={styles.toggle}
          testID="queued-messages-toggle"
        >
          <Text style={styles.toggleLabel}>
            {expanded
              ? t('i18nSession.collapse')
              : t('i18nSession.moreQueued', { count: layout.hiddenCount })}
          </Text>
          <Icon name={expanded ? 'chevron-up' : 'chevron-down'} size={14} color={textSecondary} />
        </PlainPressable>
      )}
    </View>
  );
});

function QueuedMessage({ message, onEdit, onDelete, onSteer }: Actions & { message: OutboxMessage }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { id, images } = message;
  const act = (action: (id: string) => void) => () => {
    hapticsLight();
    action(id);
  };
  return (
    <View style={styles.row} testID={`queued-message-${id}`}>
      <Icon name="time-outline" size={16} color={textSecondary} />
      <View style={styles.content}>
        <Text numberOfLines={2} style={styles.preview}>
          {queuedMessagePreview(message)}
        </Text>
        {images.length > 0 && (
          <View style={styles.images}>
            {images.slice(0, VISIBLE_IMAGES).map(({ uri }, index) => (
              <ComposerThumbnail key={index} uri={uri} size={34} />
            ))}
            {images.length > VISIBLE_IMAGES && (
              <Text style={styles.moreImages}>+{images.length - VISIBLE_IMAGES}</Text>
            )}
          </View>
        )}
      </View>
      <View style={styles.actions}>
        {onSteer && (
          <Action
            icon="play-forward"
            label={t('i18nSession.steer')}
            onPress={act(onSteer)}
            testID={`queued-steer-${id}`}
          />
        )}
        {/* What an interface has answered isn't for typing. */}
        {answerStart(message.text) < 0 && (
          <Action
            icon="pencil"
            label={t('i18nSession.editQueued')}
            onPress={act(onEdit)}
            testID={`queued-edit-${id}`}
          />
        )}
        <Action
          icon="trash-outline"
          label={t('i18nSession.deleteQueued')}
          onPress={act(onDelete)}
          testID={`queued-delete-${id}`}
        />
      </View>
    </View>
  );
}

type ActionProps = { icon: IconName; label: string; onPress: () => void; testID: string };

function Action({ icon, label, onPress, testID }: ActionProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      accessibilityLabel={label}
      feedback="fill"
      hitSlop={ACTION_SLOP}
      onPress={onPress}
      style={styles.action}
      testID={testID}
    >
      <Icon name={icon} size={15} color={textSecondary} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  // In a low window, the list shrinks in favour of the text field below it, down to nothing.
  panel: {
    flexShrink: 1,
    minHeight: 0,
    overflow: 'hidden',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
    padding: ui.space[2],
    gap: ui.space[1],
  },
  scroll: { flexGrow: 0 },
  unfolded: { maxHeight: QUEUED_EXPANDED_MAX_HEIGHT },
  rows: { gap: ui.space[1] },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: touchSize(ui.control.default),
    paddingLeft: ui.space[3],
    paddingRight: ui.space[2],
    paddingVertical: 6,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panel,
  },
  content: { flex: 1, minWidth: 0, gap: ui.space[1] },
  preview: { ...ui.type.label, color: theme.colors.text },
  images: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  moreImages: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
  // The hit areas of neighbouring buttons must not overlap.
  actions: { flexDirection: 'row', gap: touchGap(ACTION_SIZE, ui.space[2]) },
  action: {
    ...hitArea(ACTION_SLOP),
    width: ACTION_SIZE,
    height: ACTION_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[1],
    height: touchSize(ui.control.compact),
    borderRadius: ui.radius.control,
  },
  toggleLabel: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
}));
