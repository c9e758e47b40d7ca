/** The frame of the dialogs that choose where something moves. */
import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useWindowValue } from '@/hooks/useWindowValue';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/**
 * Holds no choice itself. The dialogs around it keep the selection and pass it in through onMove,
 * whose absence disables the move button.
 */
export function MoveDialog({
  title,
  subtitle,
  moveLabel,
  onMove,
  onClose,
  children,
  testID,
}: {
  title: string;
  subtitle?: string;
  moveLabel: string;
  /** Undefined while nothing is chosen. */
  onMove: (() => void) | undefined;
  onClose: () => void;
  children: ReactNode;
  testID?: string;
}) {
  // Leaves ui.space[6] twice over, once for each end of the window. Since the list in the card can
  // shrink, the header and the buttons stay in view on a low window.
  const maxHeight = useWindowValue((window) => window.height - 2 * ui.space[6]);
  // onMove has to come first. chooseTarget settles its promise with whichever call arrives first,
  // and closing resolves it with null; if the dialog closed before, the choice could be lost and
  // the move silently dropped.
  const move = () => {
    onMove?.();
    onClose();
  };
  return (
    <GlassCard style={[styles.card, { maxHeight }]} testID={testID}>
      <AppModalHeader title={title} subtitle={subtitle} />
      <ScrollView style={styles.list} contentContainerStyle={styles.content}>
        {children}
      </ScrollView>
      <AppModalFooter>
        <ModalCancelButton onPress={onClose} />
        <ModalButton label={moveLabel} disabled={!onMove} onPress={move} />
      </AppModalFooter>
    </GlassCard>
  );
}

/** Replaces the dialog when there is nowhere to move to. */
export function NoMoveTarget({ title, hint, onClose }: { title: string; hint: string; onClose: () => void }) {
  // Its only button closes it without reporting a choice, so a caller that waits through
  // chooseTarget gets null, as after a cancel.
  return (
    <GlassCard style={styles.card} testID="no-move-target">
      <AppModalHeader title={title} subtitle={hint} />
      <AppModalFooter>
        <ModalButton label={t('common.ok')} onPress={onClose} />
      </AppModalFooter>
    </GlassCard>
  );
}

export function MoveWarning({ icon, text }: { icon: IconName; text: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <Surface tone="muted" padding={3} style={styles.warning}>
      <Icon name={icon} size={16} color={colors.box.warning.border} />
      <Text style={styles.warningText}>{text}</Text>
    </Surface>
  );
}

/**
 * The list takes the height of its rows up to 520 and doesn't grow beyond them, so a short list
 * makes a short card. flexShrink lets it give way and scroll when the card reaches its maxHeight.
 */
const styles = StyleSheet.create((theme) => ({
  card: { width: '100%', maxWidth: ui.content.dialog },
  list: { flexGrow: 0, flexShrink: 1, maxHeight: 520 },
  content: { gap: ui.space[2], padding: ui.space[3] },
  warning: { flexDirection: 'row', gap: ui.space[2], marginHorizontal: ui.space[3] },
  warningText: { ...ui.type.caption, flex: 1, color: theme.colors.text },
}));
