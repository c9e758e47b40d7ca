import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from './Text';

/** A word about what stands beside it, such as where it comes from. */
export function PillBadge({ label, testID }: { label: string; testID?: string }) {
  return (
    <View style={styles.badge} testID={testID}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    flexShrink: 0,
    maxWidth: '100%',
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  label: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
}));
