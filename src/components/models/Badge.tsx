import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

/** A small pill that tells something about the item it stands beside, such as what a model can do. */
export function Badge({ icon, label }: { icon?: IconName; label: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.pill}>
      {icon && <Icon name={icon} size={12} color={textSecondary} />}
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  label: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
}));
