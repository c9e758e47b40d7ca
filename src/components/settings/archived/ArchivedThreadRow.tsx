/** One archived conversation, and the heading of a project's. Both stand in a long list, so each draws its part of the card. */
import { useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import { ContextMenu, type ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { Text } from '@/components/ui/Text';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import type { ArchivedGroup, ArchivedThread } from './archivedGroups';

/** Short enough to stand beside the buttons on a phone. */
const DATE_AND_TIME = new Intl.DateTimeFormat(undefined, { dateStyle: 'short', timeStyle: 'short' });

/** Room for the whole sentence that says what will be deleted. */
const MENU_WIDTH = 300;

export function ArchivedGroupHeader({
  group,
  deleting,
  disabled,
  onDeleteAll,
}: {
  group: ArchivedGroup;
  deleting: boolean;
  disabled: boolean;
  onDeleteAll: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const button = useRef<View>(null);
  const id = group.key || '__unlinked';
  const entries: ContextMenuEntry[] = [
    {
      key: 'delete-all',
      label: t('settingsArchivedThreads.deleteGroupAction'),
      icon: 'trash-outline',
      destructive: true,
      onSelect: onDeleteAll,
    },
  ];
  const onContextMenu = useContextMenuTrigger(() => (disabled ? null : entries), { width: MENU_WIDTH });
  const openMenu = async () =>
    ContextMenu.open({ point: await measureAnchorPoint(button), entries, width: MENU_WIDTH });
  return (
    <View
      {...{ onContextMenu }}
      style={[styles.header, deleting && styles.fading]}
      testID={`archived-group-${id}`}
    >
      <Icon
        name={group.key === CHAT_WORKDIR ? 'chatbubble-outline' : 'folder-outline'}
        size={16}
        color={textSecondary}
      />
      <Text accessibilityRole="header" aria-level={2} numberOfLines={1} style={styles.label}>
        {group.label}
      </Text>
      <Text style={styles.count}>
        {t('settingsArchivedThreads.groupCount', { count: group.threads.length })}
      </Text>
      <View ref={button} style={styles.menu}>
        {deleting ? (
          <ActivityIndicator size="small" />
        ) : (
          <IconButton
            icon="ellipsis-horizontal"
            label={t('i18nSettings.moreActions')}
            color={textSecondary}
            disabled={disabled}
            onPress={() => void openMenu()}
            testID={`archived-group-menu-${id}`}
          />
        )}
      </View>
    </View>
  );
}

export function ArchivedThreadRow({
  thread,
  place,
  working,
  disabled,
  onUnarchive,
  onDelete,
}: {
  thread: ArchivedThread;
  /** Within its group. */
  place: { isFirst: boolean; isLast: boolean };
  working: boolean;
  disabled: boolean;
  onUnarchive: () => void;
  onDelete: () => void;
}) {
  const { deleteAction } = useUnistyles().theme.colors;
  const { id, updatedAt, createdAt } = thread;
  const time = updatedAt || createdAt;
  return (
    <View style={[styles.part, place.isFirst && styles.first, place.isLast ? styles.last : styles.divided]}>
      <Item
        title={getSessionName(thread)}
        titleLines={2}
        subtitle={time ? DATE_AND_TIME.format(time) : undefined}
        disabled={disabled}
        rightElement={
          working ? (
            <ActivityIndicator size="small" />
          ) : (
            <View style={styles.actions}>
              <IconButton
                icon="trash-outline"
                label={t('common.delete')}
                color={deleteAction}
                disabled={disabled}
                onPress={onDelete}
                testID={`archived-thread-delete-${id}`}
              />
              <Button
                label={t('settingsArchivedThreads.unarchiveAction')}
                variant="secondary"
                size="compact"
                disabled={disabled}
                onPress={onUnarchive}
                testID={`archived-thread-unarchive-${id}`}
              />
            </View>
          )
        }
        testID={`archived-thread-${id}`}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingTop: ui.space[4],
    paddingBottom: ui.space[1],
    paddingLeft: ui.space[1],
  },
  fading: { opacity: 0.5 },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text, flexShrink: 1 },
  count: { ...ui.type.caption, color: theme.colors.textSecondary, flexShrink: 0 },
  menu: { minWidth: ui.control.compact, marginLeft: 'auto' },
  part: { backgroundColor: theme.colors.groupped.card },
  first: { borderTopLeftRadius: ui.radius.card, borderTopRightRadius: ui.radius.card },
  last: { borderBottomLeftRadius: ui.radius.card, borderBottomRightRadius: ui.radius.card },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.overlay.glassBorder,
  },
  actions: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
}));
