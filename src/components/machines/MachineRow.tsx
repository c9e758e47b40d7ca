/** A machine in a list, with its buttons. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { type RenameTexts, renameMachine } from './renameMachine';

/** Hit slop of the row's buttons. The gap between them is twice as wide, so that their touch areas don't overlap. */
export const MACHINE_BUTTON_SLOP = 6;

const ICON_SIZE = 29;

export function MachineRow({
  title,
  subtitle,
  icon,
  isOnline,
  buttons,
  onPress,
  testID,
}: {
  title: string;
  subtitle: string;
  icon: IconName;
  isOnline: boolean;
  buttons?: ReactNode;
  onPress: () => void;
  testID: string;
}) {
  const { status } = useUnistyles().theme.colors;
  return (
    <View style={styles.row}>
      <Item
        title={title}
        subtitle={subtitle}
        icon={<Icon name={icon} size={ICON_SIZE} color={isOnline ? status.connected : status.disconnected} />}
        showChevron={!buttons}
        onPress={onPress}
        style={styles.machine}
        testID={testID}
      />
      {/* The buttons are placed beside the row's own button, since screen readers can't reach a button
          within another one. */}
      {buttons && <View style={styles.buttons}>{buttons}</View>}
    </View>
  );
}

export function RenameMachineButton({
  machine,
  texts,
  testID,
}: {
  machine: Machine;
  texts: RenameTexts;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { run, busy } = useAction();
  const rename = () =>
    run(() => renameMachine(machine.id, texts), {
      onFailure: (error) =>
        Modal.alert(t('common.error'), failureText(error, t('i18nSettings.couldNotRenameMachine'))),
    });
  return (
    <IconButton
      icon="pencil-outline"
      label={t(texts.title)}
      color={textSecondary}
      hitSlop={MACHINE_BUTTON_SLOP}
      disabled={busy}
      onPress={() => void rename()}
      testID={testID}
    />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  // Rounded, because the hover background ends before the buttons.
  machine: { flex: 1, borderRadius: ui.radius.card },
  buttons: { flexDirection: 'row', gap: 2 * MACHINE_BUTTON_SLOP, marginRight: ui.space[3] },
});
