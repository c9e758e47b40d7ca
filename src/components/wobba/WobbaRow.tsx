/** A persona in a list. It renders again only when something about that persona has changed. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useWobbaBadge } from '@/components/decisions/useWobbaBadge';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import type { WobbaAvatarState } from '@/sync/personas/avatarState';
import { useSessionUnread } from '@/sync/personas/useUnreadMarks';
import { UNNAMED_WOBBA, type WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { buildWobbaRowContextMenu } from './contextMenus';
import { RailRow, type RailRowVariant, UnreadDot } from './RailRow';
import { useDeleteWobba } from './useDeleteWobba';
import { useWobbaAvatarState } from './useWobbaAvatarState';
import { WobbaAvatar } from './WobbaAvatar';

/** Size of the mascot in a pick row, without the rings around it. */
export const PICK_AVATAR_DOT = 37;
const MENU_WIDTH = 210;

/** Describes the state that the face shows. */
const STATE_LABELS: Readonly<Record<WobbaAvatarState, () => string>> = {
  working: () => t('i18nWobba.processing'),
  waiting: () => t('i18nWobba.waiting'),
  idle: () => t('i18nWobba.idle'),
};

export type WobbaRowProps = {
  wobba: WobbaRecord;
  active: boolean;
  /** Pass the same function to every row and in every render, or all rows render again. */
  onPress: (wobba: WobbaRecord) => void;
  variant?: RailRowVariant;
  /** Whether the persona has its context menu here, and can be deleted. */
  menu?: boolean;
  /** Whether a long press asks at once if the persona is to be deleted, instead of offering it first. */
  longPressDeletes?: boolean;
  disabled?: boolean;
  hint?: string;
  /** Only shown in pick rows. */
  subtitle?: string;
  time?: string;
  testID?: string;
};

// Each load returns the personas as new records, so they are compared by value.
export const WobbaRow = memo(function WobbaRow({
  wobba,
  active,
  onPress,
  variant = 'rail',
  menu = true,
  longPressDeletes = false,
  disabled,
  hint,
  subtitle,
  time,
  testID,
}: WobbaRowProps) {
  const { id, name, color, mainThreadId } = wobba;
  const isPick = variant === 'pick';
  const badge = useWobbaBadge(mainThreadId, active);
  const state = useWobbaAvatarState(wobba, badge.count);
  const hasUnread = useSessionUnread(mainThreadId);
  const { openMenu, onLongPress } = useWobbaRowMenu(wobba, longPressDeletes);

  const marks = (
    <View style={[styles.marks, isPick && styles.pickMarks]}>
      {!!hint && <Text style={styles.note}>{hint}</Text>}
      <UnreadDot hasUnread={hasUnread} testID={`wobba-unread-${id}`} />
    </View>
  );
  return (
    <RailRow
      leading={
        <View role="img" accessibilityLabel={STATE_LABELS[state]()}>
          <WobbaAvatar
            color={color}
            badge={badge}
            badgePlacement="none"
            size={isPick ? PICK_AVATAR_DOT : undefined}
            state={state}
          />
        </View>
      }
      label={name || UNNAMED_WOBBA}
      subtitle={subtitle}
      trailing={
        isPick ? (
          <View style={styles.pickTrailing}>
            {!!time && <Text style={styles.note}>{time}</Text>}
            {marks}
          </View>
        ) : (
          marks
        )
      }
      variant={variant}
      active={active}
      disabled={disabled}
      onPress={() => onPress(wobba)}
      onLongPress={menu ? onLongPress : undefined}
      onContextMenu={menu ? openMenu : undefined}
      // Named after the conversation that the row opens, as in every row of the sidebar.
      testID={testID ?? `sidebar-row-${mainThreadId}`}
    />
  );
}, plainDataEqual);

/** Returns the menu for a secondary click. A long press is only for deleting the persona, if that is possible. */
function useWobbaRowMenu(wobba: WobbaRecord, longPressDeletes: boolean) {
  const { canDelete, deleteWobba } = useDeleteWobba(wobba);

  const openMenu = useContextMenuTrigger(
    () => {
      const { machineId } = useWobbaStore.getState();
      const { machines, localMachineId } = storage.getState();
      return buildWobbaRowContextMenu({
        wobba,
        homeDir: machines.get(machineId)?.metadata?.homeDir,
        machineId,
        localMachineId,
        canDelete,
        onDelete: deleteWobba,
      });
    },
    { width: MENU_WIDTH },
  );
  const offerToDelete = () =>
    Modal.alert(wobba.name || UNNAMED_WOBBA, undefined, [
      { text: t('wobbaDelete.menu'), style: 'destructive', onPress: () => void deleteWobba() },
      { text: t('common.cancel'), style: 'cancel' },
    ]);
  const onLongPress = longPressDeletes ? () => void deleteWobba() : offerToDelete;
  return { openMenu, onLongPress: canDelete ? onLongPress : undefined };
}

const styles = StyleSheet.create((theme) => ({
  marks: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  // Without marks, this height keeps the time beside the name.
  pickMarks: { minHeight: ui.type.caption.lineHeight },
  pickTrailing: { alignItems: 'flex-end', gap: ui.space[1] },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
