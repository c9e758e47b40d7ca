import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchGap } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { composerControl } from './composerControl';

/** A chip for something that belongs to the next message besides its text. A press removes it. */
export function RemovableChip({
  icon,
  label,
  onRemove,
}: {
  icon?: IconName;
  label: string;
  onRemove: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable feedback="fill" onPress={onRemove} style={styles.chip}>
      {icon && <Icon name={icon} size={14} color={textSecondary} />}
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Icon name="close-circle" size={14} color={textSecondary} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  chip: {
    ...composerControl.chip,
    maxWidth: '100%',
    marginVertical: touchGap(ui.control.compact, 0) / 2,
    paddingHorizontal: ui.space[3],
    backgroundColor: theme.colors.chat.panel,
  },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
