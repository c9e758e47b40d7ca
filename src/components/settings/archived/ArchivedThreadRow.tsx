/**
 * A row for an archived conversation, and the heading of its project. They are rows of a long list, so each
 * draws its part of a card.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CardPart } from '@/components/ui/CardPart';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import { ContextMenu, type ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import type { ArchivedGroup, ArchivedThread } from './archivedGroups';

/** Wide enough for the sentence that says what will be deleted. */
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
  const isChats = group.key === CHAT_WORKDIR;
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
    <View {...{ onContextMenu }} style={deleting && styles.fading} testID={`archived-group-${id}`}>
      <SectionHeading
        title={group.label}
        leading={
          <Icon name={isChats ? 'chatbubble-outline' : 'folder-outline'} size={16} color={textSecondary} />
        }
        titleStyle={styles.label}
        titleLines={1}
      >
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
      </SectionHeading>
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
  /** Position within the group. */
  place: { isFirst: boolean; isLast: boolean };
  working: boolean;
  disabled: boolean;
  onUnarchive: () => void;
  onDelete: () => void;
}) {
  const { deleteAction } = useUnistyles().theme.colors;
  const { id, updatedAt, createdAt } = thread;
  const time = updatedAt || createdAt;
  const name = getSessionName(thread);
  return (
    <CardPart {...place}>
      <Item
        title={name}
        titleLines={1}
        subtitle={time ? formatMoment(time) : undefined}
        disabled={disabled}
        rightElement={
          working ? (
            <ActivityIndicator size="small" />
          ) : (
            <View style={styles.actions}>
              <Button
                iconOnly
                accessibilityLabel={t('common.labelled', { label: t('common.delete'), value: name })}
                leading={<Icon name="trash-outline" size={16} color={deleteAction} />}
                variant="ghost"
                size="compact"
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
    </CardPart>
  );
}

const styles = StyleSheet.create((theme) => ({
  fading: { opacity: 0.5 },
  // Capitals would change a folder's name.
  label: { textTransform: 'none' },
  count: { ...ui.type.caption, color: theme.colors.textSecondary, flexShrink: 0 },
  menu: { minWidth: ui.control.compact, marginLeft: 'auto' },
  actions: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
}));
