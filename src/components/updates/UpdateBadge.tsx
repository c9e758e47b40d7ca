import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { ui } from '@/theme/sizeTokens';

export type UpdateStage = 'available' | 'downloading' | 'ready' | 'failed';

/** The round icon of the update dialogs. */
export function UpdateBadge({ stage }: { stage: UpdateStage }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.badge}>
      {stage === 'available' && <Icon name="arrow-up" size={20} color={colors.text} />}
      {stage === 'downloading' && <ActivityIndicator size="small" />}
      {stage === 'ready' && <Icon name="checkmark" size={20} color={colors.success} />}
      {stage === 'failed' && <Icon name="alert-circle-outline" color={colors.warningCritical} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.subtle,
  },
}));
